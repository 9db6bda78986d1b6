#include "account/GameSurvivalChallenge.h"

#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "core/Platform.h"

namespace qd {

Ref<GameSurvivalChallenge> GameSurvivalChallenge::create(Id id, uint32_t tmplId) {
    const auto* tmpl = qd::getTemplate<SurvivalChallengeTemplate>(tmplId);
    if (!tmpl) return nullptr;
    auto challenge = Ref<GameSurvivalChallenge>::adopt(new GameSurvivalChallenge(id, tmpl));
    challenge->setEventContainer(Platform::getInstance()->createEventContainer());
    return challenge;
}

GameSurvivalChallenge* GameSurvivalChallengeContainer::getGameSurvivalChallengeByTmplId(uint32_t tmplId) const {
    GameSurvivalChallenge* newest = nullptr;
    all.forEach([&](GameSurvivalChallenge* challenge) {
        if (challenge->getTemplate()->tmplId == int(tmplId)) newest = challenge;
    });
    return newest;
}

}  // namespace qd
