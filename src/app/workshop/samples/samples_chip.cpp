#include "app/workshop/samples/samples.h"

Samples chipSamples() { return {}; }
