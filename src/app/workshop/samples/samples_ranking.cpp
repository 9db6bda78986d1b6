#include "app/workshop/samples/samples.h"

Samples rankingSamples() { return {}; }
