#include "app/workshop/samples/samples.h"

Samples bagSamples() { return {}; }
