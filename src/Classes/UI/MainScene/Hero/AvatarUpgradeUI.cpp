#include "Classes/UI/MainScene/Hero/AvatarUpgradeUI.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "guide/GuideEvent.h"
#include "world/avatar/GameAvatar.h"

namespace {

constexpr int raisedGarmentLight = 109707;

bool isWithinReach(int check) { return check == qd::UPGRADE_POSSIBLE || check == qd::UPGRADE_COMPOSABLE; }

const char* gearFeature(bool isClothes, bool rank) {
    using namespace qd::FunctionName;
    if (isClothes) return rank ? clothesUpRank : clothesLvlup;
    return rank ? partnerEquipUpRank : partnerEquipLvlup;
}

}  // namespace

void AvatarUpgradeUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    coverWindow(backdrop);
    body.closeBy(closeButton, backdrop);
    tabs.tapped = [this](int tab) { chooseRankTab(tab == 1); };
    tap(upgradeButton, [this] { upgrade(); });
    for (ItemIconAmount* cost : costs) cost->setShowGetItemUIEvent();
    chosenSlot->beMerePicture();
    refreshOn(qd::ev::onItemCompose);
    on(qd::ev::onClothesUpgrade, [this] { celebrateStep(); });
    on(qd::ev::PartnerEquipChange, [this] { celebrateStep(); });
}

void AvatarUpgradeUI::onGainFocus() {
    KLWidget::onGainFocus();
    refresh();
}

void AvatarUpgradeUI::setGameObject(uint64_t id, int place) {
    ownerId = id;
    position = place;
    const auto piece = TeamMember::of(id)->wornAt(place);
    chooseRankTab(piece && !isWithinReach(piece->checkLevel()) && isWithinReach(piece->checkRank()));
}

void AvatarUpgradeUI::chooseRankTab(bool rank) {
    onRankTab = rank;
    refresh();
}

void AvatarUpgradeUI::celebrateStep() {
    refresh();
    chosenSlot->addAni(raisedGarmentLight, "stand");
    pulse(onRankTab ? rankNow : levelNow);
    if (!onRankTab) OptionManager::playSound("LEVEL_UPGRADE");
}

// --- Drawing ---

void AvatarUpgradeUI::refresh() {
    const auto owner = TeamMember::of(ownerId);
    if (!owner) return;
    showOwner(*owner);
    if (const auto piece = owner->wornAt(position)) {
        showTabs(*piece);
        setEquipProps(*piece);
    }
    showSlots(*owner);
}

void AvatarUpgradeUI::showOwner(const TeamMember& owner) {
    const qd::PartnerQualityTemplate& quality = qualityRow(owner.quality);
    showInQuality(ownerName, owner.name, quality);
    showInQuality(ownerQuality, quality.nameSuffix, quality);
    placeBehind(ownerQuality, ownerName, 0);
    ownerType->setString(owner.attackType);
    showPicture(ownerHead, owner.avatar ? owner.avatar->getTemplate()->avatarIcon : owner.icon);
    showPicture(ownerFrame, quality.headFrame);
    for (int index = 0; Node * star : stars) star->setVisible(index++ < owner.star);
}

void AvatarUpgradeUI::showSlots(const TeamMember& owner) {
    for (int place = 1; WeaponPositionUI * slot : slots) {
        if (owner.showWorn(*slot, place)) {
            slot->setClickEvent([this, place](Widget*) {
                position = place;
                refresh();
            });
        }
        slot->setOpen(place == position);
        if (place == position) slot->hideNewsMark();
        const auto piece = owner.wornAt(place++);
        const bool canRise = piece && (onRankTab ? piece->checkRank() : piece->checkLevel()) == qd::UPGRADE_POSSIBLE;
        slot->setNextStep(canRise && !upgradeButton->isVisible());
    }
}

void AvatarUpgradeUI::showTabs(const WornPiece& piece) {
    tabs.open(onRankTab);
    tabs.show(0, "noticeIcon1", onRankTab && isWithinReach(piece.checkLevel()));
    tabs.show(1, "noticeIcon1", !onRankTab && isWithinReach(piece.checkRank()));
    raiseLevelCaption->setVisible(!onRankTab);
    levelLabel->setVisible(!onRankTab);
    raiseRankCaption->setVisible(onRankTab);
    rankLabel->setVisible(onRankTab);
}

void AvatarUpgradeUI::setEquipProps(const WornPiece& piece) {
    const int check = onRankTab ? piece.checkRank() : piece.checkLevel();
    const bool atMaximum = check == (onRankTab ? qd::UPGRADE_RANK_AT_MAXIMUM : qd::UPGRADE_LEVEL_AT_MAXIMUM);
    const qd::PartnerQualityTemplate& quality = qualityOfRank(piece.rank);
    const qd::PartnerQualityTemplate& nextQuality = qualityOfRank(piece.rank + 1);

    chosenSlot->setWeaponIcon(piece.looks().stepClothesIcon);
    chosenSlot->setWeaponFrame(quality.equipFrame);
    chosenSlot->setEquipPosition(position);
    showInQuality(pieceName, piece.looks().stepClothesName, quality);
    showInQuality(rankNow, quality.showName, quality);
    showInQuality(rankNext, nextQuality.showName, nextQuality);
    levelNow->setString(writtenLevel(piece.level));
    levelNext->setString(writtenLevel(piece.level + 1));
    rankNext->setVisible(onRankTab && !atMaximum);
    rankArrow->setVisible(onRankTab && !atMaximum);
    levelNext->setVisible(!onRankTab && !atMaximum);
    levelArrow->setVisible(!onRankTab && !atMaximum);

    showAttributes(piece, atMaximum);
    showPrice(piece, atMaximum);
    upgradeButton->isStepwise = check == qd::UPGRADE_POSSIBLE;
    upgradeDot->setVisible(upgradeButton->isStepwise);
}

void AvatarUpgradeUI::showAttributes(const WornPiece& piece, bool atMaximum) {
    const qd::AttributeMap now = piece.attributes(0, 0);
    const qd::AttributeMap next = atMaximum ? qd::AttributeMap() : piece.attributes(!onRankTab, onRankTab);
    const auto isNothing = [&next](const auto& entry) {
        return entry.second.first == 0 && (!next.contains(entry.first) || next.at(entry.first).first == 0);
    };
    auto entry = now.begin();
    for (PropertyUpUI* row : rows) {
        entry = std::find_if_not(entry, now.end(), isNothing);
        row->setVisible(entry != now.end());
        if (entry == now.end()) continue;
        const auto& [id, value] = *entry++;
        const qd::AttributeTemplate& attribute = attributeRow(id);
        const auto [text, gain] = valueAndGain(attribute, value, next.contains(id) ? next.at(id) : value);
        row->setData(attribute.name, text, gain);
    }
}

void AvatarUpgradeUI::showPrice(const WornPiece& piece, bool atMaximum) {
    qd::Price price;
    if (!atMaximum) {
        price = onRankTab ? qd::gearRankPrice(*piece.row, piece.rank) : qd::gearLevelPrice(*piece.row, piece.level);
    }
    goldCost = price.gold;
    showCostItems(costs, price.items);
    (onRankTab ? rankLabel : levelLabel)->setVisible(!price.items.empty());
    goldText->setString(atMaximum ? "" : std::to_string(goldCost));
    colourPrice(goldText, goldCost);
    goldIcon->setVisible(!atMaximum);
    upgradeButton->setVisible(!atMaximum);
    FunctionOpenPanelUI::coverWhileClosed(upgradeButton, gearFeature(piece.clothes, onRankTab));
    maximumText->setVisible(atMaximum);
    if (atMaximum) maximumText->setString(noteOnPiece(piece));
}

std::string AvatarUpgradeUI::noteOnPiece(const WornPiece& piece) const {
    const auto kind = piece.clothes ? qd::FighterKind::hero : qd::FighterKind::partner;
    const std::string wearer = TeamMember::of(ownerId)->name;
    if (onRankTab) {
        return noteOnLimit("UI_RANK_NEEDS", "STR_MAX_RANK", wearer, piece.rank,
                           [kind](int level) { return qd::gearRankLimit(kind, level); });
    }
    return noteOnLimit("UI_LEVEL_NEEDS", "STR_MAX_LEVEL", wearer, piece.level,
                       [kind](int level) { return qd::gearLevelLimit(kind, level); });
}

// --- The button ---

void AvatarUpgradeUI::upgrade() {
    const auto owner = TeamMember::of(ownerId);
    const auto piece = owner ? owner->wornAt(position) : std::nullopt;
    if (!piece) return;
    const bool isClothes = piece->clothes;
    switch (onRankTab ? piece->checkRank() : piece->checkLevel()) {
        case qd::UPGRADE_POSSIBLE:
            return request(*piece);
        case qd::UPGRADE_GOLD_SHORT:
            return offerGoldFor(goldCost);
        case qd::UPGRADE_ITEMS_SHORT:
            return showHint(onRankTab && !isClothes ? "STR_NO_ENOUGH_PROP_RANK" : "STR_NO_ENOUGH_PROP");
        case qd::UPGRADE_RANK_AT_MAXIMUM:
            return showHint(isClothes ? "STR_CLOTHES_STEP_LIMIT" : "STR_RANK_LIMIT");
        case qd::UPGRADE_LEVEL_AT_MAXIMUM:
            return showHint(isClothes ? "STR_CLOTHES_LEVEL_LIMIT" : "STR_LEVEL_LIMIT");
        case qd::UPGRADE_NOT_OPEN:
            return FunctionOpenPanelUI::showFuntionOpenTips(gearFeature(isClothes, onRankTab));
        case qd::UPGRADE_COMPOSABLE:
            return showHint("STR_CAN_COMPOUND");
    }
}

void AvatarUpgradeUI::request(const WornPiece& piece) const {
    const uint32_t tmplId = piece.row->tmplId;
    if (piece.clothes) {
        onRankTab ? net().avatarUpstepClothes(ownerId, tmplId) : net().avatarUpgradeClothes(ownerId, tmplId);
    } else {
        onRankTab ? net().uprankPartnerEquip(ownerId, tmplId) : net().upgradePartnerEquip(ownerId, tmplId);
    }
}

void AvatarUpgradeUI::guideUpRankTabClick(GuideEvent* lesson) {
    chooseRankTab(true);
    lesson->onComplete();
}
