#include "app/workshop/samples/samples.h"

Samples paymentSamples() { return {}; }
