#include "hud/Pause/StageRecommendUI.h"

#include <algorithm>

#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/TemplateManager.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "world/instance/BattleEntranceData.h"

namespace {

namespace feature = qd::FunctionName;

// A feature, and the event that opens its screen. What a hero learns is on that hero's own page.
constexpr std::pair<const char*, const char*> waysToGrow[] = {
    {feature::addExp, "EventBagPage"},
    {feature::chip, "EventChipPanel"},
    {feature::partnerSpellLvlup, "EnterPartnerBookUI"},
    {feature::partnerUpStar, "EnterPartnerBookUI"},
    {feature::partnerGeneUpRank, "EnterPartnerBookUI"},
    {feature::partnerWeaponLvlup, "EnterPartnerBookUI"},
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
    const auto* way = std::ranges::find(waysToGrow, chosen, &std::pair<const char*, const char*>::first);
    if (way != std::end(waysToGrow) && (learnerId == 0 || chosen == feature::addExp)) {
        uiManager->addNeedEmitEvents(way->second);
    } else {
        const uint64_t heroId = account().getBattleFormation(qd::storyFormation).avatarId;
        uiManager->addNeedEmitEvents("EventAvatarWeaponPage", learnerId ? learnerId : heroId);
    }
    if (callback) callback(customEvent);
}
