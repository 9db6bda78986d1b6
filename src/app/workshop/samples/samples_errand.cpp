#include "app/workshop/samples/samples.h"

Samples errandSamples() { return {}; }
