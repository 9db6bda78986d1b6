#pragma once

#include "account/AccountFeature.h"
#include "account/activities/GameActivity.h"

namespace qd {

// The daily activities and the competitions.
class AccountActivities : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);
    void onClean() override;

    GameActivity* getGameActivityByTmplId(uint32_t tmplId) const;  // null until the server has told of it
    GameActivity* createActivity(uint32_t tmplId);                 // the same, or a new one; null for an unknown one
    void countPlay(uint32_t tmplId);                               // a won battle

    void handle_getActZone(MessageActZone&);
    void handle_getActCompetitionInfo(MessageActCompetition&);
    void handle_getActMyInfo(MessageActMyInfo&);
    void handle_getActBoard(MessageActBoard&);
    void handle_actExtraInfo(MessageActExtraInfo&);
    void handle_actScoreRewardInfo(MessageActScoreRewardInfo&);
    void handle_actGetScoreReward(MessageActGetScoreReward&);

 private:
    void noteEnds(const std::vector<ActZone>& zones);

    std::map<uint32_t, Ref<GameActivity>> byTemplate;
};

}  // namespace qd
