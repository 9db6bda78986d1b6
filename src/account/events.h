// What the player's account and its growing fighters, weapons and spells announce.
#pragma once

#include <string>

#include "core/attribute_map.h"
#include "core/event.h"
#include "world/payloads.h"

namespace qd {

class GameAvatar;
class GameClothes;
class GameGene;
class GamePartner;
class GameSpell;
class GameWeapon;
class GeneralGameObject;
class ServerMessage;
struct MessageCostFinace;
struct MessageGameInit;
struct MessageItemCompose;
struct MessageStatisticsInfo;
struct MessageSweepStage;
struct MessageUseItem;
struct RewardData;
struct StageEndMsg;

// The account before a gain of experience, and its energy right after it.
struct LevelUp {
    int level = 0;
    int energy = 0;
    int energyAfter = 0;
};

struct QualityUp {
    int rank = 0;
    AttributeChanges changes;
};

}  // namespace qd

namespace qd::ev {

// Entering the game: the server has accepted the player; the account stands.
inline constexpr Ev<None> login{"login"};
inline constexpr Ev<MessageGameInit> gameInit{"gameInit"};

inline constexpr Ev<None> EventAccountFinanceChanged{"EventAccountFinanceChanged"};
inline constexpr Ev<None> EventAccountGoldChanged{"EventAccountGoldChanged"};
inline constexpr Ev<None> EventAccountMoneyChanged{"EventAccountMoneyChanged"};
inline constexpr Ev<None> EventAccountVitChanged{"EventAccountVitChanged"};
inline constexpr Ev<None> EventAccountVigourChanged{"EventAccountVigourChanged"};
inline constexpr Ev<None> EventAccountCodeChanged{"EventAccountCodeChanged"};
inline constexpr Ev<None> AccountLevelUpgrade{"AccountLevelUpgrade"};
inline constexpr Ev<None> AccountExpChanged{"AccountExpChanged"};
inline constexpr Ev<None> AccountVipLevelChanged{"AccountVipLevelChanged"};
inline constexpr Ev<LevelUp> EventAccountLvlupUI{"EventAccountLvlupUI"};
inline constexpr Ev<None> initialPower{"initialPower"};  // the collection opens
inline constexpr Ev<MessageCostFinace> costFinaceFinished{"costFinaceFinished"};

// Name, portrait, settings and announcements.
inline constexpr Ev<std::string> GetRandomAccountName{"GetRandomAccountName"};
inline constexpr Ev<None> ChangeNameSuccess{"ChangeNameSuccess"};
inline constexpr Ev<None> GetAccountIconListSuccess{"GetAccountIconListSuccess"};
inline constexpr Ev<None> AccountIconHasChanged{"AccountIconHasChanged"};
inline constexpr Ev<MessageStatisticsInfo> GetStatisticsFinished{"GetStatisticsFinished"};
inline constexpr Ev<int> activityBetakeysCallBackEvent{"activityBetakeysCallBackEvent"};  // a gift code; 0: it was good
inline constexpr Ev<None> GetRevolvingLanternFinished{"GetRevolvingLanternFinished"};
inline constexpr Ev<None> ExitGuildFinished{"ExitGuildFinished"};

// Rewards for coming back, for paying, and of activities.
inline constexpr Ev<None> SignInStatusChanged{"SignInStatusChanged"};
inline constexpr Ev<None> FirstPayStatusChanged{"FirstPayStatusChanged"};
inline constexpr Ev<None> OpenServerActivityOpen{"OpenServerActivityOpen"};
inline constexpr Ev<None> OpenServerActivityChanged{"OpenServerActivityChanged"};
inline constexpr Ev<None> OpenServerActivityColsed{"OpenServerActivityColsed"};
inline constexpr Ev<None> LimitActivityOpen{"LimitActivityOpen"};
inline constexpr Ev<None> LimitActivityChanged{"LimitActivityChanged"};
inline constexpr Ev<None> LimitActivityColsed{"LimitActivityColsed"};

inline constexpr Ev<None> NewDay{"NewDay"};  // the town's day has turned, or hours were slept through: pages are old

// Time to ask the server again.
inline constexpr Ev<None> frequencyServerEnergy{"frequencyServerEnergy"};
inline constexpr Ev<None> frequencyServerVigour{"frequencyServerVigour"};
inline constexpr Ev<None> frequencyServerMail{"frequencyServerMail"};
inline constexpr Ev<None> frequencyServerChatMsg{"frequencyServerChatMsg"};  // open pages ask what others have done
inline constexpr Ev<None> frequencyGetRevolvingLantren{"frequencyGetRevolvingLantren"};
inline constexpr Ev<None> frequencyServerRechargeMsg{"frequencyServerRechargeMsg"};
inline constexpr Ev<None> frequencyBattleHeartbeat{"frequencyBattleHeartbeat"};

// Stages, tasks and rewards.
inline constexpr Ev<StageEndMsg> stageEnd{"stageEnd"};
inline constexpr Ev<MessageSweepStage> sweepStageOverEvent{"sweepStageOverEvent"};
inline constexpr Ev<None> costStageCountOver{"costStageCountOver"};
inline constexpr Ev<None> GetTaskInfoComplete{"GetTaskInfoComplete"};
inline constexpr Ev<None> UpdateMainMenu{"UpdateMainMenu"};
inline constexpr Ev<RewardData> GetRewardUnityMessage{"GetRewardUnityMessage"};

// Items.
inline constexpr Ev<MessageItemCompose> onItemCompose{"onItemCompose"};
inline constexpr Ev<None> onSellItem{"onSellItem"};
inline constexpr Ev<MessageUseItem> updateItemUsePageUI{"updateItemUsePageUI"};

// Who the player has, and who fights.
inline constexpr Ev<GameWeapon> createWeapon{"createWeapon"};
inline constexpr Ev<IdInt> CreatePartnerOrAvatar{"CreatePartnerOrAvatar"};
inline constexpr Ev<None> partnerChange{"partnerChange"};
inline constexpr Ev<None> avatarChange{"avatarChange"};
inline constexpr Ev<None> BattleFormationChanged{"BattleFormationChanged"};

// What they wear. An id with a number is a fighter with the record of its piece.
inline constexpr Ev<Id> ClothesUpgrade{"ClothesUpgrade"};
inline constexpr Ev<GameClothes> onClothesUpgrade{"onClothesUpgrade"};
inline constexpr Ev<None> onClothesUnlock{"onClothesUnlock"};
inline constexpr Ev<IdInt> AvatarClothesUnlock{"AvatarClothesUnlock"};  // a position that may be filled now
inline constexpr Ev<IdInt> PartnerEquipUnlock{"PartnerEquipUnlock"};    // likewise
inline constexpr Ev<None> onPartnerEquipUnlock{"onPartnerEquipUnlock"};
inline constexpr Ev<IdInt> PartnerEquipChange{"PartnerEquipChange"};
inline constexpr Ev<IdInt> equipUpRank{"equipUpRank"};
inline constexpr Ev<IdInt> PartnerWeaponChange{"PartnerWeaponChange"};
inline constexpr Ev<None> PartnerWeaponRankUp{"PartnerWeaponRankUp"};
inline constexpr Ev<None> PartnerWeaponStarUp{"PartnerWeaponStarUp"};
inline constexpr Ev<IdInt> GeneChange{"GeneChange"};
inline constexpr Ev<QualityUp> UpQuality{"UpQuality"};
inline constexpr Ev<GameGene> GameGeneCanUpRank{"GameGeneCanUpRank"};
inline constexpr Ev<None> WeaponUprankSuccess{"WeaponUprankSuccess"};

inline constexpr Ev<std::string> ShowSysMsg{"ShowSysMsg"};        // a line of text for the player
inline constexpr Ev<ServerMessage> MessageError{"MessageError"};  // no data when no reply came at all

inline constexpr Ev<AttributeChanges> AttrChange{"AttrChange"};
inline constexpr Ev<GeneralGameObject> PowerChange{"PowerChange"};
inline constexpr Ev<GameSpell> SpellUpLevel{"SpellUpLevel"};

inline constexpr Ev<GameWeapon> WeaponRankChanged{"WeaponRankChanged"};
inline constexpr Ev<GameWeapon> WeaponLevelChanged{"WeaponLevelChanged"};
inline constexpr Ev<GameWeapon> WeaponStarChanged{"WeaponStarChanged"};

inline constexpr Ev<None> ExpAdd{"ExpAdd"};
inline constexpr Ev<GameAvatar> GameAvatarUpgradeLevel{"GameAvatarUpgradeLevel"};
inline constexpr Ev<GameAvatar> AvatarUpStar{"AvatarUpStar"};
inline constexpr Ev<None> AvatarUpQuality{"AvatarUpQuality"};

inline constexpr Ev<None> PartnerAddExp{"PartnerAddExp"};
inline constexpr Ev<GamePartner> PartnerUpgradeLevel{"PartnerUpgradeLevel"};
inline constexpr Ev<IdInt> PartnerUpgradeStar{"PartnerUpgradeStar"};

}  // namespace qd::ev
