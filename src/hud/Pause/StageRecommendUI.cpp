#include "hud/Pause/StageRecommendUI.h"

#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/TemplateManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"

void StageRecommendUI::refreashData(unsigned guideId) {
    const auto* advice = qd::getTemplate<qd::FrustrationGuideTemplate>(guideId);
    if (!advice) return;
    setGuideName(advice->name);
    setImgIcon(advice->icon);
    setDescription(advice->desc);
    if (advice->isAboutMode()) return;  // nowhere to go
    for (Widget* part : std::initializer_list<Widget*>{sheet, icon}) {
        part->setTouchListener([this](Widget*, TouchType type) {
            if (type != TouchType::moved) highlight->setVisible(type == TouchType::began);
            if (type == TouchType::ended && callback) callback(customEvent);
        });
    }
}

void StageRecommendUI::setGuideName(Str text) { setStandardLabelString(nameShadow, name, text); }

void StageRecommendUI::setImgIcon(Str picture) { SpriteFactory::getInstance()->loadTexture(icon, picture); }
