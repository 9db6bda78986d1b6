// Matches against another player. All but two of these travel on the connection to the survival server, whose frame
// holds the session: their own bodies have only the keys listed here.
#pragma once

#include "proto/message.h"
#include "proto/survival_records.h"

// How one side is doing, and what it casts on the other.
struct SurvavalSynchronousData {
    static constexpr int noSkill = -1;

    double avatarRemaingHp = 0;
    double avatarAllHp = 0;
    double baseRemaingHp = 0;
    double baseAllHp = 0;
    double killedMonsterNum = 0;  // the monsters that are alive
    double skillTplId = 0;
    int64_t matchId = 0;
};

namespace qd {

template <class M, int Op>
struct SurvivalMessage : Message<M, Op, GameWorld> {
    std::string toJsonString() const override {
        Body body;
        static_cast<const M&>(*this).write(body);
        return body.text();
    }
};

struct MessageSurvivalLoginConn : SurvivalMessage<MessageSurvivalLoginConn, 5000> {
    void write(Body& body) const;
};

struct MessageSurvivalCostModel : SurvivalMessage<MessageSurvivalCostModel, 5001> {
    uint32_t avatarTmplId = 0;
    uint32_t partnerOneTmplId = 0;
    uint32_t partnerTwoTmplId = 0;
    int costTplId = 0;
    std::vector<FinanceInfo> financeList;  // balances, after the stake is paid

    void write(Body& body) const;
    void read(In in);
};

// The server has found an opponent.
struct MessageSurvivalStart : SurvivalMessage<MessageSurvivalStart, 5002> {
    int costTplId = 0;
    int port = 0;  // of the server that the match is fought on
    std::string ip;
    int oppLevel = 0;
    std::string oppName;
    uint32_t stageId = 0;
    int64_t matchId = 0;
    uint32_t oppAvatarTmplId = 0;
    uint32_t oppPartnerOneTmplId = 0;
    uint32_t oppPartnerTwoTmplId = 0;

    void read(In in);
};

struct MessageStartSurvivalFight : SurvivalMessage<MessageStartSurvivalFight, 5003> {
    int startCount = 0;  // of the heartbeats
    int interval = 10;   // seconds

    void write(Body& body) const;
    void read(In in);
};

struct MessageSurvivalSynchronous : SurvivalMessage<MessageSurvivalSynchronous, 5004>, SurvavalSynchronousData {
    void write(Body& body) const;
    void read(In in);
};

struct MessageSurvivalEnd : SurvivalMessage<MessageSurvivalEnd, 5005> {
    SurvivalEndData endData;

    void read(In in);
};

struct MessageSurvivalCacelMatch : SurvivalMessage<MessageSurvivalCacelMatch, 5006> {
    int costTplId = 0;
    std::vector<FinanceInfo> financeList;  // balances, with the stake back

    void write(Body& body) const;
    void read(In in);
};

struct MessageSurvivalBeforeRequest : Message<MessageSurvivalBeforeRequest, 5008, GameWorld> {
    SurvivalEndData endData;
    bool hasSurvival = false;       // the reply tells of the player's standing
    bool hasUnseenVictory = false;  // found out by whoever books it

    void read(In in);
};

struct MessageSurvivalSettleMentSee : Message<MessageSurvivalSettleMentSee, 5009, GameWorld> {
    int64_t matchId = 0;

    void write(Body& body) const { body.FIELDS(matchId); }
};

struct MessageSurvivalLoadingInfo : SurvivalMessage<MessageSurvivalLoadingInfo, 5010> {
    int loadingPer = 0;
    int64_t matchId = 0;

    void write(Body& body) const;
    void read(In in);
};

// Both sides have loaded.
struct MessageSurvivalLoadingOver : SurvivalMessage<MessageSurvivalLoadingOver, 5011> {};

struct MessageSurvivalHeartbeat : SurvivalMessage<MessageSurvivalHeartbeat, 5013> {
    int curCount = 0;

    bool needsHandler() const override { return false; }
    void write(Body& body) const { body.FIELDS(curCount); }
};

// The match has come to no end.
struct MessageSurvivalServerEnd : SurvivalMessage<MessageSurvivalServerEnd, 5014> {
    std::string reason;  // a key of the string table

    void read(In in) { reason = in.at("reason").text(); }
};

}  // namespace qd
