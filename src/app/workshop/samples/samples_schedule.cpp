#include "app/workshop/samples/samples.h"

Samples scheduleSamples() { return {}; }
