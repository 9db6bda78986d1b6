#include "Classes/UI/MainScene/Formation/StageAvatarChooseUI.h"

#include <algorithm>
#include <utility>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/chips/AccountChips.h"
#include "account/events.h"
#include "account/guild/AccountGuild.h"
#include "account/names.h"
#include "account/raids/events.h"
#include "account/survival/AccountSurvival.h"
#include "account/tower/AccountTower.h"
#include "core/clock.h"
#include "guide/GuideEvent.h"
#include "net/NetHandler.h"
#include "net/events.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace {

constexpr Color3 tooWeakColour{220, 0, 0};
constexpr Color3 strongEnoughColour{25, 141, 39};
constexpr float scrollReach = 0.7f;  // of a head's height: a finger that moved further was scrolling
constexpr float pageFadeSeconds = 0.1f;

qd::Id idOf(const qd::GameObject* fighter) { return fighter ? fighter->getId() : 0; }

Action rocking() { return repeatForever(sequence(moveBy(1.5f, {0, -2}), moveBy(1.5f, {0, 2}))); }

}  // namespace

void StageAvatarChooseUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    boat->runAction(rocking());

    const auto unlessBusy = [this](Fn<> act) {
        return [this, act] {
            if (!busy) act();
        };
    };
    lists.tapped = [this](int type) {
        if (!busy) showList(type);
    };
    tap(returnButton, unlessBusy([this] { goBack(); }));
    tap(confirmButton, unlessBusy([this] { choosesChipsNext() ? onClickBtnSelectAvatar() : onClickBtnEnterStage(); }));
    heads.after = moreBelow;
    heads.fill = [this](HeadRowUI& row, const std::vector<qd::Id>& fighters) { fillRow(row, fighters); };
    for (int group = 0; group < std::ssize(chipGroups); ++group) {
        chipGroups[group]->setData("ui/button/partner_bai.png", format("ui/icon/chips/xinpianzu-%d.png", {group + 1}),
                                   0);
        tap(chipGroups[group]->getButton(), 1, [this, group] { onClickChipGroup(group); });
    }

    on(qd::ev::avatarChange, [this] { refreshChooseData(); });
    on(qd::ev::partnerChange, [this] { refreshChooseData(); });
    on(qd::ev::BattleFormationChanged, [this] { std::exchange(sails, false) ? enterBattle() : refreshChooseData(); });
    on(qd::ev::NewDay, [this] { showList(lists.getOpen()); });  // who was hurt in the tower is well
    const auto chooseAgain = [this] { busy = false; };
    on(ev::ReChoose, chooseAgain);
    on(qd::ev::CheckChipCapacity, chooseAgain);
    on(qd::ev::MessageError, chooseAgain);
    on(qd::ev::ShowSysMsg, chooseAgain);  // an answer that can't be read is only told
}

void StageAvatarChooseUI::onEnter() {
    KLWidget::onEnter();
    refreshChooseData();
    refreshChipGroupData();
    refreshBtnConfirm();
    scheduleUpdate();
}

// Some battles are the player's for a while only.
void StageAvatarChooseUI::update(float) {
    const auto* entrance = qd::getStrategy<qd::BattleEntranceLogic>(entranceData.logicName);
    const auto left = entrance ? entrance->secondsToChoose(entranceData) : std::nullopt;
    countdown->setVisible(left.has_value());
    if (!left || busy) return;  // the way into the battle is free
    countdown->setString(minutesText(*left));
    if (*left <= 0) close();
}

// --- Choosing ---

// Where nobody has chosen one yet, the story's crew comes along.
void StageAvatarChooseUI::switchTeam() {
    const uint32_t mode = entranceData.formationType;
    if (account().getBattleFormation(mode).avatarId != 0) return account().switchBattleFormation(mode);
    account().switchBattleFormation(qd::storyFormation);
    account().applyFormation(account().getBattleFormation(qd::storyFormation), mode);
}

std::vector<qd::Id> StageAvatarChooseUI::listAvatars() const {
    std::vector<qd::Id> all;
    account().forEachGameAvatar([&all](qd::GameAvatar* avatar) { all.push_back(avatar->getId()); });
    return all;
}

qd::Id StageAvatarChooseUI::firstAvatar() const {
    const qd::Id current = idOf(account().getCurrentGameAvatar());
    return mayToggleAvatar(current) ? current : 0;
}

// Who has fallen in the tower stays down until it begins anew.
bool StageAvatarChooseUI::mayToggleAvatar(qd::Id avatar) const { return account().tower().hpOf(avatar) > 0; }

void StageAvatarChooseUI::refreshChooseData() {
    switchTeam();
    chipGroup = account().getCurrentChipGroupId();

    std::vector<qd::GamePartner*> strongestFirst;
    PartnerManager::getInstance()->getInstList(strongestFirst, 0);
    partnerList.clear();
    for (const qd::GamePartner* partner : strongestFirst) partnerList.push_back(partner->getId());
    avatarList = listAvatars();

    const bool twoCrews = account().getLevel() >= qd::ServerConfigTemplate::getInstance()->PartnerGroupExLevel;
    slotCount = twoCrews ? 4 : 2;
    firstCrewName->setTitleText(getUIString(twoCrews ? "UI_CREW_A" : "UI_PARTNERS"));
    secondCrewName->setVisible(twoCrews);
    setAvatar(firstAvatar());
    for (int slot = 0; slot < std::ssize(slotPartners); ++slot) {
        setPartner(slot < slotCount ? idOf(account().getSelectedPartner(slot + 1)) : 0, slot);
    }
    showList(chosenAvatar != 0 && slotOf(0) >= 0 && !partnerList.empty() ? partners : avatars);
}

void StageAvatarChooseUI::showList(int type) {
    if (lists.getOpen() != type) heads.show({});
    lists.open(type);
    noPartnerNote->setVisible(type == partners && partnerList.empty());
    heads.show(inRowsOf(3, type == avatars ? avatarList : partnerList));
}

void StageAvatarChooseUI::fillRow(HeadRowUI& row, const std::vector<qd::Id>& fighters) {
    for (size_t i = 0; i < std::size(row.heads); ++i) {
        HeadButton* head = row.heads[i];
        head->setVisible(i < fighters.size());
        row.names[i]->setVisible(head->isVisible());
        if (!head->isVisible()) continue;
        const qd::Id fighter = fighters[i];
        if (const qd::GameAvatar* hero = account().getGameAvatar(fighter)) {
            head->setDataWithAvatar(hero);
            row.names[i]->setString(hero->getTemplate()->name);
        } else if (const qd::GamePartner* partner = account().getGamePartner(fighter)) {
            head->setDataWithPartner(partner);
            row.names[i]->setString(partner->getTemplate()->name);
        }
        head->setStarVisible(true);
        if (lists.getOpen() == avatars && account().tower().inBattle()) {
            head->setHp(account().tower().hpOf(fighter), qd::GameClimbTower::fullHp);
        }
        head->setSelected(isChosen(fighter));

        Button* button = head->getButton();
        button->setSwallowTouches(false);
        tap(button, 1, [this, button, fighter] {
            const float moved = std::abs(button->touch.now.y - button->touch.start.y);
            if (!busy && moved <= scrollReach * button->getContentSize().height) toggle(fighter);
        });
    }
}

bool StageAvatarChooseUI::isChosen(qd::Id fighter) const { return fighter == chosenAvatar || slotOf(fighter) >= 0; }

// A hero takes the other's place; a partner needs a free one.
void StageAvatarChooseUI::toggle(qd::Id fighter) {
    if (lists.getOpen() == avatars) {
        if (mayToggleAvatar(fighter)) setAvatar(fighter == chosenAvatar ? 0 : fighter);
    } else if (const int slot = slotOf(fighter); slot >= 0) {
        setPartner(0, slot);
    } else if (const int free = slotOf(0); free >= 0) {
        setPartner(fighter, free);
    } else {
        SystemMessageUI::showText(getUIString("UI_CREW_FULL"));
    }
    for (HeadRowUI* row : heads.inSight()) {
        for (HeadButton* head : row->heads) head->setSelected(isChosen(head->getFighterId()));
    }
}

// The tutorial's tap: it doesn't push a chosen hero aside.
void StageAvatarChooseUI::onHeadButtonClick(const HeadButton& head) {
    const qd::Id fighter = head.getFighterId();
    if (lists.getOpen() == partners || chosenAvatar == 0 || chosenAvatar == fighter) toggle(fighter);
}

void StageAvatarChooseUI::onClickChipGroup(int group) {
    chipGroup = group == chipGroup ? -1 : group;
    refreshChipGroupData();
}

void StageAvatarChooseUI::refreshChipGroupData() {
    for (int group = 0; group < std::ssize(chipGroups); ++group) {
        chipGroups[group]->setVisible(account().isOpenByFunctionName(qd::chipGroupFeatures[group]));
        chipGroups[group]->setSelected(group == chipGroup);
        int fitted = 0;
        for (int position = 1; position <= qd::chipPositions; ++position) {
            auto* icon = chipGroups[group]->getChild<ImageView>("places/chip" + std::to_string(position));
            const qd::GameEquip* chip = account().chips().getGameEquipByPosition(group, position);
            if (icon) showPicture(icon, chip ? chip->getTemplate()->icon : ResourceName::pictureItemLockFrame);
            fitted += chip != nullptr;
        }
        if (Node* places = chipGroups[group]->getChild("places")) places->setVisible(fitted > 0);
        if (Node* nothing = chipGroups[group]->getChild("nothing")) nothing->setVisible(fitted == 0);
    }
}

// --- The boat ---

void StageAvatarChooseUI::setAvatar(qd::Id id) {
    if (std::exchange(chosenAvatar, id) == id) return;
    showStar();
    const qd::GameAvatar* avatar = account().getGameAvatar(id);
    sail->setVisible(avatar != nullptr);
    if (!avatar) return avatarNode->removeAllChildren();
    const qd::AvatarTemplate& record = *avatar->getTemplate();
    if (Node* figure = showSkeleton(avatarNode, record.defaultResourceId, record.animationEquip)) {
        figure->setScale(-0.7f, 0.7f);
    }
    powerOwner->setString(format(getUIString("UI_POWER_OF"), {record.name}));
    showPower(avatar->getPower());
}

void StageAvatarChooseUI::showPower(int power) {
    const bool tooWeak = power < int64_t{entranceData.recommendPower};
    powerText->setString(format(getUIString(tooWeak ? "STAGE_OUT_TXT1" : "STAGE_OUT_TXT2"), {power}));
    powerText->setTextColor(tooWeak ? tooWeakColour : strongEnoughColour);
}

void StageAvatarChooseUI::setPartner(qd::Id id, int slot) {
    if (std::exchange(slotPartners[slot], id) == id) return;
    showStar();
    const qd::GamePartner* partner = account().getGamePartner(id);
    if (!partner) return partnerSlotNodes[slot]->removeAllChildren();
    if (Node* figure = showSkeleton(partnerSlotNodes[slot], partner->getTemplate()->animationResourceId, "stand")) {
        figure->setScale(slot < 2 ? -0.5f : 0.5f, 0.5f);
    }
}

void StageAvatarChooseUI::showStar() {
    for (Node* star : stars) star->setVisible(false);
    const auto* stage = qd::getTemplate<qd::StageTemplate>(entranceData.stageId);
    qd::Crew crew{account().getGameAvatar(chosenAvatar)};
    if (!stage || !crew.hero) return;
    for (const qd::Id id : slotPartners)
        if (qd::GamePartner* partner = account().getGamePartner(id)) crew.partners.push_back(partner);
    for (const qd::StarEvaluationTemplate& star : stage->starEvaluations) {
        const auto* rule = qd::getStrategy<qd::InstanceStarEvaluationLogic>(star.logicType);
        const auto isAboard = rule ? rule->comesWith(star, crew) : std::nullopt;
        if (!isAboard) continue;
        stars[*isAboard]->setVisible(true);
        if (auto* terms = stars[*isAboard]->getChild<Text>("terms")) terms->setString(star.evaluatName);
    }
}

int StageAvatarChooseUI::slotOf(qd::Id partner) const {
    for (int slot = 0; slot < slotCount; ++slot) {
        if (slotPartners[slot] == partner) return slot;
    }
    return -1;
}

// --- Going on, and back ---

// Who has only the set that she wears has nothing to choose.
bool StageAvatarChooseUI::choosesChipsNext() const {
    return !chipPage->isVisible() && account().isOpenByFunctionName(qd::FunctionName::chip) &&
           account().chips().hasOtherGroup();
}

void StageAvatarChooseUI::refreshBtnConfirm() {
    confirmCaption->setString(getUIString(choosesChipsNext() ? "STR_SELECTED_AVATAR" : "STR_ENTER_INSTANCE"));
}

void StageAvatarChooseUI::showChipPage(bool shown) {
    rolePage->setVisible(!shown);
    chipPage->setVisible(shown);
    Node* page = shown ? chipPage : rolePage;
    page->setOpacity(0);
    page->runAction(fadeIn(pageFadeSeconds));
    refreshBtnConfirm();
}

bool StageAvatarChooseUI::hasAvatarOrSaysSo() const {
    if (chosenAvatar == 0) SystemMessageUI::showText(getUIString("STAGE_OUT_INFO1"));
    return chosenAvatar != 0;
}

void StageAvatarChooseUI::onClickBtnSelectAvatar() {
    if (hasAvatarOrSaysSo()) showChipPage(true);
}

// What was chosen is kept.
void StageAvatarChooseUI::goBack() {
    if (chipPage->isVisible()) return showChipPage(false);
    sails = false;  // a save may have been refused
    if (chosenAvatar != 0 && isTeamChanged()) keepTeam();
    raise(MsgName::clickReturnButton);
}

void StageAvatarChooseUI::onClickBtnEnterStage() {
    if (!hasAvatarOrSaysSo()) return;
    const auto sail = [this] { saveAndEnter(); };
    const bool isAlone = slotOf(0) >= 0 && std::ranges::all_of(slotPartners, [](qd::Id id) { return id == 0; });
    if (!isAlone || partnerList.empty()) return sail();
    PromptUI::showWithCallback(getUIString("UI_SAIL_ALONE"), getUIString("OK"), getUIString("CANCEL"), whileAlive(sail),
                               {});
}

// The tutorial's tap.
void StageAvatarChooseUI::onConfirmClick() {
    if (hasAvatarOrSaysSo()) saveAndEnter();
}

bool StageAvatarChooseUI::isTeamChanged() const {
    for (int slot = 0; slot < slotCount; ++slot) {
        if (slotPartners[slot] != idOf(account().getSelectedPartner(slot + 1))) return true;
    }
    return chosenAvatar != idOf(account().getCurrentGameAvatar()) || chipGroup != account().getCurrentChipGroupId();
}

std::vector<std::string> StageAvatarChooseUI::partnerIds() const {
    std::vector<std::string> ids;
    for (int slot = 0; slot < slotCount; ++slot)
        ids.push_back(slotPartners[slot] == 0 ? "" : qd::GameObject::getStringId(slotPartners[slot]));
    return ids;
}

void StageAvatarChooseUI::keepTeam() {
    net().exBattleFormation(entranceData.formationType, qd::GameObject::getStringId(chosenAvatar), partnerIds(),
                            chipGroup);
}

// A changed team has to be the account's before the battle is asked for.
void StageAvatarChooseUI::saveAndEnter() {
    busy = true;
    net().setBattleFormation(qd::GameObject::getStringId(chosenAvatar), partnerIds(), chipGroup);
    delayClick();
    sails = isTeamChanged();
    sails ? keepTeam() : enterBattle();
}

void StageAvatarChooseUI::delayClick() {
    confirmButton->setTouchEnabled(false);
    runAction(sequence(delay(2), call([this] { confirmButton->setTouchEnabled(true); })));
}

void StageAvatarChooseUI::enterBattle() {
    busy = false;
    const auto* entrance =
        qd::findStrategy<qd::BattleEntranceLogic>(entranceData.logicName, "battle entrance", entranceData.stageId);
    if (!entrance) return;
    busy = entrance->secondsToChoose(entranceData)
               .has_value();  // the countdown ends, but the page has to stand until the battle does
    qd::GameWorld::getInstance()->setBattleEntranceData(entranceData);
    entrance->enterInstance(entranceData);
}

// --- The tutorial ---

HeadButton* StageAvatarChooseUI::getHeadButtonByTmplId(uint32_t tmplId) const {
    for (HeadRowUI* row : heads.inSight()) {
        for (HeadButton* head : row->heads) {
            if (head->isVisible() && head->getTmplId() == tmplId) return head;
        }
    }
    return nullptr;
}

void StageAvatarChooseUI::guidePartnerTabClick(GuideEvent* step) {
    showList(partners);
    step->onComplete();
}

void StageAvatarChooseUI::guideHeadButton(HeadButton* head, GuideEvent* step) {
    if (head) onHeadButtonClick(*head);
    step->onComplete();
}

void StageAvatarChooseUI::guideConfirmClick(GuideEvent* step) {
    onConfirmClick();
    step->onComplete();
}
