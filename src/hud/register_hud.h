#pragma once

// Makes the battle's widgets, its pause screen and the parts of cut scenes known to layouts.
void registerHud();
