// An avatar and a few monsters that stand still, with spells and effects made in the test itself.
#pragma once

#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "made_stage.h"
#include "rules/fighting/combat.h"
#include "world/combat/BattleAttack.h"
#include "world/instance/GameSection.h"
#include "world/partner/GamePartner.h"

namespace qd {

struct Duel : MadeStage {
    static constexpr unsigned made = 900;  // first number of the records made here

    Duel() {
        addMilestone("MoreThanParamMileStoneLogic", {{"param", 5}});
        EXPECT_TRUE(start());
        wait(700);  // the avatar has walked in
        run().setPauseLevel(1);
        hero().setGamePosition({500, 0, 300});
    }
    ~Duel() override {
        headless.finish();
        for (const unsigned id : effects) TemplateManager<EffectTemplate>::getInstance()->removeTemplate(id);
        for (const unsigned id : spells) TemplateManager<SpellTemplate>::getInstance()->removeTemplate(id);
    }

    GameAvatar& hero() { return *headless.avatar(); }

    GameMonster& enemy(float x, float z = 300) {
        MonsterSequence row;
        row.monsterTmplId = row.amount = 1;
        auto* monster = section().spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {x, z}, 0);
        wait(40);
        monster->setGamePosition({x, 0, z});
        if (run().getPauseLevel() > 0) monster->pause();
        return *monster;
    }

    // At the hero's side, with all that its kind can learn.
    Ref<GamePartner> partnerWith(const std::vector<PartnerSpell>& spells = {}) {
        auto kind = std::make_unique<PartnerTemplate>();
        kind->tmplId = made;
        kind->upstarTmplId = 1;
        for (const PartnerSpell& spell : spells) kind->spellUnlocks[spell.tmplId] = {};
        TemplateManager<PartnerTemplate>::getInstance()->removeTemplate(made);
        TemplateManager<PartnerTemplate>::getInstance()->addTemplate(made, std::move(kind));
        auto* world = GameWorld::getInstance();
        const auto partner =
            world->createGamePartner(world->newId(ObjectKind::Partner), made, spells, 0, 1, 0, headless.account());
        world->addGameObject(partner);
        partner->formationRole = PARTNER_BATTLESTATE_ATTACK;
        partner->camp = hero().camp;
        place().enterScene(partner);
        partner->calcEffectAttributes();
        partner->stand();
        return partner;
    }

    // An effect record with that rule; the number is what castable effects are named by.
    unsigned effectWith(const char* logic, EffectTemplate record = {}) {
        record.tmplId = made + unsigned(effects.size());
        record.logicType = logic;
        if (record.duration == 0) record.duration = GameEffect::endless;
        if (record.stack == 0) record.stack = 9;
        TemplateManager<EffectTemplate>::getInstance()->addTemplate(record.tmplId,
                                                                    std::make_unique<EffectTemplate>(record));
        effects.push_back(record.tmplId);
        return record.tmplId;
    }

    // A buff's record has the number of its effect's.
    int buffWith(const char* logic, int duration = 0, const Params& parameters = {}) {
        EffectTemplate effect;
        effect.duration = duration;
        effect.interval = -1;
        const unsigned number = effectWith(logic, effect);
        auto& buff = record<EffectInfoTemplate>(number);
        buff.effectId = int(number);
        buff.paramsObj = parameters;
        return buff.effectId;
    }

    Ref<GameEffect> give(GeneralGameObject& host, const char* logic, const Params& parameters = {},
                         EffectTemplate record = {}, GeneralGameObject* caster = nullptr) {
        const auto effect = newEffect(int(effectWith(logic, record)), caster ? caster : &host);
        if (!effect) return {};
        for (const auto& [name, value] : parameters) effect->setVariable(name, value);
        return apply(effect, host) ? effect : nullptr;
    }

    static std::vector<Ref<GameEffect>> effectsOn(const GeneralGameObject& fighter, int tmplId) {
        return fighter.getGameEffectList([=](GameEffect* effect) { return int(effect->getTmplId()) == tmplId; });
    }

    Ref<GameSpell> learn(GeneralGameObject& owner, const char* logic, const Params& parameters = {},
                         SpellTemplate record = {}) {
        record.tmplId = made + unsigned(spells.size());
        record.logicType = logic;
        if (record.spellEffectRatio == 0) record.spellEffectRatio = 1;
        for (const auto& [name, value] : parameters) record.setVariable(name, value);
        TemplateManager<SpellTemplate>::getInstance()->addTemplate(record.tmplId,
                                                                   std::make_unique<SpellTemplate>(record));
        spells.push_back(record.tmplId);
        auto* world = GameWorld::getInstance();
        const auto spell = world->createGameSpell(world->newId(ObjectKind::Spell), record.tmplId, &owner);
        if (spell) {
            owner.addGameSpell(spell, 1, int(spells.size()));
            world->addGameObject(spell);
        }
        return spell;
    }

    // An ordinary attack whose formula gives just this.
    void hit(GeneralGameObject& from, GeneralGameObject& to, float damage) {
        base::Listeners formula;
        formula.on<BattleAttack>("AttackDamageFixed", [&](BattleAttack* attack) {
            if (attack->getOwner() == &from && attack->getTarget() == &to) attack->setDamage(damage);
        });
        post(new BattleAttack(&from, &to));
    }

 private:
    std::vector<unsigned> effects, spells;
};

}  // namespace qd
