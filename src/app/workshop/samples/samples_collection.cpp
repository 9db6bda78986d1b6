#include "app/workshop/samples/samples.h"

Samples collectionSamples() { return {}; }
