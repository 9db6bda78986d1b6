#include "app/workshop/samples/samples.h"

Samples bonusSamples() { return {}; }
