#pragma once

// Makes the common widgets known by their names. Runs before the first layout is read.
void registerCommonWidgets();
