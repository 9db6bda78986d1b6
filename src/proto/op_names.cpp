#include "proto/op_names.h"

#include <unordered_map>

namespace qd {

std::string opCodeLogName(int op) {
    static const std::unordered_map<int, const char*> names = {
        {200, "platformLogin"}, {201, "login"}, {202, "gameInit"}, {204, "startStage"}, {205, "equip"},
        {206, "unequip"}, {207, "uprankWeapon"}, {208, "upgradeWeapon"}, {209, "useItem"}, {210, "stageEnd"},
        {211, "exGeneralWeapon"}, {212, "sellItem"}, {213, "actGetScoreReward"}, {214, "actZone"},
        {215, "partnerUpStar"}, {217, "upgradePartnerEquip"}, {218, "uprankPartnerEquip"},
        {219, "upgradePartnerWeapon"}, {220, "uprankPartnerWeapon"}, {221, "upgradeAvatarClothes"},
        {222, "upstepAvatarClothes"}, {223, "setBattleFormation"}, {224, "infoAdventure"},
        {226, "avatarUpgradeSpell"}, {227, "chipResolve"}, {228, "chipCoding"}, {229, "chipCodingConfirm"},
        {230, "monsterAdventure"}, {231, "bossAdventure"}, {232, "openAdventure"}, {233, "closeAdventure"},
        {234, "endAdventure"}, {235, "avatarClothesUnlock"}, {236, "partnerEquipUnlock"}, {237, "actExtraInfo"},
        {238, "itemCompose"}, {240, "reqCostEnergy"}, {241, "actScoreRewardInfo"}, {242, "updateName"},
        {243, "saveGuideStep"}, {244, "getRandomName"}, {245, "getMail"}, {246, "readMail"}, {247, "getAttachment"},
        {248, "costStageCount"}, {249, "equipGene"}, {250, "geneRank"}, {251, "getTraderInfo"}, {252, "buyTrader"},
        {253, "refreshTrader"}, {254, "taskIsFinished"}, {255, "sweepStage"}, {256, "taskInfo"}, {257, "taskReward"},
        {258, "avatarUpStar"}, {259, "startClimb"}, {260, "endClimb"}, {261, "getClimbInfo"},
        {262, "climbReceiveReward"}, {263, "resetClimb"}, {266, "setFightFormation"}, {270, "getElementInstance"},
        {271, "startElementInstance"}, {272, "endElementInstance"}, {273, "sweepElementInstance"},
        {300, "barrageSwitch"}, {301, "barrageSend"}, {304, "venderInfo"}, {305, "venderBuy"}, {306, "getTypeCount"},
        {310, "actCompetion"}, {311, "limitActivityGetInfo"}, {312, "limitActivityGetReward"},
        {315, "accountIconList"}, {316, "changeAccountIcon"}, {317, "queryMonthInfo"}, {319, "chipSmelt"},
        {337, "initialPower"}, {1000, "createWeapon"}, {1002, "createAvatar"}, {1009, "recoverVigour"},
        {1010, "energy"}, {2001, "actBorad"}, {2002, "actMyInfo"}, {2003, "createGuild"}, {2004, "randomGuildList"},
        {2005, "getGuildInfo"}, {2006, "changeGuildInfo"}, {2007, "getMyGuildInfo"}, {2008, "getGuildMember"},
        {2009, "getGuildLog"}, {2010, "applyGuild"}, {2011, "cancelApplyGuild"}, {2012, "approvalMember"},
        {2014, "kickGuildMember"}, {2015, "quitGuild"}, {2016, "dismissGuild"}, {2017, "cancelDismissGuild"},
        {2018, "worship"}, {2019, "getWorshipRewards"}, {2020, "getApplyMemberList"}, {2021, "sendGuildMail"},
        {2026, "climbRank"}, {2027, "barrageGet"}, {2028, "climbRank2"}, {2039, "giftExchange"},
        {2040, "teamStarRank"}, {2041, "teamPowerRank"}, {2042, "goldRank"}, {2043, "goldRank2"},
        {2044, "teamLevelRank"}, {2045, "getRevolingLantren"}, {5000, "SurvivalLoginConn"},
        {5001, "SurvivalCostModel"}, {5002, "SurvivalStart"}, {5003, "SurvivalStartFight"},
        {5004, "SurvivalSynchronous"}, {5005, "SurvivalEnd"}, {5006, "SurvivalCancelMatch"},
        {5008, "SurvivalBeforeRequest"}, {5009, "SurvivalSettleMentSee"}, {5010, "SurvivalLoadingInfo"},
        {5011, "SurvivalLoadingOver"}, {5013, "SurvivalHeartbeat"}, {5014, "SurvivalServerEnd"},
        {7001, "sendChatMessage"}, {7002, "getChatMessage"}, {7003, "addChatBlacklist"},
        {7004, "deleteChatBlacklist"}, {10000, "payGoodsInfo"}, {10001, "getPayGoodsList"}, {12345, "fightHeartBeat"},
    };
    const auto found = names.find(op);
    return found != names.end() ? found->second : "customOpCode(" + std::to_string(op) + ")";
}

}  // namespace qd
