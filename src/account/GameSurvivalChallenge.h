#pragma once

#include "core/GameObject.h"
#include "proto/survival_records.h"
#include "world/IdContainer.h"

namespace qd {

struct SurvivalChallengeTemplate;

// How the player stands in the matches against others, and the match that is on.
class GameSurvivalChallenge : public GameObject {
 public:
    static Ref<GameSurvivalChallenge> create(Id id, uint32_t tmplId);  // null without the record

    const SurvivalChallengeTemplate* getTemplate() const { return tmpl; }
    const char* getObjectTypeString() const override { return "GameSurvivalChallenge"; }

    int grade = 0;
    int star = 0;
    int winStreak = 0;
    int season = -1;
    int dailyScore = 0;

    int costModel = 1;  // the stake, from 1
    uint32_t avatarTmplId = 0;
    uint32_t partnerTmplIds[2] = {};  // 0: none
    int64_t matchId = 0;
    int opponentLevel = -1;

    // An end that came while the battle was still loading.
    SurvivalEndData endData;
    bool isEndPending = false;

 private:
    GameSurvivalChallenge(Id id, const SurvivalChallengeTemplate* tmpl) : GameObject(id), tmpl(tmpl) {}

    const SurvivalChallengeTemplate* tmpl;
};

class GameSurvivalChallengeContainer {
    IdContainer<GameSurvivalChallenge> all;

 public:
    bool addGameSurvivalChallenge(GameSurvivalChallenge* challenge) { return all.add(challenge); }
    GameSurvivalChallenge* getGameSurvivalChallengeByTmplId(uint32_t tmplId) const;  // the newest of that record
    void clearGameSurvivalChallengeContainer() { all.clear(); }

    // --- Kept for other callers ---
    GameSurvivalChallenge* getGameSurvivalChallenge(Id id) const { return all.get(id); }
    void forEachGameSurvivalChallenge(auto each) const { all.forEach(each); }
};

}  // namespace qd
