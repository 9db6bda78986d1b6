#include "hud/Pause/StageRecommendUI.h"

#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/TemplateManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/names.h"

namespace {

namespace feature = qd::FunctionName;

// A feature, and the event that opens its screen.
constexpr std::pair<const char*, const char*> waysToGrow[] = {
    {feature::addExp, "EventBagPage"},
    {feature::chip, "EventChipPanel"},
    {feature::partnerSpellLvlup, "EnterPartnerBookUI"},
    {feature::partnerUpStar, "EnterPartnerBookUI"},
    {feature::partnerGeneUpRank, "EnterPartnerBookUI"},
    {feature::partnerWeaponLvlup, "EnterPartnerBookUI"},
    {feature::spellLvlup, "EnterAvatarBookUI"},
    {feature::avatarUpStar, "EnterAvatarBookUI"},
    {feature::geneUpRank, "EnterAvatarBookUI"},
    {feature::clothesLvlup, "EnterAvatarBookUI"},
    {feature::weaponLvlup, "EnterAvatarBookUI"},  // the workshop builds guns, their heroes raise them
};

}  // namespace

void StageRecommendUI::refreashData(unsigned guideId) {
    const auto* advice = qd::getTemplate<qd::FrustrationGuideTemplate>(guideId);
    if (!advice) return;
    setGuideName(advice->name);
    setImgIcon(advice->icon);
    setDescription(advice->desc);
    if (advice->isAboutMode()) return;  // nowhere to go
    for (Widget* part : std::initializer_list<Widget*>{sheet, icon}) {
        part->setTouchListener([this, name = advice->typeName](Widget*, TouchType type) {
            if (type != TouchType::moved) highlight->setVisible(type == TouchType::began);
            if (type == TouchType::ended) follow(name);
        });
    }
}

void StageRecommendUI::setGuideName(Str text) { setStandardLabelString(nameShadow, name, text); }

void StageRecommendUI::setImgIcon(Str picture) { SpriteFactory::getInstance()->loadTexture(icon, picture); }

void StageRecommendUI::follow(Str chosen) {
    for (const auto& [known, event] : waysToGrow) {
        if (chosen != known) continue;
        const bool hasPage = learnerId != 0 && chosen != feature::addExp;
        hasPage ? uiManager->addNeedEmitEvents("EventAvatarWeaponPage", learnerId)
                : uiManager->addNeedEmitEvents(event);
    }
    if (callback) callback(customEvent);
}
