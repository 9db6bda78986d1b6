#include "hud/Survival/SurvivalSkillButtonUI.h"

#include "Classes/Utils/SpriteFactory.h"
#include "engine/widgets/key_mark.h"

namespace {

constexpr int skillGlowSkeleton = 109710;
constexpr int skillGlowTag = 9100;
constexpr float waitingScale = 0.75f;
constexpr float castableScale = 0.85f;
constexpr int recharging = 100;  // opacity

}  // namespace

void SurvivalSkillButtonUI::wire() {
    setContentSize(icon->getContentSize());
    icon->setClickListener([this](Widget*) {
        raise(ev::onDeliverSurvivalSpellEvent, int{skillId});
        funRepowerStart();
    });
    progress = hud::addSweep(this, sweepPicture, {-8, -8}, -1);
    progress->setScale(waitingScale);
    icon->setLocalZOrder(-2);
    restingFrame->setLocalZOrder(-22);
    restingFrame->setVisible(false);
    sweepPicture->setVisible(false);

    const Size frame = readyFrame->getContentSize();
    glow = make<Node>();
    hud::addLoopingSkeleton(glow, skillGlowSkeleton);
    glow->setPosition(frame.width / 2, frame.height / 2);
    glow->setVisible(false);
    readyFrame->addChild(glow, -1, skillGlowTag);
    setIconOpacity(255);

    on(ev::SurvivalCanCastSpell, [this](SurvivalCast& cast) {
        if (cast.skillId == skillId && isRepowered) setCanCast(cast.isPossible);
    });
}

// A skill's icon comes in two pictures; the darker one has a 1 at the end of its name.
void SurvivalSkillButtonUI::setData(Str picture, int rePowerTime, int skillTmplId) {
    initFields();
    skillId = skillTmplId;
    keyLetter->setString(getName() == "SkillBtn1" ? "6" : "7");
    KeyMark::put(*icon, {keyLetter->getString().front()});
    repowerMs = rePowerTime;
    std::string dark = picture;
    if (dark.size() > 4) dark.insert(dark.size() - 4, "1");
    SpriteFactory* pictures = SpriteFactory::getInstance();
    pictures->addSpriteFrames(picture);
    pictures->addSpriteFrames(dark);
    pictures->setTexture(sweepPicture, picture);
    pictures->loadTexture(icon, dark);
    isRepowered = true;
    setCanCast(false);
}

void SurvivalSkillButtonUI::setCanCast(bool can) {
    icon->setTouchEnabled(can);
    icon->setScale(can ? castableScale : waitingScale);
    progress->setScale(can ? castableScale : waitingScale);
    if (can) progress->setPercentage(100);
    restingFrame->setVisible(!can);
    restingFrame->setScale(can ? 1.1333f : 1);
    cover->setVisible(!can);
    readyFrame->setVisible(can);
    glow->setVisible(can);
}

void SurvivalSkillButtonUI::funRepowerStart() {
    setIconOpacity(recharging);
    setCanCast(false);
    isRepowered = false;
    progress->stopAllActions();
    progress->setPercentage(0);
    const auto seconds = float(int(repowerMs / 1000 + Director::get().getFrameTime()));
    progress->runAction(sequence(progressFromTo(seconds, 0, 100), call([this] {
                                     isRepowered = true;
                                     setIconOpacity(255);
                                     raise(ev::survivalSkillRepowerOverEvent, int{skillId});
                                 })));
}

void SurvivalSkillButtonUI::setIconOpacity(int opacity) {
    icon->setOpacity(opacity);
    progress->setOpacity(opacity == 255 ? 255 : opacity + 25);
}
