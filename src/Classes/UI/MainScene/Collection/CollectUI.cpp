#include "Classes/UI/MainScene/Collection/CollectUI.h"

#include <set>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Collection/collect_rows.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Widget/Column.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

using AlbumEntries = std::vector<CollectUI::Entry>;

constexpr float spineScale = 0.6f;
constexpr float weaponHeight = 180;
constexpr int albumStars = 7;

template <class Kind, class Fighters>
AlbumEntries fighterEntries(const Fighters& fighters, std::string Kind::* icon, const char* hintKey) {
    AlbumEntries entries;
    std::set<uint32_t> owned;
    for (const auto& fighter : fighters) {
        owned.insert(fighter->getTmplId());
        entries.push_back({fighter->getTemplate()->*icon, qualityRow(fighter->getQuality()).headFrame, fighter->getId(),
                           fighter->getLevel(), fighter->getStar()});
    }
    for (const auto& [id, kind] : *qd::TemplateManager<Kind>::getInstance())
        if (!owned.contains(id))
            entries.push_back({.icon = (*kind).*icon,
                               .frame = qualityRow(1).headFrame,
                               .hint = kind->name + "\n" + format(getUIString(hintKey), {int(kind->initialPower)})});
    return entries;
}

// Only weapons that have a picture for the album.
AlbumEntries weaponEntries() {
    AlbumEntries entries;
    std::set<uint32_t> owned;
    for (const auto& weapon : account().getGameWeaponList()) {
        owned.insert(weapon->getTmplId());
        if (const auto* rank = weapon->getRankInfo(weapon->getRank()); rank && !rank->IconPathForCollect.empty())
            entries.push_back({rank->IconPathForCollect, rank->boxPathForCollect, weapon->getId(), weapon->getLevel(),
                               weapon->getStar()});
    }
    for (const auto& [id, kind] : *qd::TemplateManager<qd::WeaponTemplate>::getInstance()) {
        const auto first = kind->rankInfoMap.find(1);
        if (owned.contains(id) || first == kind->rankInfoMap.end() || first->second.IconPathForCollect.empty())
            continue;
        const char* hintKey = kind->isPrivate ? "UI_COLLECT_HEROS_WEAPON" : "STR_NOCOLLECTED_WEAPON_INFO";
        entries.push_back({.icon = first->second.IconPathForCollect,
                           .frame = first->second.boxPathForCollect,
                           .hint = kind->name + "\n" + format(getUIString(hintKey), {int(kind->initialPower)})});
    }
    return entries;
}

void showAlbumFigure(Node* holder, int skeletonId, Str animation) {
    if (!skeletonId) return;
    if (SkeletonNode* skeleton = showSkeleton(holder, skeletonId, animation, spineScale))
        skeleton->setScale(-skeleton->getScaleX(), skeleton->getScaleY());
}

void showAlbumStars(Node* panel, int count) {
    for (int i = 1; i <= albumStars; ++i)
        if (Node* star = panel->getChild("star" + std::to_string(i))) star->setVisible(i <= count);
}

// A quality's colour, half foam.
Color3 paleOnNight(Color3 colour) {
    return {uint8_t((colour.r + 238) / 2), uint8_t((colour.g + 244) / 2), uint8_t((colour.b + 242) / 2)};
}

void showAlbumNumber(Node* holder, int number) {
    holder->removeAllChildren();
    auto* label = make<NumericLabel>(Align::centre, &digits::mainFont, std::to_string(number));
    label->setAnchorPoint({0, 0});
    holder->addChild(label);
}

}  // namespace

void CollectUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    tap(moreButton, [this] { onMoreInfoCallBack(); });
    weaponHolder->runAction(repeatForever(sequence(moveBy(0.5f, {0, 10}), moveBy(1, {0, -20}), moveBy(0.5f, {0, 10}))));

    using namespace ResourceName;
    ScrollBar* bar = ScrollBar::create(pictureScrollBarBg2, pictureScrollBar2, bonusView, ScrollBar::vertical);
    const Rect list = bonusView->getBoundingBox();
    bar->setPosition(list.x + list.width + 6, list.y + list.height / 2);
    bar->setVisible(false);
    props->addChild(bar);
    bonusView->setTouchListener([bar](Widget*, TouchType type) {
        if (type != TouchType::moved) bar->setVisible(type == TouchType::began);
    });

    tabs.tapped = [this](int tab) { showTab(CollectMode(tab + 1)); };
    atEnter([this] { showTab(mode); });
}

void CollectUI::showTab(CollectMode chosen) {
    mode = chosen;
    selected = nullptr;
    selectedGid = 0;
    tabs.open(int(mode) - 1);
    const bool isSum = mode == CollectMode::info;
    info->setVisible(isSum);
    leftPanel->setVisible(!isSum);
    moreButton->setVisible(!isSum);
    props->setVisible(isSum);  // else, like the two panels, as soon as something is chosen
    fighterPanel->setVisible(false);
    weaponPanel->setVisible(false);
    figure->setVisible(mode == CollectMode::avatar || mode == CollectMode::partner);
    weaponHolder->setVisible(mode == CollectMode::weapon);
    pedestal->setVisible(true);
    glow->setVisible(true);
    emptyPedestal->setVisible(false);

    switch (mode) {
        case CollectMode::info:
            return initForInfo();
        case CollectMode::avatar:
            return refreshBaseLeftPanel("AVATAR",
                                        fighterEntries(account().getGameAvatarList(), &qd::AvatarTemplate::avatarIcon,
                                                       "STR_NOCOLLECTED_AVATAR_INFO"));
        case CollectMode::partner:
            return refreshBaseLeftPanel("PARTNER",
                                        fighterEntries(account().getGamePartnerList(), &qd::PartnerTemplate::icon,
                                                       "STR_NOCOLLECTED_PARTNER_INFO"));
        case CollectMode::weapon:
            return refreshBaseLeftPanel("WEAPON", weaponEntries());
    }
}

void CollectUI::initForInfo() {
    const qd::GameAvatar* hero = account().getCurrentGameAvatar();
    if (hero) showAlbumFigure(infoFigure, int(hero->getAppearanceId()), "idle");
    showAlbumStars(infoStars, hero ? hero->getStar() : 0);
    infoPower->setString(std::to_string(hero ? hero->getCollectPower() : 0));

    const qd::GameWeapon* weapon = hero ? hero->getGeneralWeapon() : nullptr;
    if (hero && !weapon) weapon = hero->getCurrentWeapon();
    const auto* rank = weapon ? weapon->getRankInfo(weapon->getRank()) : nullptr;
    for (Node* part : std::initializer_list<Node*>{weaponHolder, glow, pedestal}) part->setVisible(rank);
    emptyPedestal->setVisible(!rank);
    if (rank) setWeaponNode(rank->inclinedIcon);

    qd::AttributeMap sum;
    account().calculateCollectAttrGroups(false);
    account().getCollectAttriList(sum);
    refreshPanelPropsScroll(sum);
}

// --- The grid ---

void CollectUI::refreshBaseLeftPanel(Str kind, const std::vector<Entry>& entries) {
    AlbumEntries collected, missing;
    for (const Entry& entry : entries) (entry.gid ? collected : missing).push_back(entry);
    Column column(*grid, 20);
    addCells(column, "STR_COLLECT_COLLECTED_" + kind, collected);
    addCells(column, "STR_COLLECT_NOCOLLECTED_" + kind, missing);
    column.done();
}

// The first that is owned is chosen.
void CollectUI::addCells(Column& column, Str titleKey, const std::vector<Entry>& entries) {
    constexpr float gap = 10;
    constexpr size_t columns = 3;
    if (entries.empty()) return;
    const float width = grid->getContentSize().width;
    auto* title = newWidget<CollectTitle>();
    title->setInfo(getUIString(titleKey));
    column.add(title, (width - title->getContentSize().width) / 2, gap);

    for (const auto& three : inRowsOf(columns, entries)) {
        Node* row = make<Node>();
        for (float place = -1; const Entry& entry : three) {
            auto* cell = newWidget<CollectPartner>();
            const Size size = cell->getContentSize();
            cell->setPosition(width / 2 + place++ * size.width * 1.1f, size.height);
            cell->setIcon(entry.icon);
            cell->setBox(entry.frame);
            row->setContentSize({width, size.height});
            row->addChild(cell);
            if (!entry.gid) {
                cell->setMissing(entry.hint);
                continue;
            }
            cell->setLv(entry.level);
            cell->setStar(entry.star);
            cell->setCollected([this, cell, gid = entry.gid] { showSpineInfo(gid, cell); });
            if (!selected) showSpineInfo(entry.gid, cell);
        }
        column.add(row, 0, gap);
    }
}

// --- What is chosen ---

void CollectUI::showSpineInfo(uint64_t gid, CollectPartner* cell) {
    if (selected) selected->setFocus(false);
    selected = cell;
    selectedGid = gid;
    cell->setFocus(true);
    props->setVisible(true);
    if (mode == CollectMode::weapon) return updateForWeaponPanel(gid);
    if (const qd::GameAvatar* hero = account().getGameAvatar(gid))
        updateForFighter(*hero, hero->getTemplate()->defaultResourceId, "idle");
    if (const qd::GamePartner* partner = account().getGamePartner(gid))
        updateForFighter(*partner, int(partner->getTemplate()->animationResourceId), "stand");
}

void CollectUI::updateForFighter(const auto& fighter, int skeletonId, Str animation) {
    fighterPanel->setVisible(true);
    fighterName->setString(fighter.getTemplate()->name);
    fighterLevel->setString(writtenLevel(fighter.getLevel()));
    showAlbumStars(fighterPanel, fighter.getStar());
    showAlbumNumber(outfitLevel, fighter.getTotalEquipLv());
    showAlbumNumber(outfitRank, fighter.getTotalEquipRank());
    showAlbumFigure(figure, skeletonId, animation);
    if (const auto* quality = qd::getTemplate<qd::PartnerQualityTemplate>(fighter.getQuality())) {
        fighterRank->setString(quality->nameSuffix);
        fighterName->setTextColor(Color3{quality->r, quality->g, quality->b});
        fighterRank->setTextColor(Color3{quality->r, quality->g, quality->b});
    }
    refreshPanelPropsScroll(fighter.getCollectAttrs());
}

void CollectUI::updateForWeaponPanel(uint64_t gid) {
    const qd::GameWeapon* weapon = account().getGameWeaponByGid(gid);
    if (!weapon) return;
    weaponPanel->setVisible(true);
    weaponName->setString(weapon->getTemplate()->name);
    weaponLevel->setString(writtenLevel(weapon->getLevel()));
    showAlbumStars(weaponPanel, weapon->getStar());
    if (const auto* looks = weapon->getRankInfo(weapon->getRank())) setWeaponNode(looks->inclinedIcon);
    if (const auto* rank = weapon->getRankTmpl(weapon->getRank())) {
        if (const auto* quality = qd::getTemplate<qd::QualityTemplate>(rank->quality))
            weaponName->setTextColor(paleOnNight({quality->r, quality->g, quality->b}));
        showPicture(weaponRank, rank->icon);
    }
    refreshPanelPropsScroll(weapon->getCollectAttrs());
}

void CollectUI::setWeaponNode(Str picture) {
    weaponHolder->removeAllChildren();
    ImageView* weapon = SpriteFactory::getInstance()->createImageView(picture);
    weapon->setScale(weaponHeight / std::max(1.f, weapon->getContentSize().height));
    weaponHolder->addChild(weapon);
}

void CollectUI::refreshPanelPropsScroll(const qd::AttributeMap& bonuses) {
    bonusCaption->setVisible(!bonuses.empty());
    bonusView->setVisible(!bonuses.empty());
    Column column(*bonusView, 5);
    for (const auto& [id, value] : bonuses) {
        if (value.first == 0) continue;
        auto* row = newWidget<CollectAttributeArt>();
        row->setAttributeInfo(id, value);
        column.add(row, 0, 5);
    }
    column.done();
}

void CollectUI::onMoreInfoCallBack() {
    if (!selected) return;
    openScreen<CollectDetails>([gid = selectedGid, kind = mode](CollectDetails& details) {
        details.setGidAndType(gid, kind);
        details.refreshView();
        details.show();
    });
}
