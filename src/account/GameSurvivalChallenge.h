#pragma once

#include "core/GameObject.h"
#include "world/IdContainer.h"

namespace qd {

struct SurvivalChallengeTemplate;

// How the player stands in the matches against others.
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
    int costModel = 1;  // the stake of the next match

 private:
    GameSurvivalChallenge(Id id, const SurvivalChallengeTemplate* tmpl) : GameObject(id), tmpl(tmpl) {}

    const SurvivalChallengeTemplate* tmpl;
};

}  // namespace qd
