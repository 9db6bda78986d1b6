#include "app/workshop/samples/samples.h"

Samples adventureSamples() { return {}; }
