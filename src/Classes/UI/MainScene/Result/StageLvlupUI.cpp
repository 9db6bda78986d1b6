#include "Classes/UI/MainScene/Result/StageLvlupUI.h"

#include <cstdio>

#include "Classes/Action/LoadingBarProgressFromTo.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/UI/MainScene/Result/ExpCounter.h"
#include "Classes/UI/MainScene/Result/result_screens.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "world/avatar/GameAvatar.h"

namespace {

constexpr int levelUpSkeleton = 109716;

std::string shortestOf(float value) {
    char text[16];
    std::snprintf(text, sizeof text, "%g", value);
    return text;
}

}  // namespace

void StageLvlupUI::initFields() {
    KLWidget::initFields();
    setResourcebarShowType(ResourcebarBelow);
    coverWindow(background);
    tap(background, 1, [this] { finish(); });
}

void StageLvlupUI::refreashData(const qd::StageEndMsg& record) {
    end = record;
    const qd::GameAvatar* hero = account().getCurrentGameAvatar();
    if (!hero) return;
    SpriteFactory::getInstance()->loadTexture(body, hero->getTemplate()->bodyImage);
    showGrowth(*hero);
    showSkeleton(light, levelUpSkeleton, "light", "lightLoop");
    showSkeleton(title, levelUpSkeleton, "wordStart", "wordLoop");
    fillBar(*hero);
}

void StageLvlupUI::Growth::show(float base, float perLevel, int level) {
    row->setVisible(true);
    before->setString(shortestOf(base + level * perLevel));
    after->setString(shortestOf(base + (level + 1) * perLevel));
}

void StageLvlupUI::showGrowth(const qd::GameAvatar& hero) {
    const auto* base = qd::getTemplate<qd::GrowUpStarTemplate>(hero.getTemplate()->upstarTmplId);
    if (!base || !base->starGrowths.contains(hero.getStar())) {
        return logError("hero %u has no growth for %d stars", hero.getTmplId(), hero.getStar());
    }
    const qd::ProperGrowth& perLevel = base->starGrowths.at(hero.getStar());
    strength.show(base->strength, perLevel.strengthRatio, end.avatarLevel);
    agility.show(base->agility, perLevel.agilityRatio, end.avatarLevel);
    brains.show(base->brains, perLevel.brainsRatio, end.avatarLevel);
    health.show(base->maxHp, perLevel.maxHpRatio, end.avatarLevel);
}

// To its end and on from nothing, in one second at one speed.
void StageLvlupUI::fillBar(const qd::GameAvatar& hero) {
    const auto from = static_cast<int>(percentOf(end.avatarExp, hero.getPreviousUpgradeExp()));
    const auto to = static_cast<int>(percentOf(hero.getExp(), hero.getUpgradeExp()));
    const auto toTheEnd = static_cast<float>(ratio(100 - from, 100 - from + to));
    Node* barLight = addBarLight(bar, "avatar");
    const auto arrive = [this, barLight, level = hero.getLevel()] {
        levelText->setString(format("Lv.%d", {level}));
        barLight->removeFromParent();
    };
    levelText->setString(format("Lv.%d", {hero.getLevel() - 1}));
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
