#include "proto/replies.h"

#include <map>

#include "core/log.h"
#include "proto/GameInitMessage.h"
#include "proto/avatar_messages.h"
#include "proto/counter_messages.h"
#include "proto/formation_messages.h"
#include "proto/item_messages.h"
#include "proto/login_messages.h"
#include "proto/notice_messages.h"
#include "proto/op_names.h"
#include "proto/partner_messages.h"
#include "proto/profile_messages.h"
#include "proto/stage_messages.h"
#include "proto/task_messages.h"
#include "proto/weapon_messages.h"

namespace qd {
namespace {

template <class M>
Ref<ServerMessage> decode(In reply) {
    return M::decode(reply);
}

template <class... M>
void add(std::map<int, ReplyReader>& readers) {
    (readers.try_emplace(M::op, decode<M>), ...);
}

std::map<int, ReplyReader> listReplies() {
    std::map<int, ReplyReader> readers;
    add<MessagePlatformLogin, MessageLogin, MessageGameInit>(readers);
    add<MessageGameInstance, MessageGameInstanceEnd, MessageSweepStage>(readers);
    add<MessageAvatarUpStar, MessageAvatarUpgradeClothes, MessageAvatarUpStepClothes, MessageAvatarClothesUnlock,
        MessageAvatarSpellUpgrade>(readers);
    add<MessageSetBattleFormation, MessageBattleFormation>(readers);
    add<MessageEnergy, MessageVigour, MessageCostFinace, MessageStageCostCount, MessageVipPoints, MessageChipBagExpand,
        MessageFightHeartBeat>(readers);
    add<MessageUprankWeapon, MessageUpgradeWeapon, MessageUpstarWeapon, MessageExGeneralWeapon, MessageCreateWeapon,
        MessageAddGeneEquip, MessageUpGeneRank>(readers);
    add<MessagePartnerUpStar, MessagePartnerUpgradeEquip, MessagePartnerUprankEquip, MessagePartnerUpgradeWeapon,
        MessagePartnerUprankWeapon, MessagePartnerUpStarWeapon, MessagePartnerEquipUnlock>(readers);
    add<MessageUseItem, MessageItemCompose, MessageSellItem>(readers);
    add<MessageTaskInfo, MessageTaskIsFinished, MessageTaskReward, MessageSignInInfo, MessageSignInRewardInfo,
        MessageStatisticsInfo>(readers);
    add<MessageUpdateName, MessageGetRandomName, MessageAccountIconList, MessageChangeAccountIcon, MessageBarrageSwitch,
        MessageGiftExchange, MessageRevolvingLantern>(readers);
    return readers;
}

}  // namespace

ReplyReader findReplyReader(int op) {
    static const auto readers = listReplies();
    const auto found = readers.find(op);
    return found == readers.end() ? nullptr : found->second;
}

Ref<ServerMessage> readReply(int op, JsonText& text) {
    const ReplyReader reader = findReplyReader(op);
    if (!reader) {
        ErrorLog("reply %s: nobody reads it", opCodeLogName(op).c_str());
        return nullptr;
    }
    auto message = reader(text.root());
    reportFaults(op, text.faults);
    return message;
}

void reportFaults(int op, const ReplyFaults& faults) {
    if (faults.count == 0) return;
    ErrorLog("reply %s: %s%s", opCodeLogName(op).c_str(), faults.first.c_str(),
             faults.count > 1 ? (", and " + std::to_string(faults.count - 1) + " more").c_str() : "");
}

}  // namespace qd
