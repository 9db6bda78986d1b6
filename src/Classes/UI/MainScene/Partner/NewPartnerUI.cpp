#include "Classes/UI/MainScene/Partner/NewPartnerUI.h"

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/staging.h"
#include "core/GameObjectManager.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int refilledLight = 109714;

}  // namespace

void NewPartnerUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    tipsFormat = tipsText->getString();
    coverWindow(background);
    tap(background, 1, [this] { finish(); });
}

void NewPartnerUI::onEnter() {
    KLWidget::onEnter();
    showSkeleton(light, feastLight, "stand", 0.5f);
    celebrate(title, spineHolder);
}

void NewPartnerUI::setData(uint64_t objectId, int fragments) {
    setData(qd::findObject<qd::GameAvatar>(objectId).get(), fragments);
    setData(qd::findObject<qd::GamePartner>(objectId).get(), fragments);
    showSkeleton(light, refilledLight, "stand");
}

void NewPartnerUI::setData(const qd::GamePartner* partner, int fragments) {
    if (!partner) return;
    const qd::PartnerTemplate& record = *partner->getTemplate();
    showQuality(partner->getQuality(), false);
    if (Node* figure = showSkeleton(spineHolder, record.animationResourceId, "stand", 0.5f)) {
        figure->setName("spine_partner");
    }
    nameText->setString(record.name);
    setFragementTips(fragments);
}

void NewPartnerUI::setData(const qd::GameAvatar* avatar, int fragments) {
    if (!avatar) return;
    const qd::AvatarTemplate& record = *avatar->getTemplate();
    showQuality(avatar->getQuality(), true);
    if (Node* figure = showSkeleton(spineHolder, record.defaultResourceId, "idle", record.scaleEquip)) {
        figure->setName("spine_avatar");
    }
    nameText->setString(record.name);
    setFragementTips(fragments);
}

void NewPartnerUI::showQuality(int quality, bool isAvatar) {
    const auto* looks = qd::getTemplate<qd::PartnerQualityTemplate>(quality);
    if (!looks) return logError("no quality %d for somebody new", quality);
    background->setPicture(looks->beckonBg);
    SpriteFactory::getInstance()->loadTexture(title, isAvatar ? looks->avatarBeckonText : looks->beckonText);
    SpriteFactory::getInstance()->loadTexture(namePlate, looks->beckonTitle);
}

void NewPartnerUI::setFragementTips(int fragments) {
    if (fragments != 0) SpriteFactory::getInstance()->loadTexture(title, ribbonOfTheKnown);
    tipsText->setVisible(fragments != 0);
    tipsText->setString(format(tipsFormat, {fragments}));
}

void NewPartnerUI::finish() {
    background->setTouchEnabled(false);
    if (!closeEvent.empty()) Events::get().dispatch(closeEvent);
    close();
}
