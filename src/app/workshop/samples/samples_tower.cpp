#include "app/workshop/samples/samples.h"

Samples towerSamples() { return {}; }
