#include "app/workshop/samples/samples.h"

Samples drawSamples() { return {}; }
