#include "Classes/UI/MainScene/Result/LostUI.h"

#include <algorithm>
#include <map>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/GamePartnerWeapon.h"
#include "account/names.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/instance/GameInstance.h"
#include "world/instance/InstanceCondition.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int lampSkeleton = 109718;
constexpr int kindsOfExpSupply = 4;

bool someHero(bool (*can)(qd::GameAvatar*)) { return !account().getGameAvatarList(can).empty(); }
bool somePartner(bool (*can)(qd::GamePartner*)) { return !account().getGamePartnerList(can).empty(); }
bool canGrow(const auto* weapon) { return weapon && weapon->canOperation(); }

bool hasExpSupply() {
    const int supplies = qd::ServerConfigTemplate::getInstance()->ExpSupplyItemIdDict;
    for (int kind = 1; kind <= kindsOfExpSupply; ++kind) {
        if (account().getItemStack(qd::getCommonDictValue(supplies, kind)) > 0) return true;
    }
    return false;
}

bool canBeDoneAtOnce(std::string_view feature) {
    namespace Name = qd::FunctionName;
    if (feature == Name::addExp) {
        const auto canLearn = [](auto* it) { return it->canAddExp(); };
        return hasExpSupply() && (someHero(canLearn) || somePartner(canLearn));
    }
    if (feature == Name::spellLvlup) return someHero([](auto* it) { return it->isSpellCanOperation(); });
    if (feature == Name::avatarUpStar) return someHero([](auto* it) { return it->canUpStar() == 0; });
    if (feature == Name::geneUpRank) return someHero([](auto* it) { return it->canUpQuality() == 0; });
    if (feature == Name::clothesLvlup) return someHero([](auto* it) { return it->isClotseCanOperation(); });
    if (feature == Name::weaponLvlup) {
        return someHero([](auto* it) { return canGrow(it->getPrivateWeapon()) || canGrow(it->getGeneralWeapon()); });
    }
    if (feature == Name::partnerSpellLvlup) return somePartner([](auto* it) { return it->isSpellCanOperation(); });
    if (feature == Name::partnerUpStar) return somePartner([](auto* it) { return it->isUpStarCanOperation(); });
    if (feature == Name::partnerWeaponLvlup) return somePartner([](auto* it) { return canGrow(it->getWeapon()); });
    if (feature == Name::partnerEquipUpRank) return somePartner([](auto* it) { return it->isClotseCanOperation(); });
    if (feature == Name::partnerGeneUpRank) {
        return somePartner([](auto* it) { return it->getGameGene() && it->getGameGene()->canUpRank() == 0; });
    }
    return false;
}

// What the advice means just now, by name; else its own words stand.
std::string wordsFor(std::string_view feature) {
    namespace Name = qd::FunctionName;
    const auto say = [](const char* text, const std::string& name) { return format(getUIString(text), {name}); };
    if (feature == Name::weaponLvlup) {
        for (const auto& hero : account().getGameAvatarList())
            for (const auto* weapon : {hero->getPrivateWeapon(), hero->getGeneralWeapon()})
                if (canGrow(weapon)) return say("UI_ADVICE_WEAPON", weapon->getTemplate()->name);
    }
    if (feature == Name::clothesLvlup) {
        for (const auto& hero : account().getGameAvatarList())
            if (hero->isClotseCanOperation()) return say("UI_ADVICE_CLOTHES", hero->getTemplate()->name);
    }
    if (feature != Name::partnerUpStar) return "";
    const qd::GamePartner* nearest = nullptr;
    int fewest = 0;
    for (const auto& partner : account().getGamePartnerList()) {
        if (partner->getStar() >= partner->getMaxStar()) continue;
        const int missing = partner->getUPStarItem() - account().getItemStack(partner->getTemplate()->starItemId);
        if (nearest && missing >= fewest) continue;
        nearest = partner;
        fewest = missing;
    }
    if (!nearest) return "";
    if (fewest <= 0) return say("UI_ADVICE_STAR", nearest->getTemplate()->name);
    return format(getUIString("UI_ADVICE_BADGES"), {nearest->getTemplate()->name, fewest});
}

// When the time of such a mode is up, a better gun wouldn't have helped.
std::vector<unsigned> adviceAgainstTheClock() {
    const qd::GameInstance* lost = qd::GameWorld::getInstance()->getRunningInstance();
    std::vector<unsigned> ids;
    const auto ranOut = [](const auto& fail) {
        return fail->isFinished() && fail->getInstanceFailTemplate()->logicType == "TimeOverInstanceFailLogic";
    };
    if (!lost || std::ranges::none_of(lost->getGameInstanceFailList(), ranOut)) return ids;
    for (const auto& [id, guide] : *qd::TemplateManager<qd::FrustrationGuideTemplate>::getInstance())
        if (guide->typeName == lost->getTemplate()->logicType) ids.push_back(id);
    return ids;
}

}  // namespace

std::vector<unsigned> LostUI::getFrustrationGuideList(int count) {
    std::vector<unsigned> chosen;
    std::vector<unsigned> spare;
    int open = 0;
    for (const auto& [id, guide] : *qd::TemplateManager<qd::FrustrationGuideTemplate>::getInstance()) {
        if (std::ssize(chosen) >= count) break;
        if (guide->isAboutMode()) continue;
        const bool isOpen = account().isOpenByFunctionName(guide->typeName);
        open += isOpen;
        if (canBeDoneAtOnce(guide->typeName)) {
            chosen.push_back(id);
        } else if (isOpen) {
            spare.push_back(id);
        }
    }
    while (std::ssize(chosen) < std::min(count, open)) {
        const auto drawn = spare.begin() + RandomInt(0, static_cast<int>(spare.size()) - 1);
        chosen.push_back(*drawn);
        spare.erase(drawn);
    }
    return chosen;
}

void LostUI::initFields() {
    KLWidget::initFields();
    coverWindow(background);
    background->setTouchEnabled(true);
    showSkeleton(lamp, lampSkeleton, "stand");
    showAdvice();
    buttons.wire();
}

void LostUI::showAdvice() {
    std::vector<unsigned> ids = adviceAgainstTheClock();
    if (ids.empty()) ids = getFrustrationGuideList(std::ssize(advice));
    for (size_t i = 0; i < std::size(advice); ++i) {
        advice[i]->setVisible(i < ids.size());
        if (i >= ids.size()) continue;
        advice[i]->refreashData(ids[i]);
        const std::string words = wordsFor(qd::getTemplate<qd::FrustrationGuideTemplate>(ids[i])->typeName);
        if (!words.empty()) advice[i]->setDescription(words);
        advice[i]->callback = [this](Str) { buttons.leave(); };
    }
    adviceHeading->setVisible(!ids.empty());
    if (ids.size() == 1) advice[0]->setX(Director::get().getWindowSize().width / 4);
}

void LostUI::onEnter() {
    KLWidget::onEnter();
    OptionManager::playSound("FAIL");
}
