#include "app/workshop/samples/samples.h"

Samples trialSamples() { return {}; }
