// Rankings.
#include "net/send.h"
#include "proto/ranking_messages.h"

using namespace qd;

void NetHandler::climbRank() { send<MessageClimbRank>(); }
void NetHandler::climbRank2() { send<MessageClimbRank2>(); }
void NetHandler::teamStarRank() { send<MessageTeamStarRank>(); }
void NetHandler::teamPowerRank() { send<MessageTeamPowerRank>(); }
void NetHandler::goldInstanceRank() { send<MessageGoldInstanceRank>(); }
void NetHandler::goldInstanceRank2() { send<MessageGoldInstanceRank2>(); }
void NetHandler::teamLevelRank() { send<MessageTeamLevelRank>(); }
