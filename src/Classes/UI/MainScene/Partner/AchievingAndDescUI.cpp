#include "Classes/UI/MainScene/Partner/AchievingAndDescUI.h"

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Partner/events.h"
#include "Classes/UI/MainScene/Trial/events.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "Classes/UI/hands_at_rest.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr float roomForAura = 47.11f;

template <class Template>
const Template* describedRow(unsigned tmplId) {
    const auto* row = qd::getTemplate<Template>(tmplId);
    if (!row) logError("setDescriptionData: no record %u", tmplId);
    return row;
}

}  // namespace

void AchievingAndDescUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    coverWindow(backdrop);
    body.closeBy(closeButton, backdrop);
    descriptionY = description->getY();
}

void AchievingAndDescUI::onGainFocus() {
    KLWidget::onGainFocus();
    if (itemId) setGetItemData(itemId, needed);
}

void AchievingAndDescUI::setGetItemData(unsigned piece, uint16_t count) {
    itemId = piece;
    needed = count;
    sources->refreashData(itemId, needed);
    sources->hideReturnBtn();
    ownedText->setString(std::to_string(account().getItemStack(itemId)));
    neededText->setString(format("/%u", {int(needed)}));
    placeBehind(neededText, ownedText, 0);
}

void AchievingAndDescUI::setDescriptionData(int kind, unsigned tmplId, unsigned piece) {
    const bool isFighter = kind == ItemSource::partner || kind == ItemSource::avatar;
    skills->setVisible(isFighter);
    description->setVisible(isFighter);
    effects->setVisible(!isFighter);
    aura->setVisible(false);
    tryButton->setVisible(kind != ItemSource::partner);
    if (kind == ItemSource::partner) {
        if (const auto* row = describedRow<qd::PartnerTemplate>(tmplId)) setData(*row);
    } else if (kind == ItemSource::avatar) {
        if (const auto* row = describedRow<qd::AvatarTemplate>(tmplId)) setData(*row);
    } else if (const auto* row = describedRow<qd::WeaponTemplate>(tmplId)) {
        setData(*row);
        item->setItem(piece, -1);
    }
}

void AchievingAndDescUI::showFighter(const auto& row, const std::vector<unsigned>& spellIds) {
    nameText->setString(row.name);
    const auto* portrait = qd::getTemplate<qd::ItemTemplate>(row.itemId);
    if (const auto* quality = portrait ? qd::getTemplate<qd::QualityTemplate>(portrait->quality) : nullptr) {
        nameText->setTextColor({quality->deepR, quality->deepG, quality->deepB, 255});
    }
    typeText->setString(row.attackTypeStr);
    item->setItem(row.itemId, -1);
    descriptionText->setString(row.description);
    description->setY(descriptionY);
    for (size_t index = 0; index < std::size(skillIcons); ++index) {
        const auto* spell = index < spellIds.size() ? describedRow<qd::SpellTemplate>(spellIds[index]) : nullptr;
        skillIcons[index]->setVisible(spell);
        if (!spell) continue;
        showPicture(skillIcons[index], spell->icon);
        skillIcons[index]->setTouchListener([this, id = spell->tmplId](Widget* icon, TouchType type) {
            tellUntilNextPress(*icon, type, [=, this](bool on) { showSpellTips(icon, id, on); });
        });
    }
}

void AchievingAndDescUI::setData(const qd::PartnerTemplate& row) {
    std::vector<unsigned> spellIds;
    for (const qd::SpellUnlockQuality& spell : row.partnerSpellList) {
        if (spell.spellType == qd::PARTNER_SPELL_ACTIVE || spell.spellType == qd::PARTNER_SPELL_GROWING) {
            spellIds.push_back(spell.spellTmplId);
        }
    }
    showFighter(row, spellIds);
    if (const auto* spell = qd::getTemplate<qd::SpellTemplate>(row.auraSpellId)) {
        aura->setVisible(true);
        showPicture(auraIcon, spell->icon);
        auraText->setString(spell->description);
        description->setY(descriptionY - roomForAura);
    }
}

void AchievingAndDescUI::setData(const qd::AvatarTemplate& row) {
    std::vector<unsigned> spellIds;
    for (const auto& [id, unlock] : row.spells) spellIds.push_back(id);
    std::ranges::stable_sort(spellIds, {}, [&row](unsigned id) { return row.spells.at(id)._index; });
    showFighter(row, spellIds);
    tap(tryButton, [id = row.tmplId] { raise(ev::TryoutAvatar, int(id)); });
}

void AchievingAndDescUI::setData(const qd::WeaponTemplate& row) {
    const auto first = row.rankInfoMap.find(row.initRank);
    const auto* damageType = qd::getTemplate<qd::DamageTypeTemplate>(row.damageType);
    const bool isRanked = first != row.rankInfoMap.end();
    nameText->setString(isRanked ? first->second.name : row.name);
    weaponPicture->setVisible(isRanked);
    if (isRanked) showPicture(weaponPicture, first->second.inclinedIcon);
    typeText->setString(damageType ? damageType->name : "");
    auto effect = row.effects.begin();
    for (size_t index = 0; index < std::size(effectIcons); ++index) {
        effectIcons[index]->setVisible(effect != row.effects.end());
        effectTexts[index]->setVisible(effect != row.effects.end());
        if (effect == row.effects.end()) continue;
        showPicture(effectIcons[index], effect->second.icon);
        effectTexts[index]->setString((effect++)->second.description);
    }
    tap(tryButton, [id = row.tmplId] { raise(ev::TryoutWeapon, int(id)); });
}

void AchievingAndDescUI::showSpellTips(Node* icon, unsigned spellId, bool on) {
    if (tips) tips->hide();
    tips = on ? TipsUI::create(icon, qd::getTemplate<qd::SpellTemplate>(spellId)) : nullptr;
    if (tips) tips->show();
}
