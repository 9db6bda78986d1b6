#pragma once

#include "pictures.h"

// Fonts cut from drawn letters. content/fonts/NAME.font says which:
//     letters digits 1.5 #ffb703>#e5484d    folder of the drawings, size, other colours
//     closer 12                             how far neighbours overlap, in drawing units
void addFonts(Workshop& workshop, const Pictures& pictures);
