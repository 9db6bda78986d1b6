#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "net/HttpManager.h"
#include "world/BattleRequests.h"

struct IpTemplate;
struct SurvavalSynchronousData;

namespace qd {
struct GameObjectHp;
}

// Moments of a start that are reported to the operator.
enum class BugReportStep {
    launch = 1,
    sdkReady = 2,
    sdkLogin = 3,
    adviceShown = 4,
    adviceDone = 5,
    videoStarted = 6,
    videoMissing = 7,
    updateStarted = 8,
    updateFinished = 9,
    loadingStarted = 10,
    loadingFinished = 11,
    updateError9 = 12,  // the downloader's error codes
    updateError0 = 13,
    updateError1 = 14,
    updateError2 = 15,
    updateError4 = 16,
    updateError5 = 17,
    updateError6 = 18,
    updateError7 = 19,
    updateError8 = 20,
    platformLoggedIn = 21,
    loginScreenLogin = 23,
    gameLoginSent = 24,
    gameLoginAnswered = 25,
    lobbyFromLogin = 26,
    firstBattle = 27,
    lobbyEntered = 28,
};

// The one way to the servers: a call for each request. None gives an answer back; it arrives as a named event once the
// account has changed.
class NetHandler : public qd::BattleRequests {
 public:
    static void create(const IpTemplate& endpoints);
    static NetHandler* getInstance();  // without addresses until create()
    static void destroyInstance();

    // Any request of the logged-in player. Whoever sends one includes net/send.h and the message:
    //
    //     net().send<MessageReadMail>({}, [&](auto& request) { request.mailId = id; });
    //
    // The calls further down are such requests with a name.
    static constexpr uint64_t toAccount = ~0ull;
    struct How {
        bool wait = true;
        uint64_t target = toAccount;  // the object that the request names as "dest"
        bool needsAvatar = false;     // nothing is sent without a current avatar
    };
    template <class M, class Fill>
    void send(How how, Fill fill);
    template <class M>
    void send(How how) {
        send<M>(how, [](M&) {});
    }
    template <class M>
    void send() {
        send<M>(How());
    }

    // Logging in. The platform's answer starts the questions about servers, one after the other; "platformLogin" says
    // that the list is complete. Then comes login(), and when "login" is raised, gameInit().
    void platformLogin(const std::string& user, const std::string& password);
    void platformLogin(const std::string& user, const std::string& channelId, const std::string& gameId,
                       const std::string& token);
    void startGetServerList(const std::string& user, const std::string& sid);
    void getServerList(unsigned page);  // a page of the full list; raises "subList"
    void login(uint32_t serverId, const std::string& spId, const std::string& phoneModel,
               const std::string& phoneManufacturer, const std::string& systemVersion);
    void gameInit();

    void sendBugReport(BugReportStep step, const std::string& message = "");
    void reSendMessage() { http.reSendMessage(); }
    void resendUnasked() { http.resendUnasked(); }

    // Battles and who goes into them.
    void startStage(uint32_t stageId, uint32_t actId, int actType) override;
    void endStage(const qd::BattleEntranceData& battle) override;
    void sweepStage(uint32_t stageId, uint32_t type, bool isCost);
    void reqStageCostCount(uint32_t stageId);
    void setBattleFormation(const std::string& avatarId, const std::vector<std::string>& partners, int chipGroupId);
    void exBattleFormation(uint32_t number, const std::string& avatarId, const std::vector<std::string>& partnerIds,
                           int chipGroupId);
    void sendFightHeartBeat();

    // The account's counters.
    void getEnergy();
    void getVigour();
    void reqCostFinace(uint8_t type, int buyCount);

    // Name, portrait, settings and announcements.
    void updateAccountName(const std::string& newName, uint8_t upNameStatus);
    void getRandomAccountName();
    void getAccountIconInfo();
    void changeAccountIcon(uint32_t faceId);
    void getStatisticsInfo();
    void barrageSwitch(bool isOpen);
    void giftExchange(const std::string& cdkey);
    void getRevolvingLantern();

    // The avatar and its weapons.
    void upAvatarStar(uint64_t avatar);
    void upgradeAvatarSpell(uint64_t avatar, uint32_t spellId);
    void avatarUpgradeClothes(uint64_t avatarId, uint32_t tmplId);
    void avatarUpstepClothes(uint64_t avatarId, uint32_t tmplId);
    void avatarClothesUnlock(uint64_t avatarId, uint8_t position);
    void addGeneEquip(uint64_t owner, uint32_t geneEquipPosition, uint32_t geneTmplId);
    void upGeneRank(uint64_t owner);
    void uprankWeapon(const std::string& weaponId);
    void upgradeWeapon(const std::string& weaponId);
    void upstarWeapon(const std::string& weaponId);
    void exGeneralWeapon(uint64_t weaponId, uint64_t avatarId);

    // Partners.
    void upPartnerStar(uint64_t partner);
    void upgradePartnerEquip(uint64_t partnerId, uint32_t tmplId);
    void uprankPartnerEquip(uint64_t partnerId, uint32_t tmplId);
    void partnerEquipUnlock(uint64_t partnerId, uint8_t position);
    void upgradePartnerWeapon(uint64_t partnerId, uint32_t tmplId);
    void uprankPartnerWeapon(uint64_t partnerId, uint32_t tmplId);
    void upstarPartnerWeapon(uint64_t partnerId, uint32_t tmplId);

    // Chips.
    void equip(uint64_t equipGid, uint32_t groupId);
    void unEquip(uint64_t equipGid, uint32_t groupId);
    void setChipGroupAvatar(uint8_t groupId, uint64_t avatarId);
    void chipResolve(const std::vector<uint64_t>& chipIdList);
    void chipCoding(uint64_t chipId);
    void chipCodingConfirm(uint64_t chipId);
    void chipSmelt(const std::vector<uint64_t>& chipList);
    void chipBagExpand();

    // Errands.
    void getPartnerTaskList(bool wait);
    void refreshPartnerTask(uint32_t chapterId, bool wait);
    void startPartnerTask(uint32_t chapterId, const std::vector<uint32_t>& partnerList, bool wait);
    void getPartnerTaskReward(uint32_t chapterId, bool wait);
    void partnerTaskExpriedUpdate(uint32_t chapterId, bool wait);
    void checkPartnerTaskStatus(uint32_t chapterId, bool wait);

    // The collection.
    void initialPower();

    // The bag.
    void useItem(uint64_t target, uint64_t itemId, uint16_t count);
    void sellItem(const std::vector<std::pair<uint64_t, uint16_t>>& items);
    void itemCompose(uint32_t composeId);

    // Mail.
    void getMail(bool wait);
    void readMail(const std::string& mailId);
    void getAttachment(const std::string& mailId);

    // Traders and the mall.
    void getTraderInfo(uint32_t traderId);
    void buyTrader(uint32_t traderId, uint32_t goodsId, uint32_t amount, int16_t index);
    void refreshTrader(uint32_t traderId);
    void getMallShelfInfo();
    void refreshMallShelf(uint32_t shelfId);
    void buyMallShelfGoods(uint32_t shelfId, uint32_t shelfType, uint32_t goodsId, uint32_t goodsNum);

    // The luck draw.
    void getVendorInfo();
    void getVendorBuy(uint32_t tmplId, bool isTen);

    // Paying.
    void queryMonthInfo();
    void queryPayGoodsInfo();
    void getPayGoodsList();

    // The tower.
    void startClimb(uint64_t avatarId, uint32_t hp) override;
    void endClimb(const qd::BattleEntranceData& battle) override;
    void getClimbInfo();
    void climbReceiveReward();
    void resetClimb();

    // Trials.
    void getElementInstance();
    void startElementInstance(uint32_t stageGroupId, uint32_t index) override;
    void endElementInstance(const qd::BattleEntranceData& battle) override;
    void sweepElementInstance(uint32_t stageGroupId, uint32_t index, uint32_t count, bool isCost);

    // The survival mode.
    void connectSurvival() override;
    void survialBeforeRequest();
    void survivalEndSee(int64_t matchId);
    void setSurvivalLoginConn();
    void setSurvivalCostModel(int costTplId, uint32_t avatarTmplId, uint32_t partnerOneTmplId,
                              uint32_t partnerTwoTmplId);
    void startSurvalFight();
    void sendPVPFightSynchronous(const SurvavalSynchronousData& data);
    void survivalCancelMatch(int costTplId);
    void survivalLoadingInfo(int loadingPer, int64_t matchId);
    void survivalHeartbeat(int curCount);

    // Tasks.
    void getTasksIsFinished();
    void getTaskInfo(uint8_t type);
    void getTaskReward(uint32_t taskLineId);

    // Daily activities and competitions.
    void getActScoreReward(uint32_t actId, uint32_t rewardId);
    void getActExtraInfo();
    void getActScoreRewardInfo();
    void getActCompetition();
    void getActBoard(uint32_t actId, uint32_t min, uint32_t max);
    void getActMyInfo(uint32_t actId);

    // Adventures.
    void getAdventureInfo();
    void monsterAdventure(uint32_t adventureId, uint32_t stageId) override;
    void bossAdventure(uint32_t adventureId) override;
    void openAdventure(uint32_t adventureId, uint32_t difficultyId);
    void closeAdventure(uint32_t adventureId);
    void endAdventure(const qd::BattleEntranceData& battle) override;
    void getTypeCount(int type);

    // Activities that last for a time.
    void getLimitActivityInfo(bool wait);
    void getLimitActivityReward(uint32_t scheduleId, uint32_t actId, uint32_t contentId);
    void getLimitActivityRank(uint32_t scheduleId);
    void getLimitActivityRankReward(uint32_t scheduleId);
    void getCrossServersRankReward(uint32_t scheduleId);
    void getCrossServersRank(uint32_t scheduleId);

    // Sign-in, fund and first recharge.
    void getSignInInfo();
    void getSignInRewardInfo();
    void getFirstPayReward();
    void buyFund(uint32_t investTmplId);
    void getFundRewardInfo(uint32_t investTmplId);
    void getFundReward(uint32_t investTmplId, uint32_t prizeTmplId);

    // Rankings.
    void climbRank();
    void climbRank2();
    void teamStarRank();
    void teamPowerRank();
    void goldInstanceRank();
    void goldInstanceRank2();
    void teamLevelRank();

    // The guild.
    void createGuild(const std::string& name, uint32_t badgeId);
    void getGuildRandomList();
    void getGuildInfo(const std::vector<std::string>* guildList, const std::vector<std::string>* guildIdList);
    void changeGuildInfo(const std::string& name, const std::string& notice, int badgeId, int applyType,
                         int applyMinLevel);
    void getMyGuildInfo(bool wait);
    void getMyGuildMembers(bool wait);
    void getGuildLog(bool wait = true);
    void applyGuild(uint64_t guildId);
    void cancelApplyGuild(uint64_t guildId);
    void agreeOrRefuseApplyGuild(uint64_t accountId, bool agree);
    void changeMemberAuthorityGuild(uint64_t accountId, uint8_t authority);
    void kickMemberGuild(uint64_t accountId);
    void quitGuild();
    void dismissGuild();
    void cancelDismissGuild();
    void worship(uint8_t type, uint64_t destId);
    void getWorshipRewards();
    void getApplyMembers(bool wait = true);
    void senGuildMail(uint32_t tplId, const std::string& title, const std::string& content);

    // The guild's raids.
    void challengeGuildStage(const std::string& guildId, uint32_t chapterId, uint32_t stageId, uint8_t stageIndex);
    void getGuildChapterInfo(const std::string& guildId, uint32_t chapterId, bool wait = true);
    void endGuildStage(const qd::BattleEntranceData& battle,
                       const std::unordered_map<uint32_t, qd::GameObjectHp>* monsterHps);
    void applyGuildRewardItem(const std::string& guildId, uint32_t chapterId, uint32_t itemId);
    void getGuildRewardItemsInfo(const std::string& guildId, uint32_t chapterId, bool wait = true);
    void cancelGuildRewardItem(const std::string& guildId, uint32_t chapterId, uint32_t itemId);
    void distributeGuildRewardItem(const std::string& guildId, const std::string& accountId, uint32_t itemId);
    void openGuildChapter(const std::string& guildId, uint32_t chapterId);
    void prepareGuildStage(const std::string& guildId, uint32_t chapterId, uint32_t stageId, uint8_t stageIndex);
    void getGuildChapterDamageRankList(const std::string& guildId, uint32_t chapterId, bool wait = true);

    // Chat, and comments on stages.
    void sendChatMsg(uint8_t type, const std::string& content, uint64_t destAccountId);
    void getChatMsg();
    void chatAddBlacklist(uint64_t destAccountId);
    void chatDeleteBlacklist(uint64_t destAccountId);
    void barrageSend(const std::string& words, int color);
    void barrageGet(int stageId);

    // The tutorial.
    void saveGuideStep(int tmplId, int step, int index, bool isComplete, int type);

    // --- Kept for other callers ---
    void getActZone();

 private:
    void askLoginServer(auto fill, void (NetHandler::*callback)(qd::ServerMessage*));
    void platformLoginCallBack(qd::ServerMessage* reply);
    void getLoginNotice();
    void getNoticeCallBack(const char* text);
    void getServerCount();
    void getServerCountCallBack(qd::ServerMessage* reply);
    void getLastServer();
    void getLastServerCallBack(qd::ServerMessage* reply);
    void getMyServer();
    void getMyServerCallBack(qd::ServerMessage* reply);
    void getNewServer();
    void getNewServerCallBack(qd::ServerMessage* reply);
    void getServerListCallBack(qd::ServerMessage* reply);

    static inline NetHandler* instance = nullptr;

    HttpManager http;
    std::string serverUrl, loginUrl, gameUrl, noticeUrl, reportUrl;
    std::string user;  // of the platform login
};

inline NetHandler& net() { return *NetHandler::getInstance(); }
