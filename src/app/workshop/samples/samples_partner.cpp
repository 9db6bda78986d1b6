#include "app/workshop/samples/samples.h"

Samples partnerSamples() { return {}; }
