#include "app/workshop/samples/samples.h"

Samples weaponSamples() { return {}; }
