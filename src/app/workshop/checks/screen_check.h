// Looks at screens as a fussy player would.
#pragma once

#include <string>
#include <vector>

#include "app/workshop/ManualFrames.h"

// Of what is shown now: texts that leave their box or meet another, and touch areas too small for a finger. A text's
// box is the area it was given, and the stretched picture that it stands on.
std::vector<std::string> findFlaws();

// Opens the samples whose names begin so, with the sample account and again with the longest names and the largest
// numbers. Prints their flaws, stand-in pictures and error lines; true when there are none.
bool checkScreens(ManualFrames& frames, const std::string& prefix);
