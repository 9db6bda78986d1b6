#include "hud/Controls/BattleSkillButtonUI.h"

#include <algorithm>
#include <cmath>

#include "Classes/Object/View/AnimationObject.h"
#include "Classes/Template/GunInstanceConfigTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/KLCreateGLProgram.h"
#include "Classes/Utils/SpriteFactory.h"
#include "engine/widgets/key_mark.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int partnerGlowSkeleton = 109709;
constexpr int avatarGlowSkeleton = 109710;
constexpr int glowTag = 9100;
constexpr float restingScale = 0.75f;
constexpr float readyScale = 0.85f;
constexpr int spentOpacity = 100;
constexpr int ownedByHero = 1;

// A battle icon comes in two pictures, "…0.png" and the darker "…1.png".
std::string darkTwinOf(std::string picture) {
    if (picture.size() >= 5) picture[picture.size() - 5] = '1';
    return picture;
}

}  // namespace

void BattleSkillButtonUI::wire() {
    partnerIndex = getName() == "skill1" ? 0 : getName() == "skill2" ? 1 : -1;
    setContentSize(angerPicture->getContentSize());
    icon->setTouchEnabled(true);  // ready or not: what lies behind it never hears its touches
    isPartnerButton() ? buildAngerBar() : buildCoolDown();
    progress->setScale(restingScale);

    const Size frame = readyFrame->getContentSize();
    glow = make<Node>();
    hud::addLoopingSkeleton(glow, isPartnerButton() ? partnerGlowSkeleton : avatarGlowSkeleton);
    glow->setPosition(frame.width * 0.5f, frame.height * (isPartnerButton() ? 0.55f : 0.5f));
    glow->setVisible(false);
    readyFrame->addChild(glow, -1, glowTag);

    keyLetter->setString(isPartnerButton() ? std::to_string(3 + partnerIndex) : getName() == "skill4" ? "2" : "1");
    KeyMark::put(*icon, {keyLetter->getString().front()});
    hearSpells();
    refreashSkill();
    atEnter([this] { scheduleUpdate(); });
}

void BattleSkillButtonUI::update(float seconds) {
    constexpr float clear = 110;
    constexpr float perSecond = 600;
    constexpr float reach = 60;  // a fighter is wider and taller than the point where it stands
    const Size size = angerPicture->getContentSize();
    const Vec2 corner(size.width / 2, size.height / 2);  // its pictures stand around its 0,0
    const Vec2 from = toWorld(Vec2() - corner) - Vec2(reach, 2 * reach);
    const Vec2 to = toWorld(corner) + Vec2(reach, 0);
    const auto isBeneath = [&](const qd::GeneralGameObject* fighter) {
        const auto* view = fighter && BattleField::running
                               ? BattleField::running->views().getAnimationObjectById(fighter->getId())
                               : nullptr;
        const Vec2 at = view ? view->toWorld({}) : Vec2();
        return view && at.x > from.x && at.x < to.x && at.y > from.y && at.y < to.y;
    };
    const bool hides = isBeneath(hud::avatar()) || isBeneath(hud::activePartner(0)) || isBeneath(hud::activePartner(1));
    const float change = std::clamp((hides ? clear : 255) - getOpacity(), -perSecond * seconds, perSecond * seconds);
    setOpacity(static_cast<uint8_t>(std::lround(getOpacity() + change)));
}

void BattleSkillButtonUI::buildAngerBar() {
    progress = hud::addSweep(this, angerPicture->getSprite(), {-6, -6});
    progress->setKind(ProgressTimer::bar);
    progress->setMidpoint({0.5f, 0});
    progress->setBarRate({0, 1});
    glowLine = SpriteFactory::getInstance()->createSprite("ui/fight/teXiao-faGuangTiao.png");
    addChild(glowLine, 10, 10);
    powerBadge->setVisible(false);
    powerCount->setVisible(false);
    angerPicture->setLocalZOrder(-20);
    cover->setLocalZOrder(-21);
    icon->setLocalZOrder(-22);
    setLightLinePercentage(0);
    setIconOpacity(spentOpacity);
}

void BattleSkillButtonUI::buildCoolDown() {
    progress = hud::addSweep(this, sweepPicture, {-8, -8}, -1);
    icon->setLocalZOrder(-2);
    angerPicture->setLocalZOrder(-22);
    angerPicture->setVisible(false);
    setIconOpacity(255);
}

void BattleSkillButtonUI::hearSpells() {
    on(ev::setPartnerSkillAnger, [this](SkillAngerMsg& news) {
        if (isPartnerButton() && news.index == partnerIndex + 1) setPartnerSkillAnger(news.anger);
    });
    on(qd::ev::InstanceFinished, [this] {
        isFightOver = true;
        setCanCast(false);
    });
    on(ev::CanCastAntherSpell, [this](qd::GameSpell* ended) {
        if (showsHeroSpell() && spell != ended) setCanCast(spell->getPowerCount() > 0);
    });
    on(ev::GunCanCastSpell, [this](bool& can) {
        if (!isPartnerButton()) setCanCast(can);
    });
    on(qd::ev::GameSpellPause, [this](qd::GameSpell& paused) {
        if (showsHeroSpell() && spell == &paused) progress->pause();
    });
    on(qd::ev::GameSpellResume, [this](qd::GameSpell& resumed) {
        if (showsHeroSpell() && spell == &resumed) progress->resume();
    });
    on(qd::ev::SpellRepowerStart, [this](qd::GameSpell& used) {
        if (spell == &used || hasGunSpell()) funRepowerStart();
    });
    on(qd::ev::SpellRepowerEnd, [this](qd::GameSpell& back) {
        if (spell != &back) return;
        updatePowerNum(true);
        setIconOpacity(255);
    });
}

void BattleSkillButtonUI::onClick() {
    BattleField* field = BattleField::running;
    if (!field || !isEnabled()) return;
    if (isPartnerButton()) {
        if (field->hands().onPartenerSkill(partnerIndex)) showSpent();
    } else if (hasGunSpell()) {
        raise(ev::onDeliverGunInstacneSpellEvent, int{gunSpellIndex});
        funRepowerStart();
    } else {
        hud::inTurn(this, [this] {
            if (!BattleField::running || !hud::avatar()) return;
            hud::avatar()->setCurGameSpell(spell);
            BattleField::running->hands().onAvatarSkill(spell);
        });
    }
}

// --- What it stands for ---

void BattleSkillButtonUI::setSpell(qd::GameSpell* shown, bool promised) {
    spell = shown;
    isPromised = promised;
    refreashSkill();
}

void BattleSkillButtonUI::setCurGunInstanceSpellIndex(int index) {
    gunSpellIndex = index;
    setSpell(nullptr);
}

const qd::GunInstanceSpellObj* BattleSkillButtonUI::gunSpell() const {
    const qd::GameInstance* instance = hud::instance();
    if (!instance || !instance->gunConfig) return nullptr;
    const auto& spells = instance->gunConfig->GunInstanceSpellObjs;
    return gunSpellIndex >= 0 && gunSpellIndex < std::ssize(spells) ? &spells[gunSpellIndex] : nullptr;
}

bool BattleSkillButtonUI::showsHeroSpell() const { return spell && spell->getTemplate()->ownerType == ownedByHero; }

void BattleSkillButtonUI::refreashSkill() {
    if (!progress) return;  // wiring ends here again
    isPartnerButton() ? refreshPartnerSkill() : refreshAvatarSkill();
    angerPicture->setVisible(false);
    sweepPicture->setVisible(false);
}

void BattleSkillButtonUI::refreshPartnerSkill() {
    const qd::GamePartner* partner = hud::activePartner(partnerIndex);
    setVisible(partner && partner->activeSpell);
    if (!isVisible()) return setCanCast(false);
    setHeld(partner->isBeExternalControl() || partner->getPartnerState() == qd::PARTNERSTATE_DEATH);
    setPartnerSkillAnger(
        int(percentOf(partner->skillAnger, qd::ServerConfigTemplate::getInstance()->partnerSkillAnger)));
    showIcon(partner->activeSpell->getTemplate()->battleIcon);
    SpriteFactory::getInstance()->loadTexture(owner, partner->getTemplate()->switchPartnerIcon);
}

void BattleSkillButtonUI::refreshAvatarSkill() {
    const qd::GunInstanceSpellObj* special = gunSpell();
    const bool isFilled = spell || special;
    setVisible(isFilled || isPromised);
    lock->setVisible(!isFilled);
    icon->setVisible(isFilled);
    if (isFilled) {
        showIcon(spell ? spell->getTemplate()->battleIcon : special->icon);
        if (!progress->hasActions()) progress->setPercentage(100);
    }
    updatePowerNum(special != nullptr);
}

void BattleSkillButtonUI::showIcon(Str picture) {
    SpriteFactory* pictures = SpriteFactory::getInstance();
    pictures->addSpriteFrames(picture);  // at once: the battle's first frame shows it
    pictures->addSpriteFrames(darkTwinOf(picture));
    isPartnerButton() ? pictures->loadTexture(angerPicture, picture) : pictures->setTexture(sweepPicture, picture);
    pictures->loadTexture(icon, darkTwinOf(picture));
}

// --- Ready or not ---

void BattleSkillButtonUI::setHeld(bool held) {
    isHeld = held;
    setGrey(this, held);
    if (held) setCanCast(false);
}

void BattleSkillButtonUI::setCanCast(bool can) {
    if (!progress) return;
    can = can && !isFightOver && !isHeld;
    icon->setScale(can ? readyScale : restingScale);
    progress->setScale(can && !isPartnerButton() ? readyScale : restingScale);
    cover->setVisible(!can);

    if (hasGunSpell()) {
        can ? progress->resume() : progress->pause();  // an overheated gun gains nothing
        can = can && progress->getPercentage() >= 99;
    } else if (can) {
        progress->stopAllActions();
        progress->setPercentage(100);
        setIconOpacity(255);
    }
    icon->setClickListener(can ? Widget::ClickHandler([this](Widget*) { onClick(); }) : nullptr);
    readyFrame->setVisible(can);
    glow->setVisible(can);
}

void BattleSkillButtonUI::updatePowerNum(bool available) {
    const int charges = spell ? spell->getPowerCount() : 0;
    setCanCast(spell ? charges > 0 : hasGunSpell() && available);
    const bool counted = charges > 0 && spell->getRepowerCountMax() > 1;
    powerBadge->setVisible(counted);
    powerCount->setVisible(counted);
    powerCount->setString(std::to_string(charges));
}

void BattleSkillButtonUI::funRepowerStart() {
    updatePowerNum(false);
    progress->stopAllActions();
    progress->setPercentage(0);
    showSpent();
    raise(ev::gunKillCanNoUseEvent, int{gunSpellIndex});

    const float ms = spell ? spell->getCoolDownTime() : gunSpell() ? gunSpell()->rePowerTime : 0;
    if (hasGunSpell()) progress->resume();
    progress->runAction(sequence(progressFromTo(ms / 1000 + Director::get().getFrameTime(), 0, 100), call([this] {
                                     if (!hasGunSpell()) return;
                                     setCanCast(true);
                                     setIconOpacity(255);
                                     raise(ev::gunKillCanUseEvent, int{gunSpellIndex});
                                 })));
}

void BattleSkillButtonUI::setPartnerSkillAnger(int anger) {
    const bool full = anger >= 100;
    setCanCast(full);
    progress->setPercentage(anger);
    setLightLinePercentage(anger);
    if (!full) setIconOpacity(spentOpacity);
}

void BattleSkillButtonUI::showSpent() {
    glow->setVisible(false);
    setIconOpacity(spentOpacity);
}

void BattleSkillButtonUI::setIconOpacity(int opacity) {
    const int filled = opacity == 255 ? 255 : opacity + (isPartnerButton() ? 25 : 92);
    icon->setOpacity(opacity);
    progress->setOpacity(filled);
    if (!isPartnerButton()) cover->setOpacity(filled);
}

// The line is longest where the round picture is widest.
void BattleSkillButtonUI::setLightLinePercentage(float percent) {
    const float height = angerPicture->getContentSize().height * progress->getScale();
    glowLine->setPosition(progress->getPosition() + Vec2{0, height * (percent * 0.01f - 0.5f)});
    glowLine->setScale((50 - std::abs(percent - 4 - 50)) * 0.01f * 1.1f);
    glowLine->setVisible(percent >= 5 && percent <= 95);
}
