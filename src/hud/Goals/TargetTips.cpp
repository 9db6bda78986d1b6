#include "hud/Goals/TargetTips.h"

void TargetTips::setString(Str text) {
    line->setArea({});
    line->setString(text);
    const float width = line->getContentSize().width;
    const float height = plate->getContentSize().height;
    if (width < 55) {
        line->setArea({70, height});
        line->setAlignment(Align::centre, AlignV::centre);
    } else {
        plate->setContentSize({width + 40, height});
    }
    plate->setVisible(true);
}
