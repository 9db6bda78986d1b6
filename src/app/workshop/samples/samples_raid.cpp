#include "app/workshop/samples/samples.h"

Samples raidSamples() { return {}; }
