#include "hud/Gun/ScoreCounterUI.h"

#include "Classes/Utils/SpriteFactory.h"

void ScoreCounterUI::wire() {
    constexpr const char* words[] = {"ui/fight/Combo_huang.png", "ui/fight/Combo_cheng.png", "ui/fight/Combo_hong.png"};
    score = hud::digitsInPlaceOf(scorePlace, digits::survival, -6);
    score->setString("0");
    wordPlace->setVisible(false);
    for (int i = 0; i < 3; ++i) {
        tiers[i] = {hud::digitsInPlaceOf(killsPlace, digits::fightCombo[i], -4),
                    SpriteFactory::getInstance()->createImageView(words[i])};
        tiers[i].word->setPosition(wordPlace->getPosition());
        addChild(tiers[i].word);
    }
    setKillNum(0, 0);
    on(ev::GunStageSetScoreEvent, [this](int& points) { score->setString(std::to_string(points)); });
    on(ev::GunStageSetExternScoreUIEvent, [this](int& bonus) { floatBonus(bonus); });
    on(ev::GunStageSetSkillNumEvent, [this](GunStreak& streak) { setKillNum(streak.kills, streak.tier); });
}

void ScoreCounterUI::setKillNum(int kills, int tier) {
    streakFrame->setVisible(kills >= 1);
    for (int i = 0; i < 3; ++i) {
        const bool shown = kills >= 1 && i == tier;
        tiers[i].kills->setVisible(shown);
        tiers[i].word->setVisible(shown);
        if (shown) tiers[i].kills->setString(std::to_string(kills));
    }
}

void ScoreCounterUI::floatBonus(int bonus) {
    Text* text = Text::create("+" + std::to_string(bonus), "fonts/bold.ttf", 20);
    text->setPosition(score->getPosition());
    addChild(text);
    text->runAction(sequence(together(moveBy(0.5f, {0, 100}), fadeOut(0.5f)), removeSelf()));
}
