#include "Classes/UI/MainScene/Collection/CollectDetails.h"

#include <algorithm>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Collection/collect_rows.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/Widget/Column.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/GamePartnerWeapon.h"
#include "account/upgrade.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr float sectionGap = 15;

}  // namespace

void CollectDetails::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    body.closeBy(closeButton, backdrop);
}

void CollectDetails::setGidAndType(uint64_t id, CollectMode kind) {
    gid = id;
    type = kind;
}

void CollectDetails::refreshView() {
    Column column(*view, sectionGap);
    if (type == CollectMode::avatar) refreshAvatarView(column);
    if (type == CollectMode::partner) refreshPartnerView(column);
    if (type == CollectMode::weapon) refreshWeaponView(column);
    column.done();
    emptyNote->setVisible(view->getInnerContainer()->getChildren().empty());
}

void CollectDetails::refreshAvatarView(Column& column) const {
    const qd::GameAvatar* hero = account().getGameAvatar(gid);
    if (!hero) return;
    const qd::AvatarTemplate& kind = *hero->getTemplate();
    addInfoForScrollView(column, "STAR", kind.starCollectDict, hero->getStar());
    addInfoForScrollView(column, "TALISMAN", kind.rankCollectDict, hero->getQuality());
    addInfoForScrollView(column, "EQUIP_LV", kind.clothesLevelCollectDict, hero->getTotalEquipLv());
    addInfoForScrollView(column, "EQUIP_RANK", kind.clothesRankCollectDict, hero->getTotalEquipRank());
}

void CollectDetails::refreshPartnerView(Column& column) const {
    const qd::GamePartner* partner = account().getGamePartner(gid);
    if (!partner) return;
    const qd::PartnerTemplate& kind = *partner->getTemplate();
    addInfoForScrollView(column, "STAR", kind.starCollectDict, partner->getStar());
    addInfoForScrollView(column, "TALISMAN", kind.rankCollectDict, partner->getQuality());
    addInfoForScrollView(column, "EQUIP_LV", kind.clothesLevelCollectDict, partner->getTotalEquipLv());
    addInfoForScrollView(column, "EQUIP_RANK", kind.clothesRankCollectDict, partner->getTotalEquipRank());
    const qd::GamePartnerWeapon* weapon = partner->getWeapon();
    if (!weapon) return;
    addInfoForScrollView(column, "PARTNER_WEAPON_STAR", weapon->getTemplate()->starCollectDict, weapon->getStar());
    addInfoForScrollView(column, "PARTNER_WEAPON_LV", weapon->getTemplate()->levelCollectDict, weapon->getLevel());
    addInfoForScrollView(column, "PARTNER_WEAPON_RANK", weapon->getTemplate()->rankCollectDict, weapon->getRank());
}

void CollectDetails::refreshWeaponView(Column& column) const {
    const qd::GameWeapon* weapon = account().getGameWeaponByGid(gid);
    if (!weapon) return;
    const qd::WeaponTemplate& kind = *weapon->getTemplate();
    addInfoForScrollView(column, "STAR", kind.starCollectDict, weapon->getStar());
    addInfoForScrollView(column, "RANK", kind.rankCollectDict, weapon->getRank());
    addInfoForScrollView(column, "LV", kind.levelCollectDict, weapon->getLevel());
}

void CollectDetails::addInfoForScrollView(Column& column, Str topic, int dictId, int level) const {
    const qd::AttributeMap& current = qd::attributesOf(dictId, level);
    const qd::AttributeMap& next = qd::attributesOf(dictId, level + 1);
    if (std::ranges::all_of(current, [](const auto& bonus) { return bonus.second.first == 0; })) return;

    auto* title = newWidget<CollectTitle>();
    title->setInfo(getUIString("STR_COLLECT_" + topic));
    column.add(title, (view->getContentSize().width - title->getContentSize().width) / 2);

    auto* header = newWidget<CollectAttribute>();
    header->setLightHide();
    header->setInfo(getUIString("STR_COLLECT_TITLE_" + topic));
    header->setLv(level);
    if (!next.empty()) header->setNextLv(level + 1);
    column.add(header, 0);

    for (int count = 0; const auto& [id, value] : current) {
        ++count;
        if (value.first == 0) continue;
        auto* line = newWidget<CollectAttribute>();
        line->setInfo(attributeRow(id).name + getUIString("STR_COLLECT_ADDITION"));
        line->setValue(id, value);
        if (count % 2 == 0) line->setLightHide();
        if (next.contains(id)) line->setNextLvValue(id, next.at(id));
        column.add(line, 0);
    }
    column.add(make<Node>(), 0, sectionGap);
}
