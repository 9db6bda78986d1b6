#include "app/workshop/samples/samples.h"

Samples activitySamples() { return {}; }
