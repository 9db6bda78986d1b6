#include "Classes/UI/MainScene/Result/StageLvlupUI.h"

#include <algorithm>
#include <cmath>

#include "Classes/Action/LoadingBarProgressFromTo.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/MainScene/Result/ExpCounter.h"
#include "Classes/UI/MainScene/Result/result_screens.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "world/avatar/GameAvatar.h"

namespace {

constexpr int levelUpSkeleton = 109716;

}  // namespace

void StageLvlupUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    coverWindow(background);
    tap(background, 1, [this] { finish(); });
}

void StageLvlupUI::refreashData(const qd::StageEndMsg& record) {
    end = record;
    qd::GameAvatar* hero = account().getCurrentGameAvatar();
    if (!hero) return;
    SpriteFactory::getInstance()->loadTexture(body, hero->getTemplate()->bodyImage);
    showGrowth(*hero);
    showSkeleton(light, levelUpSkeleton, "light", "lightLoop");
    showSkeleton(title, levelUpSkeleton, "wordStart", "wordLoop");
    fillBar(*hero);
}

void StageLvlupUI::Growth::show(float now, float gain) {
    row->setVisible(true);
    before->setString(std::to_string(std::lround(now - gain)));
    after->setString(std::to_string(std::lround(now)));
}

// As her own page has them: the fight is over, and the chips with it.
void StageLvlupUI::showGrowth(qd::GameAvatar& hero) {
    hero.clearChipEffect();
    const auto member = TeamMember::of(hero.getId());
    const int levels = std::max(1, hero.getLevel() - int(end.avatarLevel));
    const qd::ProperGrowth level = member->growthAt(hero.getStar());
    strength.show(hero.getNumber("str"), level.strengthRatio * levels);
    agility.show(hero.getNumber("agi"), level.agilityRatio * levels);
    brains.show(hero.getNumber("inte"), level.brainsRatio * levels);
    health.show(hero.getMaxHp(), hero.getMaxHp() - member->healthAt(hero.getStar(), hero.getLevel() - levels));
}

// To its end and on from nothing, in one second at one speed.
void StageLvlupUI::fillBar(const qd::GameAvatar& hero) {
    const auto from = static_cast<int>(percentOf(end.avatarExp, hero.getPreviousUpgradeExp()));
    const auto to = static_cast<int>(percentOf(hero.getExp(), hero.getUpgradeExp()));
    const auto toTheEnd = static_cast<float>(ratio(100 - from, 100 - from + to));
    Node* barLight = addBarLight(bar, "avatar");
    const auto arrive = [this, barLight, level = hero.getLevel()] {
        levelText->setString(writtenLevel(level));
        barLight->removeFromParent();
    };
    levelText->setString(writtenLevel(hero.getLevel() - 1));
    bar->setPercent(from);
    bar->runAction(sequence(Action(LoadingBarProgressFromTo::create(toTheEnd, from, 100, barEdge)),
                            Action(LoadingBarProgressFromTo::create(1 - toTheEnd, 0, to, barEdge)), call(arrive)));
}

// The hero's bar has counted here, and doesn't again.
void StageLvlupUI::finish() {
    background->setTouchEnabled(false);
    if (const qd::GameAvatar* hero = account().getCurrentGameAvatar()) {
        end.avatarLevel = hero->getLevel();
        end.avatarExp = hero->getExp();
    }
    showWin(*getParent(), end);
    close();
}
