#include "app/workshop/samples/samples.h"

Samples survivalSamples() { return {}; }
