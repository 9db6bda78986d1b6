#include "Classes/UI/MainScene/Partner/PartnerCardPanel.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/MainScene/Hero/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/terms/prices.h"
#include "guide/GuideEvent.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

void PartnerCardPanel::initFields() {
    background->setSwallowTouches(false);
    background->setTouchListener([this](Widget*, TouchType type) { onTouch(type); });
    atEnter([this] {
        glimmer->stopAllActions();
        glimmer->runAction(repeatForever(sequence(fadeTo(0.6f, 178), fadeTo(0.6f, 255))));
    });
}

void PartnerCardPanel::setData(uint64_t id) {
    const auto member = TeamMember::of(id);
    if (!member) return;
    ownedId = id;
    canSummon = false;
    setName(format(member->avatar ? "avatar%d" : "partner%d", {int(member->tmplId)}));
    showFigure(member->name, member->cardIcon, member->mainAttribute, member->quality, member->star);
    levelText->setString(std::to_string(member->level));
    member->visit([this](auto& fighter) {
        worthText->setString(std::to_string(fighter.getPower() - fighter.getCollectPower()));
        for (Node* part : std::initializer_list<Node*>{collectSign, collectWorthText})
            part->setVisible(fighter.getCollectPower() > 0);  // before the collection opens there is none
        collectWorthText->setString(std::to_string(fighter.getCollectPower()));
        mark->setVisible(fighter.canOperation());
    });
}

void PartnerCardPanel::showStranger(const auto& row, ItemSource::Kind kind, unsigned mainAttribute) {
    ownedId = 0;
    pieces = {uint16_t(qd::callingPrice(row).items[row.starItemId]), row.starItemId, row.tmplId, kind};
    setName(format(kind == ItemSource::avatar ? "newAvatar%d" : "newPartner%d", {int(row.tmplId)}));
    showPieces();
    showFigure(row.name, row.cardIcon, mainAttribute, row.quality, row.star);
}

void PartnerCardPanel::setData(const qd::AvatarTemplate& row) {
    showStranger(row, ItemSource::avatar, row.mainAttribute);
}

void PartnerCardPanel::setData(const qd::PartnerTemplate& row) { showStranger(row, ItemSource::partner, row.mainProp); }

void PartnerCardPanel::showFigure(Str name, Str picture, unsigned mainAttribute, int qualityId, int starCount) {
    const qd::PartnerQualityTemplate& quality = qualityRow(qualityId);
    const bool serves = ownedId != 0;
    showInQuality(nameText, name, quality);
    showInQuality(suffixText, quality.nameSuffix, quality);
    showPicture(background, quality.cardBg);
    showPicture(typeIcon, attributeRow(mainAttribute).icon);
    showPicture(head, picture);
    setGrey(head, !serves);
    for (int index = 0; Node * star : stars) {
        star->setVisible(index++ < starCount);
        setGrey(star, !serves);
    }
    unlockedNode->setVisible(serves);
    lockedNode->setVisible(!serves);
    light->setVisible(serves);
    glimmer->setVisible(canSummon);
    dark->setVisible(!serves && !canSummon);
}

void PartnerCardPanel::showPieces() {
    const int owned = account().getItemStack(pieces.itemId);
    canSummon = owned >= pieces.needed;
    readyBar->setVisible(canSummon);
    mark->setVisible(canSummon);
    lockedBar->setVisible(!canSummon);
    lockedBar->setPercent(percentOf(owned, pieces.needed));
    fragmentText->setString(format("%d/%d", {owned, int(pieces.needed)}));
}

// A card that has moved under the finger was scrolled, not tapped.
void PartnerCardPanel::onTouch(TouchType type) {
    const float x = toWorld({0, 0}).x;
    if (type == TouchType::began) pressX = x;
    if (type == TouchType::ended && x == pressX) act();
}

void PartnerCardPanel::act() {
    if (ownedId) return raise(MsgName::enterAvatarWeaponPage, uint64_t{ownedId});
    if (canSummon) return usePieces(pieces.itemId, pieces.needed);
    raise(ev::ApproachOfAchievingAndDescription, ItemSource{pieces});
}

void PartnerCardPanel::guideCardPanelClick(GuideEvent* lesson) {
    if (ownedId) act();
    lesson->onComplete();
}
