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
        if (place == std::size(order)) break;
        const unsigned type = getMoneyTmplIdByTypeName(order[place++]);
        if (value.isWhole()) finances.push_back({type, value.num<int64_t>()});
    }
    return finances;
}

}  // namespace

void MessageSurvivalLoginConn::write(Body& body) const {
    body.put("passportId", passportId);
    body.put("httpSid", sid);
}

void MessageSurvivalCostModel::write(Body& body) const {
    body.put("costTplId", costTplId);
    body.put("passportId", passportId);
    body.put("avatarTmplId", avatarTmplId);
    body.put("partnerOneTmplId", partnerOneTmplId);
    body.put("partnerTwoTmplId", partnerTwoTmplId);
}

void MessageSurvivalCostModel::read(In in) {
    in.required("costTplId", costTplId);
    financeList = readFinanceData(in);
}

void MessageSurvivalStart::read(In in) {
    in.required("costTplId", costTplId);
    in.required("port", port);
    ip = in.at("ip").text();
    in.required("stageId", stageId);
    in.required("matchId", matchId);
    const In opponent = in.at("oppInfo");
    if (!opponent.isObject()) return;
    opponent.required("level", oppLevel);
    oppName = opponent.at("name").text();
    opponent.required("avatarTmplId", oppAvatarTmplId);
    opponent.required("partnerOneTmplId", oppPartnerOneTmplId);
    opponent.required("partnerTwoTmplId", oppPartnerTwoTmplId);
}

void MessageStartSurvivalFight::write(Body& body) const {
    const auto* world = GameWorld::getInstance();
    body.id("accountId", world ? world->accountId : 0);
    body.put("httpSid", sid);
}

void MessageStartSurvivalFight::read(In in) {
    in.optional("startCount", startCount);
    in.optional("interval", interval);
}

void MessageSurvivalSynchronous::write(Body& body) const {
    body.put("avatarRemaingHp", avatarRemaingHp);
    body.put("avatarAllHp", avatarAllHp);
    body.put("baseRemaingHp", baseRemaingHp);
    body.put("baseAllHp", baseAllHp);
    body.put("killedMonsterNum", killedMonsterNum);
    body.put("matchId", matchId);
    body.put("skillTplId", skillTplId);
}

void MessageSurvivalSynchronous::read(In in) {
    avatarRemaingHp = in.at("avatarRemaingHp").real();
    avatarAllHp = in.at("avatarAllHp").real();
    baseRemaingHp = in.at("baseRemaingHp").real();
    baseAllHp = in.at("baseAllHp").real();
    killedMonsterNum = in.at("killedMonsterNum").real();
    skillTplId = in.at("skillTplId").isNumber() ? in.at("skillTplId").real() : noSkill;
}

void MessageSurvivalEnd::read(In in) {
    in.required("type", endData.type);
    endData.winnerId = in.at("winnerId").text();
}

void MessageSurvivalCacelMatch::write(Body& body) const { body.put("costTplId", costTplId); }
void MessageSurvivalCacelMatch::read(In in) { financeList = readFinanceData(in); }

void MessageSurvivalBeforeRequest::read(In in) {
    endData.financeList = readFinanceData(in);
    const In survival = in.at("survival");
    hasSurvival = survival.isObject();
    if (!hasSurvival) return;
    survival.required("grade", endData.grade);
    survival.required("star", endData.star);
    survival.required("season", endData.season);
    survival.required("winStreak", endData.winStreak);
    survival.required("dailyScore", endData.dailyScore);
    survival.required("lastMatchCostId", endData.lastMatchCostId);
    survival.required("lastMatchId", endData.lastMatchId);
    survival.required("lastConfirmMatchId", endData.lastConfirmMatchId);
}

void MessageSurvivalLoadingInfo::write(Body& body) const {
    body.put("matchId", matchId);
    body.put("loadingPer", loadingPer);
}

void MessageSurvivalLoadingInfo::read(In in) { in.required("loadingPer", loadingPer); }

}  // namespace qd
