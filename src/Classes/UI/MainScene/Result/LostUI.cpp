#include "Classes/UI/MainScene/Result/LostUI.h"

#include <algorithm>
#include <map>

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/GamePartnerWeapon.h"
#include "account/names.h"
#include "world/avatar/GameAvatar.h"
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

}  // namespace

std::vector<unsigned> LostUI::getFrustrationGuideList(int count) {
    std::vector<unsigned> chosen;
    std::vector<unsigned> spare;
    int open = 0;
    for (const auto& [id, guide] : *qd::TemplateManager<qd::FrustrationGuideTemplate>::getInstance()) {
        if (std::ssize(chosen) >= count) break;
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
    const std::vector<unsigned> ids = getFrustrationGuideList(std::ssize(advice));
    for (size_t i = 0; i < std::size(advice); ++i) {
        advice[i]->setVisible(i < ids.size());
        if (i >= ids.size()) continue;
        advice[i]->refreashData(ids[i]);
        advice[i]->callback = [this](Str) { buttons.leave(); };
    }
    adviceHeading->setVisible(!ids.empty());
    if (ids.size() == 1) advice[0]->setX(Director::get().getWindowSize().width / 4);
}

void LostUI::onEnter() {
    KLWidget::onEnter();
    OptionManager::playSound("FAIL");
}
