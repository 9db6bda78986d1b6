#include "app/workshop/samples/samples.h"

Samples shopSamples() { return {}; }
