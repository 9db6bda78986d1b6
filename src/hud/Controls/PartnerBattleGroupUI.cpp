#include "hud/Controls/PartnerBattleGroupUI.h"

#include "Classes/Action/TextChangeAction.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Utils/SpriteFactory.h"
#include "engine/widgets/key_mark.h"
#include "world/events.h"
#include "world/partner/GamePartner.h"

void PartnerBattleGroupUI::wire() {
    group = getName() == "partner1" ? 0 : 1;
    callHint = getParent()->getChildByName(group == 0 ? "relieve1" : "relieve2");
    clickNode->setClickListener([](Widget*) { raise(ev::SwitchPartnerGroup); });
    coolDown->setVisible(false);
    secondsLeft = hud::addDigits(coolDownPlace, digits::partnerCdChars, {1, 0.5f});
    for (Slot& slot : slots) {
        slot.homeX = slot.head->getX();
        slot.death->setVisible(false);
        slot.lives = hud::addDigits(this, digits::partnerCountChars, {1, 0.5f});
        slot.lives->setVisible(false);
    }
    hearPartners();
}

void PartnerBattleGroupUI::hearPartners() {
    on(qd::ev::PartnerHpChanged, [this](qd::HpChanged& change) {
        const Slot* slot = slotOf(change.gId);
        if (!slot) return;
        slot->showHp(*partnerIn(slot - slots));
        slot->showLives(*partnerIn(slot - slots));
    });
    on(qd::ev::PartnerStateSubvert, [this](qd::GamePartner& partner) {
        if (const Slot* slot = slotOf(partner.getId())) slot->showRecovery(partner);
    });
    on(qd::ev::PartnerDeath, [this](qd::GamePartner& partner) {
        const Slot* slot = slotOf(partner.getId());
        if (!slot) return;
        slot->lives->setVisible(false);
        slot->death->setVisible(partner.reviveLimit != 0);
    });
    on(qd::ev::PartnerShowReviveCount, [this](qd::GamePartner& partner) {
        if (const Slot* slot = slotOf(partner.getId())) slot->showLives(partner);
    });
}

const PartnerBattleGroupUI::Slot* PartnerBattleGroupUI::slotOf(qd::Id id) const {
    for (const int n : {0, 1}) {
        if (partnerIn(n) && partnerIn(n)->getId() == id) return &slots[n];
    }
    return nullptr;
}

void PartnerBattleGroupUI::refreashData() {
    for (const int n : {0, 1}) {
        slots[n].show(partnerIn(n));
        slots[n].centre(!partnerIn(1 - n));
    }
    setVisible(partnerIn(0) || partnerIn(1));
    const bool isOnlyCrew = !hud::partnerAt(2 * (1 - group)) && !hud::partnerAt(2 * (1 - group) + 1);
    letterA->setVisible(group == 0 && !isOnlyCrew);
    letterB->setVisible(group == 1 && !isOnlyCrew);
    letterPlate->setVisible(!isOnlyCrew);
    isVisible() && !coolDown->isVisible() ? setCanTouch() : setCantTouch();
}

void PartnerBattleGroupUI::setTouchable(bool on) {
    const bool waits = on && hud::partnerGroup() != group;
    clickNode->setTouchEnabled(waits);
    callHint->setVisible(waits && isVisible());
    KeyMark::put(*clickNode, waits ? std::vector<int>{'R'} : std::vector<int>());
}

void PartnerBattleGroupUI::switchAnotherGroup() {
    const int seconds = qd::ServerConfigTemplate::getInstance()->PartnerCutGroupTime;
    setCantTouch();
    coolDown->setVisible(true);
    secondsLeft->setString(std::to_string(seconds));
    secondsLeft->stopAllActions();
    secondsLeft->runAction(sequence(TextChangeAction::create(seconds, seconds, 0), call([this] {
                                        raise(ev::PartnerGroupCoolDownEnd, *this);
                                        coolDown->setVisible(false);
                                    })));
}

// --- One partner ---

PartnerBattleGroupUI::Slot::Slot(KLWidget* panel, const std::string& number)
    : frame(panel, "iconBg" + number),
      head(panel, "imgPartner" + number),
      death(panel, "imgDeath" + number),
      track(panel, "hpBg" + number),
      flag(track, "hpFlag" + number),
      bar(panel, "hp" + number) {}

void PartnerBattleGroupUI::Slot::show(const qd::GamePartner* partner) const {
    for (Node* part : std::initializer_list<Node*>{head, frame, track, bar}) part->setVisible(partner);
    if (!partner) return;
    const std::string& picture = partner->getTemplate()->switchPartnerIcon;
    SpriteFactory::getInstance()->addSpriteFrames(picture);  // at once: the battle's first frame shows it
    SpriteFactory::getInstance()->loadTexture(head, picture);
    showHp(*partner);
}

void PartnerBattleGroupUI::Slot::centre(bool alone) const {
    const float x = alone ? 0 : homeX;
    for (Node* part : std::initializer_list<Node*>{head, frame, track, bar, death}) part->setX(x);
    lives->setPosition(x + 25, -8);
}

void PartnerBattleGroupUI::Slot::showHp(const qd::GamePartner& partner) const {
    const float share = ratio(partner.getHp(), partner.getMaxHp());
    bar->setPercent(share * 100);
    flag->setX(share * bar->getContentSize().width);
    flag->setVisible(share > 0.0001f && share < 0.9999f);
}

void PartnerBattleGroupUI::Slot::showLives(const qd::GamePartner& partner) const {
    lives->setVisible(partner.reviveLimit != 0);
    lives->setString("x" + std::to_string(std::max(0, partner.reviveLimit - partner.subvertCount)));
    death->setVisible(false);
}

// The head comes back like a clock while its owner lies on the ground.
void PartnerBattleGroupUI::Slot::showRecovery(const qd::GamePartner& partner) const {
    Sprite* picture = SpriteFactory::getInstance()->createSprite(partner.getTemplate()->switchPartnerIcon);
    picture->setContentSize(head->getContentSize());
    ProgressTimer* sweep = hud::addSweep(head->getParent(), picture, head->getPosition());
    head->setVisible(false);
    sweep->runAction(sequence(progressFromTo(partner.getSubvertTime(), 0, 100),
                              call([this] { head->setVisible(true); }), removeSelf()));
}
