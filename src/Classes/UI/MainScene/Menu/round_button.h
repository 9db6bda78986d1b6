#pragma once

#include "Classes/UI/KLWidget.h"

// A button of the town's menus: a round picture, with a word on a label across its foot.
Button* makeRoundButton(Str name, Str picture, Str pressedPicture, Str labelKey);
