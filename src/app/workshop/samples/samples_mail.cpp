#include "app/workshop/samples/samples.h"

Samples mailSamples() { return {}; }
