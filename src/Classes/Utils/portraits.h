// The faces of players.
#pragma once

#include "Classes/Utils/SpriteFactory.h"

// Until it is there, nobody else's is shown.
inline void showFace(engine::ImageView* view, const std::string& picture) {
    view->setOpacity(0);
    SpriteFactory::getInstance()->loadTexture(view, picture, [view] { view->setOpacity(255); });
}
