// A monster that fights in phases. Each phase runs through a table of spells in turn, with a
// normal spell between them, and ends when the hp fall below its share.
#pragma once

#include <algorithm>
#include <deque>

#include "world/monster/GameMonster.h"

namespace qd {

struct MonsterPhaseTemplate;

class GameBoss : public GameMonster {
 public:
    static Ref<GameMonster> create(GameScene* scene, Id id, const MonsterRequest& request);
    ~GameBoss() override;

    void init() override;
    void onLoaded() override;
    void initPhase();
    void buildSpellSequence();
    void clearSpellSequence() { spellSequence.clear(); }
    void onSwitchSpell();  // the next spell of the table takes its turn
    void onSwitchPhase();
    const MonsterPhaseTemplate* getCurrentPhase() const;
    void setPhaseIndex(int index) { phaseIndex = std::max(0, index); }

    bool checkSpellsCD() override;
    void refreshCastRange() override;
    int handle_SwitchSpell(GameMessage* message) override;
    void cancelSwitchSpellMessage() override;
    void delaySwitchSpellMessage(int64_t delayMs) override;
    void cancelRefreshSpellMessage();

 protected:
    using GameMonster::GameMonster;
    void onEnter_MONSTERSTATE_ATTACK() override;
    void onEnter_MONSTERSTATE_SWITCHPHASE() override;
    void onExit_MONSTERSTATE_SWITCHPHASE() override;

 private:
    struct Entry {
        Weak<GameSpell> spell;
        float duration = 0;  // ms; negative: until it was cast `count` times
        bool canSkip = false;
        bool fired = false;
        int used = 0;
        int count = 0;
    };
    GameSpell* chooseSpell(GeneralGameObject* target) const;
    void afterCast(GameSpell* spell, unsigned coolDown, GeneralGameObject* target);
    void delaySwitchSpell(int64_t delayMs);
    void on_MonsterHpChanged();

    int phaseIndex = 0;
    Weak<GameSpell> normalSpell;
    uint64_t switchSpellMessageId = 0;
    uint64_t refreshSpellMessageId = 0;
    std::deque<Entry> spellSequence;
    Entry currentEntry;
};

}  // namespace qd
