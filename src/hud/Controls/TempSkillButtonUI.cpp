#include "hud/Controls/TempSkillButtonUI.h"

#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/SpriteFactory.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"

void TempSkillButtonUI::wire() {
    for (Text* text : std::initializer_list<Text*>{name, coolTime}) {
        text->setOutline({136, 89, 224}, 3);
        text->setGlow({114, 59, 189});
    }
    coolTime->setVisible(false);
    highlight->setVisible(false);
    sweepPicture->setVisible(false);
    sweep = hud::addSweep(this, sweepPicture->getSprite(), {0, 0});
    sweep->setReversed(true);

    icon->setTouchListener([this](Widget*, TouchType type) {
        if (type == TouchType::moved) return;
        highlight->setVisible(type == TouchType::began);
        if (type != TouchType::ended || !isEnabled()) return;
        hud::inTurn(this, [] {
            if (BattleField::running) BattleField::running->hands().onAvatarTemporarySkill();
        });
    });
    on(qd::ev::addTemporarySpell, [this](qd::GameSpell& spell) { showSpell(spell); });
    on(qd::ev::removeTemporarySpell, [this] {
        setVisible(false);
        icon->setTouchEnabled(false);
    });
    on(ev::onStartAvatarTemporarySkillCD, [this](int& ms) { coolDown(ms); });
}

void TempSkillButtonUI::showSpell(const qd::GameSpell& spell) {
    SpriteFactory::getInstance()->loadTexture(icon, spell.getTemplate()->icon);
    name->setString(spell.getTemplate()->name);
    icon->setTouchEnabled(true);
    highlight->setVisible(false);
    setVisible(true);
}

void TempSkillButtonUI::coolDown(int ms) {
    icon->setTouchEnabled(false);
    sweep->setPercentage(100);
    sweep->runAction(sequence(progressFromTo(ms / 1000, 100, 0), call([this] { icon->setTouchEnabled(true); })));
}
