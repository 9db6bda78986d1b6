#include "Classes/UI/MainScene/Result/WinUI.h"

#include <algorithm>
#include <cstdlib>
#include <map>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Chat/BarrageUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/chat/events.h"
#include "account/names.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/instance/InstanceCondition.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int sunSkeleton = 109719;
constexpr float starFall = 250;
constexpr float starSeconds = 0.3f;
constexpr int rewardsInSight = 6;
constexpr Color3 metColour{255, 255, 255};
constexpr Color3 missedColour{187, 187, 187};

// A table may write it as a text.
int numberParam(uint32_t itemId, const char* name) {
    const auto* item = qd::getTemplate<qd::ItemTemplate>(itemId);
    const qd::AnyValue& value = item ? item->getParam(name) : qd::AnyValue::Null;
    return value.getStringValue().empty() ? value.getIntValue() : std::atoi(value.getStringValue().c_str());
}

void addNewFighter(ItemListViewUI& strip, uint32_t itemId, const qd::StageEndReward& reward) {
    const auto partner =
        std::ranges::find(reward.newPartners, numberParam(itemId, "partnerId"), &qd::RewardPartnerTmp::partnerId);
    if (partner != reward.newPartners.end()) strip.addPartner(itemId, partner->id);
    const auto avatarId = static_cast<uint32_t>(numberParam(itemId, "avatarId"));
    const auto avatar = std::ranges::find(reward.newAvatars, avatarId, &qd::AvatarTmp::tplId);
    if (avatar != reward.newAvatars.end()) strip.addAvatar(itemId, qd::GameObject::getObjectId(avatar->gId));
}

// A full bar rises with the next experience, unless the account's level holds it.
std::string whyFull(const auto& fighter, uint64_t expHere) {
    if (fighter.getLevel() < fighter.getLevelLimit()) return getUIString(expHere ? "UI_EXP_RISES" : "UI_EXP_NONE_HERE");
    return getUIString(account().getUpgradeExp() ? "UI_EXP_FULL" : "STR_MAX_LEVEL");
}

}  // namespace

WinUI* WinUI::createWithLayout() {
    WinUI* screen = Screen::createWithLayout();
    if (screen) screen->setName("StageWin");
    return screen;
}

void WinUI::initFields() {
    setAnchorPoint({0, 0});
    coverWindow(background);
    background->setTouchEnabled(true);
    showSkeleton(sun, sunSkeleton, "stand");
    for (Node* star : stars) star->setY(star->getY() + starFall);

    buttons.wire();
    if (const qd::GameStage* stage = qd::foughtStage(); stage && stage->getTemplate()->isLamp())
        enbaleAndHideBarrageButton();
    tap(commentButton, [this] { writeComment(); });
    on(qd::ev::sendBarrageFinished, [](const std::string& answer) { SystemMessageUI::showText(answer); });
}

void WinUI::writeComment() {
    constexpr int aboveAll = 10000;
    const Size window = Director::get().getWindowSize();
    auto* editor = newWidget<BarrageUI>();
    editor->accepted = [this] { enbaleAndHideBarrageButton(); };
    editor->setAnchorPoint({0.5f, 0.5f});
    editor->setPosition(window.width / 4, window.height / 4);
    addChild(editor, aboveAll);
}

void WinUI::enbaleAndHideBarrageButton() {
    commentButton->setVisible(false);
    commentButton->setEnabled(false);
}

void WinUI::onEnter() {
    KLWidget::onEnter();
    log("WinUI::onEnter()");
    OptionManager::playSound("VICTORY");
}

void WinUI::setInfo(const qd::StageEndMsg& end) {
    setStar(end.reward.star);
    setConditions();
    setPartner(end);
    setAvatar(end);
    setGold(end.reward);
    setAccountExp(end.reward);
    setReward(end.reward);
    scheduleUpdate();
}

// --- Stars ---

// The first is for winning at all.
void WinUI::setStar(int count) {
    for (int i = 0; i < std::clamp(count, 1, 3); ++i) {
        const auto ring = [sound = "GET_STAR_" + std::to_string(i + 1)] { OptionManager::playSound(sound.c_str()); };
        stars[i]->runAction(
            sequence(delay(i * starSeconds), backInOut(moveBy(starSeconds, {0, -starFall})), call(ring)));
    }
}

void WinUI::Condition::show(bool met) {
    text->setVisible(true);
    text->setTextColor(met ? metColour : missedColour);
    lightDot->setVisible(met);
    darkDot->setVisible(!met);
}

void WinUI::Condition::hide() {
    for (Node* part : std::initializer_list<Node*>{text, lightDot, darkDot}) part->setVisible(false);
}

// Those that were met come first.
void WinUI::setConditions() {
    conditions[0].show(true);
    conditions[1].hide();
    conditions[2].hide();
    const qd::GameInstance* battle = qd::GameWorld::getInstance()->getRunningInstance();
    if (!battle) return;
    auto judged = battle->getGameInstanceStarEvaluationList();
    std::ranges::stable_partition(judged, [](const auto& star) { return star->isFinished(); });
    for (size_t i = 0; i < judged.size() && i + 1 < std::size(conditions); ++i) {
        conditions[i + 1].text->setString(judged[i]->getStarEvaluationTemplate()->evaluatName);
        conditions[i + 1].show(judged[i]->isFinished());
    }

    const Condition& centred = conditions[1];
    const float reach = centred.text->getContentSize().width / 2 + centred.lightDot->getContentSize().width;
    for (Node* dot : std::initializer_list<Node*>{centred.lightDot, centred.darkDot}) {
        dot->setPosition(centred.text->getX() - reach, centred.text->getY());
    }
}

// --- The crew ---

void WinUI::setAvatar(const qd::StageEndMsg& end) {
    const qd::GameAvatar* hero = account().getCurrentGameAvatar();
    if (!hero) return;
    heroHead->setDataWithAvatar(hero);
    heroHead->setLevelVisible(false);
    heroName->setString(hero->getTemplate()->name);
    UITools::showStar(heroStars, hero->getStar());
    heroExp.start({end.avatarLevel, end.avatarExp}, {hero->getLevel(), hero->getExp()},
                  hero->getTemplate()->levelExpDictId, "avatar");
    heroExp.explainFull(whyFull(*hero, end.reward.exp));
}

// Empty places of the team leave no holes, and the rest hangs in the middle.
void WinUI::setPartner(const qd::StageEndMsg& end) {
    for (PartnerPennant& pennant : partners) pennant.node->setVisible(false);
    int hung = 0;
    for (int slot = 0; slot < std::ssize(partners); ++slot) {
        const qd::GamePartner* partner = account().getSelectedPartner(slot + 1);
        if (!partner) continue;
        PartnerPennant& pennant = partners[hung++];
        pennant.node->setVisible(true);
        pennant.head->setDataWithPartner(partner);
        pennant.head->setLevelVisible(false);
        UITools::showStar(pennant.stars, partner->getStar());

        const ExpCounter::Standing now{partner->getLevel(), partner->getExp()};
        const auto was = end.partners.find(slot);
        pennant.exp.start(was == end.partners.end() ? now : ExpCounter::Standing{was->second.first, was->second.second},
                          now, partner->getTemplate()->levelDictId, "partner");
        pennant.exp.explainFull(whyFull(*partner, end.reward.exp));
    }
    const float halfAPennant = (partners[1].node->getX() - partners[0].node->getX()) / 2;
    for (Node* pennants : std::initializer_list<Node*>{heroPennant, partnerPennants})
        pennants->setX(pennants->getX() + halfAPennant * static_cast<float>(std::ssize(partners) - hung));
}

void WinUI::update(float) {
    bool counting = heroExp.step();
    for (PartnerPennant& pennant : partners) counting |= pennant.exp.step();
    if (!counting) unscheduleUpdate();
}

// --- The gains ---

void WinUI::setGold(const qd::StageEndReward& reward) {
    const auto gold = reward.finances.find(qd::getMoneyTmplIdByTypeName(qd::FinanceName::gold));
    const auto amount = gold == reward.finances.end() ? 0 : gold->second;
    goldText->setString(std::to_string(amount));
    for (Node* part : std::initializer_list<Node*>{goldLabel, goldText}) part->setVisible(amount != 0);
}

// A stage that gives the account no experience may give a score.
void WinUI::setAccountExp(const qd::StageEndReward& reward) {
    const bool hasExp = reward.accountExp > 0;
    const bool hasScore = !hasExp && reward.score > 0;
    expLabel->setVisible(hasExp);
    expText->setVisible(hasExp);
    expText->setString(std::to_string(reward.accountExp));
    scoreLabel->setVisible(hasScore);
    scoreText->setVisible(hasScore);
    scoreText->setString(std::to_string(reward.score));
}

std::vector<ItemListViewUI::Entry> WinUI::rewardEntries(const qd::StageEndReward& reward) {
    using Entry = ItemListViewUI::Entry;
    std::vector<Entry> entries;
    for (const qd::ItemTmp& item : reward.items) {
        const auto itemId = static_cast<uint32_t>(item.itemId);
        auto rest = static_cast<uint16_t>(item.stack);
        for (const auto* apart : {&reward.limitItems, &reward.randomItems}) {
            const auto found = apart->find(itemId);
            if (found != apart->end() && found->second <= rest) rest -= found->second;
        }
        if (rest > 0 || item.stack == 0) entries.push_back({itemId, rest, Entry::ordinary});
    }
    const auto addMarked = [&entries](const auto& items, Entry::Mark mark) {
        for (const auto& [itemId, count] : std::map(items.begin(), items.end()))
            entries.push_back({itemId, count, mark});
    };
    addMarked(reward.limitItems, Entry::limited);
    addMarked(reward.randomItems, Entry::random);
    return entries;
}

void WinUI::setReward(const qd::StageEndReward& reward) {
    const auto entries = rewardEntries(reward);
    ItemListViewUI* strip = ItemListViewUI::create(rewardsInSight);
    for (const auto& entry : entries) addNewFighter(*strip, entry.itemId, reward);
    strip->reloadData(entries);
    rewardAnchor->addChild(strip);
    awardsLabel->setVisible(!entries.empty());
    fullBagNote->setVisible(std::ranges::count(reward.items, 0, &qd::ItemTmp::stack) > 0);
    announceWeapon(reward);
}

// Its last plans are among the salvage.
void WinUI::announceWeapon(const qd::StageEndReward& reward) {
    for (const auto& [id, weapon] : *qd::TemplateManager<qd::WeaponTemplate>::getInstance()) {
        const auto isItsPlan = [&](const qd::ItemTmp& item) { return int(item.itemId) == weapon->upstarConsumeItemId; };
        if (std::ranges::none_of(reward.items, isItsPlan)) continue;
        const int answer = qd::GameWeapon::isCanCompose(id);
        if (answer != qd::WeaponError::possible && answer != qd::WeaponError::goldShort) continue;
        newWeaponNote->setVisible(true);
        newWeaponNote->setString(format(getUIString("UI_NEW_WEAPON"), {weapon->name}));
    }
}
