#include "app/workshop/samples/samples.h"

Samples chatSamples() { return {}; }
