#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "net/HttpManager.h"
#include "world/BattleRequests.h"

struct IpTemplate;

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
    void reSendMessage() { http_.reSendMessage(); }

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
    void chipBagExpand();

    // Name, portrait, settings and announcements.
    void updateAccountName(const std::string& newName, uint8_t upNameStatus);
    void getRandomAccountName();
    void getAccountIconInfo();
    void changeAccountIcon(uint32_t faceId);
    void getStatisticsInfo();
    void barrageSwitch(bool isOpen);
    void giftExchange(const std::string& cdkey);
    void getRevolvingLantern();

    // The avatar.
    void upAvatarStar(uint64_t avatar);
    void upgradeAvatarSpell(uint64_t avatar, uint32_t spellId);
    void avatarUpgradeClothes(uint64_t avatarId, uint32_t tmplId);
    void avatarUpstepClothes(uint64_t avatarId, uint32_t tmplId);
    void avatarClothesUnlock(uint64_t avatarId, uint8_t position);

    // Partners.
    void partnerEquipUnlock(uint64_t partnerId, uint8_t position);

    // Tasks.
    void getTasksIsFinished();

 private:
    static constexpr uint64_t toAccount = ~0ull;

    struct How {
        bool wait = true;
        uint64_t target = toAccount;  // the object that handles the reply; 0: the world
        bool needsAvatar = false;     // nothing is sent without a current avatar
    };

    // Makes a request of the logged-in player, has it filled, and sends it.
    template <class M, class Fill>
    void send(How how, Fill fill);
    template <class M>
    void send(How how = {}) {
        send<M>(how, [](M&) {});
    }

    template <class Fill>
    void askLoginServer(Fill fill, void (NetHandler::*callback)(qd::ServerMessage*));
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

    static inline NetHandler* instance_ = nullptr;

    HttpManager http_;
    std::string serverUrl_, loginUrl_, gameUrl_, noticeUrl_, reportUrl_;
    std::string user_;  // of the platform login
};

inline NetHandler& net() { return *NetHandler::getInstance(); }
