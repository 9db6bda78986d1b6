#include "Classes/UI/MainScene/Result/LostUI.h"

#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StageTemplate.h"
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

bool fought(const qd::GameAvatar& hero) { return &hero == account().getCurrentGameAvatar(); }
bool fought(const qd::GamePartner& partner) { return partner.formationRole != qd::PARTNER_BATTLESTATE_NONE; }

// An advice is for one of them: whoever fought comes first.
struct Learner {
    qd::Id id = 0;  // 0: nobody
    bool hasFought = false;
};

template <class Fighter>
Learner learnerAmong(const std::vector<qd::Ref<Fighter>>& fighters, bool (*can)(Fighter*)) {
    Learner found;
    for (const auto& one : fighters)
        if ((found.id == 0 || (!found.hasFought && fought(*one))) && can(one)) found = {one->getId(), fought(*one)};
    return found;
}

Learner someHero(bool (*can)(qd::GameAvatar*)) { return learnerAmong(account().getGameAvatarList(), can); }
Learner somePartner(bool (*can)(qd::GamePartner*)) { return learnerAmong(account().getGamePartnerList(), can); }
bool canGrow(const auto* weapon) { return weapon && weapon->canOperation(); }

bool hasExpSupply() {
    const int supplies = qd::ServerConfigTemplate::getInstance()->ExpSupplyItemIdDict;
    for (int kind = 1; kind <= kindsOfExpSupply; ++kind) {
        if (account().getItemStack(qd::getCommonDictValue(supplies, kind)) > 0) return true;
    }
    return false;
}

Learner whoTakesExp() {
    if (!hasExpSupply()) return {};
    const Learner hero = someHero([](auto* it) { return it->canAddExp(); });
    const Learner partner = somePartner([](auto* it) { return it->canAddExp(); });
    return hero.id == 0 || (!hero.hasFought && partner.hasFought) ? partner : hero;
}

// In a stage that can be fought already.
bool liesAfterMidnight(unsigned itemId) {
    for (const auto& [id, chapter] : *qd::TemplateManager<qd::StageChapterTemplate>::getInstance())
        for (const qd::StageInfo& place : chapter->eliteStageChapter) {
            const auto* stage = qd::getTemplate<qd::StageTemplate>(place.stageTmplId);
            if (stage && std::ranges::count(stage->dropItemTable, itemId) && account().getLevel() >= stage->minLevel &&
                account().isStageUnlock(stage->tmplId))
                return true;
        }
    return false;
}

std::string say(const char* text, const std::string& name) { return format(getUIString(text), {name}); }

std::string aboutClothes(qd::Id learner) {
    const qd::GameAvatar* hero = account().getGameAvatar(learner);
    return hero ? say("UI_ADVICE_CLOTHES", hero->getTemplate()->name) : "";
}

std::string aboutWeapon(qd::Id learner) {
    const qd::GameAvatar* hero = account().getGameAvatar(learner);
    if (!hero) return "";
    const auto* weapon = canGrow(hero->getPrivateWeapon()) ? hero->getPrivateWeapon() : hero->getGeneralWeapon();
    return say("UI_ADVICE_WEAPON", weapon->getTemplate()->name);
}

// Of somebody who can't have one yet, how many badges are missing, and whether they lie after midnight.
std::string aboutStar(qd::Id learner) {
    if (const qd::GamePartner* partner = account().getGamePartner(learner))
        return say("UI_ADVICE_STAR", partner->getTemplate()->name);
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
    const qd::PartnerTemplate& record = *nearest->getTemplate();
    if (fewest <= 0) return say("UI_ADVICE_STAR", record.name);
    const std::string place = liesAfterMidnight(record.starItemId) ? " " + getUIString("UI_ADVICE_MIDNIGHT") : "";
    if (fewest == 1) return say("UI_ADVICE_BADGE", record.name) + place;
    return format(getUIString("UI_ADVICE_BADGES"), {record.name, fewest}) + place;
}

// What helps: the feature it leads to, who could use it at once, and what it means just now. Without words, or with
// empty ones, its record's own stand.
struct Advice {
    std::string_view feature;
    Learner (*learner)();
    std::string (*words)(qd::Id learner) = [](qd::Id) { return std::string(); };
};

namespace Name = qd::FunctionName;

const Advice advices[] = {
    {Name::addExp, whoTakesExp},
    {Name::spellLvlup, [] { return someHero([](auto* it) { return it->isSpellCanOperation(); }); }},
    {Name::avatarUpStar, [] { return someHero([](auto* it) { return it->canUpStar() == 0; }); }},
    {Name::geneUpRank, [] { return someHero([](auto* it) { return it->canUpQuality() == 0; }); }},
    {Name::clothesLvlup, [] { return someHero([](auto* it) { return it->isClotseCanOperation(); }); }, aboutClothes},
    {Name::weaponLvlup,
     [] {
         return someHero([](auto* it) { return canGrow(it->getPrivateWeapon()) || canGrow(it->getGeneralWeapon()); });
     },
     aboutWeapon},
    {Name::partnerSpellLvlup, [] { return somePartner([](auto* it) { return it->isSpellCanOperation(); }); }},
    {Name::partnerUpStar, [] { return somePartner([](auto* it) { return it->isUpStarCanOperation(); }); }, aboutStar},
    {Name::partnerWeaponLvlup, [] { return somePartner([](auto* it) { return canGrow(it->getWeapon()); }); }},
    {Name::partnerEquipUpRank, [] { return somePartner([](auto* it) { return it->isClotseCanOperation(); }); }},
    {Name::partnerGeneUpRank,
     [] { return somePartner([](auto* it) { return it->getGameGene() && it->getGameGene()->canUpRank() == 0; }); }},
};

const Advice& adviceOn(std::string_view feature) {
    static constexpr Advice unknown{"", [] { return Learner{}; }};
    const auto found = std::ranges::find(advices, feature, &Advice::feature);
    return found == std::end(advices) ? unknown : *found;
}

// Some modes are lost with a hero who is quite well: a better gun wouldn't have helped.
std::vector<unsigned> adviceAboutMode() {
    const qd::GameInstance* lost = qd::GameWorld::getInstance()->getRunningInstance();
    std::vector<unsigned> ids;
    const auto whileWell = [](const auto& fail) {
        return fail->isFinished() && fail->getInstanceFailTemplate()->logicType != "AvatarDeathInstanceFailLogic";
    };
    if (!lost || std::ranges::none_of(lost->getGameInstanceFailList(), whileWell)) return ids;
    for (const auto& [id, guide] : *qd::TemplateManager<qd::FrustrationGuideTemplate>::getInstance())
        if (guide->typeName == lost->getTemplate()->logicType) ids.push_back(id);
    return ids;
}

}  // namespace

std::vector<unsigned> LostUI::getFrustrationGuideList(int count) {
    std::vector<unsigned> chosen;
    std::vector<unsigned> forOthers;
    std::vector<unsigned> spare;
    for (const auto& [id, guide] : *qd::TemplateManager<qd::FrustrationGuideTemplate>::getInstance()) {
        if (guide->isAboutMode()) continue;
        if (const Learner learner = adviceOn(guide->typeName).learner(); learner.id != 0) {
            (learner.hasFought ? chosen : forOthers).push_back(id);
        } else if (account().isOpenByFunctionName(guide->typeName)) {
            spare.push_back(id);
        }
    }
    chosen.insert(chosen.end(), forOthers.begin(), forOthers.end());
    while (std::ssize(chosen) < count && !spare.empty()) {
        const auto drawn = spare.begin() + RandomInt(0, static_cast<int>(spare.size()) - 1);
        chosen.push_back(*drawn);
        spare.erase(drawn);
    }
    if (std::ssize(chosen) > count) chosen.resize(count);
    return chosen;
}

void LostUI::initFields() {
    coverWindow(background);
    background->setTouchEnabled(true);
    showSkeleton(lamp, lampSkeleton, "stand");
    showAdvice();
    buttons.wire();
}

void LostUI::showAdvice() {
    std::vector<unsigned> ids = adviceAboutMode();
    if (ids.empty()) ids = getFrustrationGuideList(std::ssize(advice));
    for (size_t i = 0; i < std::size(advice); ++i) {
        advice[i]->setVisible(i < ids.size());
        if (i >= ids.size()) continue;
        advice[i]->refreashData(ids[i]);
        const Advice& known = adviceOn(qd::getTemplate<qd::FrustrationGuideTemplate>(ids[i])->typeName);
        advice[i]->learnerId = known.learner().id;
        const std::string words = known.words(advice[i]->learnerId);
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
