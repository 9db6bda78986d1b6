#include "Classes/UI/MainScene/Result/LostUI.h"

#include <algorithm>

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Chip/events.h"
#include "Classes/UI/MainScene/Hero/AvatarPanelUI.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/GamePartnerWeapon.h"
#include "account/chips/AccountChips.h"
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
    const auto canRise = [](auto* it) { return it->getLevel() < it->getLevelLimit(); };
    const Learner hero = someHero(canRise), partner = somePartner(canRise);
    return hero.id == 0 || (!hero.hasFought && partner.hasFought) ? partner : hero;
}

// The page of whoever learns, at the tab where that is done.
template <AvatarPanelUI::Page page>
void turnTo(qd::Id learner) {
    openScreen<AvatarPanelUI>([learner](AvatarPanelUI& room) {
        room.setGameObject(learner);
        room.show();
        room.turnTo(page);
    });
}

constexpr auto outfit = turnTo<AvatarPanelUI::infoPage>, skills = turnTo<AvatarPanelUI::spellPage>,
               talisman = turnTo<AvatarPanelUI::genePage>, weapons = turnTo<AvatarPanelUI::weaponPage>;

// A way to come back stronger: the feature that it needs, who could go it now, and where it begins.
struct Advice {
    std::string_view feature;
    Learner (*learner)() = [] { return Learner{}; };
    void (*begin)(qd::Id learner) = outfit;
};

namespace Name = qd::FunctionName;

const Advice advices[] = {
    {Name::addExp, whoTakesExp, [](qd::Id learner) { raise(MsgName::showItemUsePanel, uint64_t{learner}); }},
    {Name::spellLvlup, [] { return someHero([](auto* it) { return it->isSpellCanOperation(); }); }, skills},
    {Name::avatarUpStar, [] { return someHero([](auto* it) { return it->canUpStar() == 0; }); }},
    {Name::geneUpRank, [] { return someHero([](auto* it) { return it->canUpQuality() == 0; }); }, talisman},
    {Name::clothesLvlup, [] { return someHero([](auto* it) { return it->isClotseCanOperation(); }); }},
    {Name::weaponLvlup,
     [] {
         return someHero([](auto* it) { return canGrow(it->getPrivateWeapon()) || canGrow(it->getGeneralWeapon()); });
     },
     weapons},
    {Name::chip, [] { return someHero([](auto*) { return account().chips().isChipCanOperation(); }); },
     [](qd::Id) { raise(MsgName::enterChipPanel); }},
    {Name::partnerSpellLvlup, [] { return somePartner([](auto* it) { return it->isSpellCanOperation(); }); }, skills},
    {Name::partnerUpStar, [] { return somePartner([](auto* it) { return it->isUpStarCanOperation(); }); }},
    {Name::partnerWeaponLvlup, [] { return somePartner([](auto* it) { return canGrow(it->getWeapon()); }); }, weapons},
    {Name::partnerEquipUpRank, [] { return somePartner([](auto* it) { return it->isClotseCanOperation(); }); }},
    {Name::partnerGeneUpRank,
     [] { return somePartner([](auto* it) { return it->getGameGene() && it->getGameGene()->canUpRank() == 0; }); },
     talisman},
};

const Advice& adviceOn(std::string_view feature) {
    static constexpr Advice none;
    const auto found = std::ranges::find(advices, feature, &Advice::feature);
    return found == std::end(advices) ? none : *found;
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
    for (const auto& [id, guide] : *qd::TemplateManager<qd::FrustrationGuideTemplate>::getInstance()) {
        if (!account().isOpenByFunctionName(guide->typeName)) continue;
        const Learner learner = adviceOn(guide->typeName).learner();
        if (learner.id != 0) (learner.hasFought ? chosen : forOthers).push_back(id);
    }
    chosen.insert(chosen.end(), forOthers.begin(), forOthers.end());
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
        const auto& guide = *qd::getTemplate<qd::FrustrationGuideTemplate>(ids[i]);
        const Advice& known = adviceOn(guide.typeName);
        const qd::Id learner = known.learner().id;
        if (const auto member = TeamMember::of(learner)) advice[i]->setDescription(format(guide.desc, {member->name}));
        advice[i]->callback = [this, &known, learner](Str) {
            uiManager->actInTown([&known, learner] { known.begin(learner); });
            buttons.leave();
        };
    }
    adviceHeading->setVisible(!ids.empty());
    if (ids.size() == 1) advice[0]->setX(Director::get().getWindowSize().width / 4);
}

void LostUI::onEnter() {
    KLWidget::onEnter();
    OptionManager::playSound("FAIL");
}
