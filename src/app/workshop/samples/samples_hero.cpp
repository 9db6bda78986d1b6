#include "app/workshop/samples/samples.h"

Samples heroSamples() { return {}; }
