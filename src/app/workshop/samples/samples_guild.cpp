#include "app/workshop/samples/samples.h"

Samples guildSamples() { return {}; }
