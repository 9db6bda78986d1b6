/*
 * Writes and reads the bodies of the messages for matches between two players, from login and
 * stake through loading and fighting to the result. The replies that carry balances all go through
 * readFinanceData, which gives each value its currency by its position. Parts that a reply may
 * lack, such as the opponent or the player's standing, are tested first, and their fields keep
 * their defaults when they are absent.
 */
#include "proto/survival_messages.h"

#include "Classes/Template/AccountTemplate.h"
#include "account/names.h"
#include "core/GameObject.h"
#include "world/GameWorld.h"

namespace qd {

namespace {

// Balances come without names, in this order.
std::vector<FinanceInfo> readFinanceData(In in) {
    constexpr const char* order[] = {FinanceName::gold, FinanceName::superMoney, FinanceName::survivalScore};
    std::vector<FinanceInfo> finances;
    size_t place = 0;
    for (const In value : in.items("financeData")) {
        // Values beyond the known currencies are ignored; without this stop the index would run
        // past the array.
        if (place == std::size(order)) break;
        // The place moves on before the value is tested, so an unusable value loses only its own
        // entry. With null, 5 and 8 the result is superMoney 5 and survivalScore 8, and gold is
        // left out.
        const unsigned type = getMoneyTmplIdByTypeName(order[place++]);
        if (value.isWhole()) finances.push_back({type, value.num<int64_t>()});
    }
    return finances;
}

}  // namespace

void MessageSurvivalLoginConn::write(Body& body) const {
    body.FIELDS(passportId);
    body.put("httpSid", sid);
}

void MessageSurvivalCostModel::write(Body& body) const {
    body.FIELDS(costTplId, passportId, avatarTmplId, partnerOneTmplId, partnerTwoTmplId);
}

void MessageSurvivalCostModel::read(In in) {
    in.REQUIRED(costTplId);
    financeList = readFinanceData(in);
}

void MessageSurvivalStart::read(In in) {
    in.REQUIRED(costTplId, port);
    ip = in.at("ip").text();
    in.REQUIRED(stageId, matchId);
    const In opponent = in.at("oppInfo");
    // The server address, stage and match are already read by now. Without an opponent object the
    // opp fields stay at 0 and empty.
    if (!opponent.isObject()) return;
    opponent.required("level", oppLevel);
    oppName = opponent.at("name").text();
    opponent.required("avatarTmplId", oppAvatarTmplId);
    opponent.required("partnerOneTmplId", oppPartnerOneTmplId);
    opponent.required("partnerTwoTmplId", oppPartnerTwoTmplId);
}

void MessageStartSurvivalFight::write(Body& body) const {
    const auto* world = GameWorld::getInstance();
    // Without a world there is no account to name, and 0 is passed instead.
    body.id("accountId", world ? world->accountId : 0);
    body.put("httpSid", sid);
}

void MessageStartSurvivalFight::read(In in) { in.OPTIONAL(startCount, interval); }

void MessageSurvivalSynchronous::write(Body& body) const {
    // The match id is only sent; read doesn't touch it.
    body.FIELDS(avatarRemaingHp, avatarAllHp, baseRemaingHp, baseAllHp, killedMonsterNum, matchId, skillTplId);
}

void MessageSurvivalSynchronous::read(In in) {
    avatarRemaingHp = in.at("avatarRemaingHp").real();
    avatarAllHp = in.at("avatarAllHp").real();
    baseRemaingHp = in.at("baseRemaingHp").real();
    baseAllHp = in.at("baseAllHp").real();
    killedMonsterNum = in.at("killedMonsterNum").real();
    // A skill that is missing or not a number becomes noSkill, so that 0 isn't mistaken for the
    // lack of a cast.
    skillTplId = in.at("skillTplId").isNumber() ? in.at("skillTplId").real() : noSkill;
}

void MessageSurvivalEnd::read(In in) {
    in.REQUIRED(endData.type);
    endData.winnerId = in.at("winnerId").text();
}

void MessageSurvivalCacelMatch::write(Body& body) const { body.FIELDS(costTplId); }
void MessageSurvivalCacelMatch::read(In in) { financeList = readFinanceData(in); }

void MessageSurvivalBeforeRequest::read(In in) {
    // Read before the test below, so the balances are taken over even when the reply has no
    // standing.
    endData.financeList = readFinanceData(in);
    const In survival = in.at("survival");
    hasSurvival = survival.isObject();
    // Grade, star and the rest then keep their defaults; hasSurvival tells these from real zeros.
    if (!hasSurvival) return;
    survival.REQUIRED(endData.grade, endData.star, endData.season, endData.winStreak, endData.dailyScore,
                      endData.lastMatchCostId, endData.lastMatchId, endData.lastConfirmMatchId);
}

void MessageSurvivalLoadingInfo::write(Body& body) const { body.FIELDS(matchId, loadingPer); }

void MessageSurvivalLoadingInfo::read(In in) { in.REQUIRED(loadingPer); }

}  // namespace qd
