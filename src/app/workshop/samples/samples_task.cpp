#include "app/workshop/samples/samples.h"

Samples taskSamples() { return {}; }
