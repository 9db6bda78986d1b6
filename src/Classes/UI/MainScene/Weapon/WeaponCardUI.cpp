#include "Classes/UI/MainScene/Weapon/WeaponCardUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/staging.h"

void WeaponCardUI::initFields() {
    setResourcebarShowType(ResourcebarHidden);
    coverWindow(background);
    coverWindow(tapArea);
    weaponHolder->setScale(0.8f);
    tap(tapArea, 1, [this] { goOn(); });
}

void WeaponCardUI::onEnter() {
    KLWidget::onEnter();
    celebrate(title, weaponHolder);
}

void WeaponCardUI::refreshCardInfo(const std::vector<qd::WeaponCardResult>& cards) {
    results = cards;
    index = 0;
    results.empty() ? close() : refreshCardInfo(0.0f);
}

void WeaponCardUI::refreshCardInfo(float) {
    if (index >= results.size()) return;
    const qd::WeaponCardResult& result = results[index];
    const bool inPieces = result.type == qd::WeaponCardResult::PIECES && !result.pieces.empty();
    SpriteFactory::getInstance()->loadTexture(title, inPieces ? ribbonOfTheKnown : "ui/summon/weapon-text.png");
    pieceCount->setVisible(inPieces);
    pieceNote->setVisible(inPieces);
    if (inPieces) pieceCount->setString(format(getUIString("INFO_TIP_WEAPON_PIECES"), {int{result.pieces[0].stack}}));

    weaponHolder->removeAllChildren();
    nameText->setString("");
    showSkeleton(light, feastLight, "stand", 0.5f);
    const auto* weapon = qd::getTemplate<qd::WeaponTemplate>(result.weaponTmplId);
    if (!weapon) return logError("no weapon %d to show on a card", result.weaponTmplId);
    showWeapon(*weapon);
    showEffects(*weapon);
}

void WeaponCardUI::showWeapon(const qd::WeaponTemplate& weapon) {
    SpriteFactory* pictures = SpriteFactory::getInstance();
    if (const auto first = weapon.rankInfoMap.find(weapon.initRank); first != weapon.rankInfoMap.end()) {
        ImageView* picture = pictures->createImageView(first->second.icon);
        weaponHolder->addChild(picture);
        nameText->setString(first->second.name);
    }
    if (const auto* rank = qd::getTemplate<qd::WeaponRankTemplate>(weapon.initRank)) {
        pictures->loadTexture(rankBadge, rank->icon);
    }
    stars->setStar(weapon.weaponStar);
}

void WeaponCardUI::showEffects(const qd::WeaponTemplate& weapon) {
    auto effect = weapon.effects.begin();
    for (size_t i = 0; i < std::size(effects); ++i) {
        effects[i]->setVisible(effect != weapon.effects.end());
        if (effects[i]->isVisible()) SpriteFactory::getInstance()->loadTexture(effectIcons[i], (effect++)->second.icon);
    }
}

void WeaponCardUI::goOn() {
    if (++index < results.size()) {
        runAction(sequence(delay(0.1f), call([this] { refreshCardInfo(0.0f); })));
    } else if (index == results.size()) {
        if (!closeEventName.empty()) Events::get().dispatch(closeEventName);
        close();
    }
}
