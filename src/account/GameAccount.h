// The player's lasting state: money, level, avatars, partners, weapons, items and stages. It is built from the login
// snapshot and changed only by server replies and by what a battle hands out; every change is announced.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "account/GameItem.h"
#include "account/GameNoticeContainer.h"
#include "account/GameStage.h"
#include "account/GameSurvivalChallenge.h"
#include "core/GameObject.h"
#include "core/attribute_map.h"
#include "proto/account_records.h"
#include "world/avatar/GameWeapon.h"
#include "world/containers.h"

namespace qd {

class AccountActivities;
class AccountAdventure;
class AccountBonuses;
class AccountChat;
class AccountChips;
class AccountDraws;
class AccountErrands;
class AccountGuild;
class AccountMail;
class AccountPayments;
class AccountRaids;
class AccountRankings;
class AccountSchedules;
class AccountShops;
class AccountSurvival;
class AccountTower;
class AccountTrials;
struct AccountFeatures;
struct AccountPolls;
struct AccountTemplate;
struct MessageGameInit;
struct VipTemplate;

class GameAccount : public GameObject,
                    public GameAvatarContainer,
                    public GameWeaponContainer,
                    public GameItemContainer,
                    public GamePartnerContainer,
                    public GameStageContainer,
                    public GameNoticeContainer,
                    public GameSurvivalChallengeContainer {
 public:
    static Ref<GameAccount> create(Id id, const std::string& from, const std::string& passport,
                                   const AccountTemplate* tmpl);
    ~GameAccount() override;
    void onClean() override;
    int handleMessage(GameMessage* message) override;
    const char* getObjectTypeString() const override { return "GameAccount"; }

    const AccountTemplate* getTemplate() const { return tmpl; }

    // The features that have a class of their own. A new one is reached as account().feature<AccountMail>().
    AccountChips& chips() const { return feature<AccountChips>(); }
    AccountErrands& errands() const { return feature<AccountErrands>(); }
    AccountMail& mail() const { return feature<AccountMail>(); }
    AccountShops& shops() const { return feature<AccountShops>(); }
    AccountDraws& draws() const { return feature<AccountDraws>(); }
    AccountPayments& payments() const { return feature<AccountPayments>(); }
    AccountTower& tower() const { return feature<AccountTower>(); }
    AccountTrials& trials() const { return feature<AccountTrials>(); }
    AccountSurvival& survival() const { return feature<AccountSurvival>(); }
    AccountActivities& activities() const { return feature<AccountActivities>(); }
    AccountAdventure& adventure() const { return feature<AccountAdventure>(); }
    AccountSchedules& schedules() const { return feature<AccountSchedules>(); }
    AccountBonuses& bonuses() const { return feature<AccountBonuses>(); }
    AccountRankings& rankings() const { return feature<AccountRankings>(); }
    AccountGuild& guild() const { return feature<AccountGuild>(); }
    AccountRaids& raids() const { return feature<AccountRaids>(); }
    AccountChat& chat() const { return feature<AccountChat>(); }
    template <class Feature>
    Feature& feature() const {
        return *static_cast<Feature*>(findFeature(&kindOf<Feature>));
    }
    void loadFeatures(const MessageGameInit& snapshot);

    std::string name;
    std::string shortId;  // the number that players tell each other

    // A new name. The first one is free; each later one costs gems and has to wait some days after the last.
    static constexpr uint8_t notNamedYet = 1;
    uint8_t getUpNameStatus() const { return upNameStatus; }
    void setUpNameStatus(uint8_t status) { upNameStatus = status; }
    void setUpNameTime(uint64_t time) { upNameTime = time; }
    int64_t getUpNameCdLeft() const;                             // seconds
    bool isInUpNameCd() const { return getUpNameCdLeft() < 0; }  // true when the wait is OVER

    // The portrait, and those that may be chosen.
    uint32_t getFaceNow() const { return faceNow; }
    void setFaceNow(uint32_t faceId);
    std::string getIcon() const;  // its picture; "" without one
    const std::set<uint32_t>& getUnLockFaceIds() const { return unlockFaceIds; }
    void insertUnLockFaceId(uint32_t faceId) { unlockFaceIds.insert(faceId); }

    Id guildId = 0;  // 0: in none
    std::string guildName;
    bool isOpenBarrage = true;  // other players' comments float over the stages

    // What the server has counted, by type, as of the last question.
    const std::map<uint8_t, StatisticsInfo>& getStatisticsInfo() const { return statistics; }
    void setStatisticsInfo(const std::map<uint8_t, StatisticsInfo>& statistics) { this->statistics = statistics; }

    // Currencies, by the id or the name that the money table gives them.
    uint64_t getFinance(uint8_t id) const;
    uint64_t getFinance(const std::string& currency) const;
    void setFinance(uint8_t id, uint64_t amount);
    void setFinance(const std::string& currency, uint64_t amount);  // nothing for an unknown name
    void setFinance(const Finances& amounts);
    void addFinance(const Finances& amounts);
    uint64_t getGold() const;
    uint64_t getSuperMoney() const;
    uint64_t getEnergy() const;
    uint64_t getCode() const;
    void setGold(uint64_t amount);
    void setSuperMoney(uint64_t amount);
    void setEnergy(uint64_t amount);
    void setCode(uint64_t amount);
    void setFinanceCostCount(uint8_t id, CostCount bought) { financeCostCounts[id] = bought; }
    int getFinanceCostCount(const std::string& currency) const;       // bought today
    int getFinanceCostCountLimit(const std::string& currency) const;  // a day, at the account's VIP level

    // Level. Experience over the limit is lost.
    int getLevel() const { return level; }
    void setLevel(int level);
    uint64_t getExp() const { return exp; }
    void setExp(uint64_t exp) { this->exp = exp; }
    void addExp(int64_t amount);
    uint64_t getUpgradeExp() const;
    int getAvatarLevelLimit() const { return avatarLevelLimit; }
    int getEnergyMax() const { return energyMax; }
    int getVigourMax() const;
    void updateVitMax();

    int getVipLevel() const { return vipLevel; }
    void setVipLevel(int level);
    static int getVipLevelMax();
    const VipTemplate* getVipTemplate(int level = -1) const;  // -1: the account's; null without any row below
    static int getContinuousSweepOpenLevel();
    void addVipPoints(int64_t points) { vipPoints += points; }
    int64_t vipPoints = 0;

    // Features open by level, VIP level or a won stage, and stay open; one without a record is always open.
    bool isOpenByFunctionName(const std::string& feature) const;
    bool isNewFunction(const std::string& feature) const;
    void setFunctionStatus(const std::string& feature);  // no longer new
    uint32_t getNewFunctionTmplId() const;               // of one that is new, or 0
    void checkFunctionOpen(bool markNew);

    // Polls: each raises an event after a while, upon which the main scene asks the server.
    void updateEnergy(bool now);
    void updateVigour(bool now);
    void updateMail(bool now);
    void updateChatMsg(bool now);
    void updateRevolvingLantern(bool now);
    void updateRecharge(bool restart);  // gives up after some tries
    void updateBattleHeartbeat(bool stop);
    void cancelUpdateEnergy();
    void cancelUpdateVigour();
    void cancelUpdateMail();
    void cancelUpdateChatMsg();
    void cancelUpdateRevolvingLantern();
    void cancelUpdateRecharge();
    AccountPolls& getPolls() { return *polls; }

    // Each frame, with the time that the computer has slept. When the town's day turns, what counts by the day begins
    // anew; then, and after a long sleep, "NewDay" is raised.
    void followTime(int64_t sleptMs);

    // Avatars.
    GameAvatar* getCurrentGameAvatar() const { return getGameAvatar(currentAvatar); }
    bool setCurrentGameAvatar(Id id);
    GameAvatar* findGameAvatar(uint32_t tmplId) const;
    int getGameAvatarMaxLevel() const;  // the highest level of an avatar
    GameAvatar* createGameAvatar(const AvatarTmp& record);
    GameAvatar* createProbationGameAvatar(GameAvatar& source, uint32_t tmplId);  // to try it in a stage
    bool clearGameTemporaryAvatar();
    bool isGameAvatarCanUnlock(uint32_t tmplId) const;
    bool isGameAvatarCanUnlock() const;
    bool isGameAvatarCanOperation() const;

    // Weapons.
    GameWeapon* createGameWeapon(const WeaponTmp& record);
    GameWeapon* createProbationGameWeapon(GameAvatar& avatar, uint32_t tmplId);
    void clearGameTemporaryWeapon();
    static bool isGameWeaponCanCompose();

    // Partners. The first two of the four slots attack, the others assist.
    GamePartner* createGamePartner(const PartnerTmp& record);
    GamePartner* createGamePartner(const RewardPartnerTmp& record);
    GamePartner* getSelectedPartner(int slot) const;        // 1 to 4
    std::vector<GamePartner*> getSelectedPartners() const;  // without the empty slots
    int getSelectedPartnerSize() const { return int(getSelectedPartners().size()); }
    int getPartnerPositionSize() const { return 2; }
    void setSelectedPartener(GamePartner* partner, int slot);
    void setProbationPartners(const std::vector<GamePartner*>& partners);
    const std::vector<Ref<GamePartner>>& getTemporaryPartners() const { return temporaryPartners; }
    void addGamePartnerTemporary(GamePartner* partner);
    void clearGamePartnerTemporaryList();
    bool isGamePartnerCanCompose(uint32_t tmplId) const;
    bool isGamePartnerCanCompose() const;
    bool isGamePartnerCanOperation() const;
    // Where each partner stands in the running stage.
    void initPartnerLocation();
    void initPartnerTemporaryBattleState();
    GamePartner* getPartnerWithLocation(int location) const;
    int getTmpPartnerLocation(Id partnerId) const;  // -1: nowhere
    std::map<int, Id>& getPartnerLocations() { return partnerLocations; }

    // Saved formations, by number: 1 stages, 2 guild raids, 3 activities, and so on.
    BattleFormation& getBattleFormation(uint32_t number) { return battleFormations[number]; }
    void setBattleFormation(uint32_t number, const BattleFormation& formation) { battleFormations[number] = formation; }
    void switchBattleFormation(uint32_t number);
    void switchProbationAvatarBattleGroup();
    void switchProbationWeaponBattleGroup();
    void applyFormation(const BattleFormation& formation, uint32_t number);  // without its avatar
    uint32_t getCurrentFormationId() const { return formationId; }
    int getCurrentChipGroupId() const { return chipGroupId; }

    // Stages.
    void initStage();
    GameStage* unlockStage(uint32_t tmplId);  // null when there is no such stage
    void updateStageStatus();                 // each won stage opens those behind it
    bool isStageFinished(uint32_t tmplId) const;
    bool isStageUnlock(uint32_t tmplId) const;
    GameStage* getAdventureStage() const;  // of the running adventure battle, or null

    // Tasks, by type. A type has a red dot when something can be done.
    void addTask(const TaskTmp& task);
    void removeTask(uint32_t lineId);
    std::vector<TaskTmp> getTaskList(uint8_t type) const;
    void clearTaskList(uint8_t type);
    bool isTaskCanOperation(uint8_t type) const;
    std::map<uint8_t, bool> taskCanOperation;

    // Composing items, and taking rewards.
    int isCanCompose(uint32_t recipeId) const;  // an UpgradeCheck
    bool isCompostable(Id itemId) const;
    bool getItemComposeStack(uint32_t tmplId, int count) const;
    bool getItemStackWithCompound(uint32_t tmplId, int count) const;
    int compose(uint32_t recipeId, const ItemTmp& made);  // 1 when a currency ran out
    void takeReward(RewardData& reward);                  // all of it, but for experience
    void dealRewardItem(RewardData& reward);              // items, avatars, partners and weapons

    // The survival challenge, made when it is first asked for; null without its record.
    static uint32_t getCurSurvivalTmplId() { return 1; }
    GameSurvivalChallenge* createGameSurvivalChallenge(uint32_t tmplId);

    // What the collection of avatars, partners and weapons gives all fighters.
    int isOpenCollectSystem() const;  // 0 when it is
    void setCollectPower(int power);
    void calculateCollectAttrGroups(bool recalculate);  // everybody's part anew, and given to all
    void getCollectAttriList(AttributeMap& out) const;

    // Rewards for coming back and for paying.
    static constexpr uint8_t firstPayWaiting = 1, firstPayCollected = 2;
    uint8_t getFirstPayStatus() const { return firstPayStatus; }  // 0: never paid
    void setFirstPayStatus(uint8_t status);                       // once collected it stays so
    uint8_t getSignInStatus() const { return signInStatus; }      // 0: not today, 1: once, 2: twice
    void setSignInStatus(uint8_t status) { signInStatus = status; }

    // A stage that the player came to for an item.
    uint32_t takeWishItem(uint32_t stageId);  // 0, and forgets the wish, when it was another stage
    std::pair<uint32_t, uint32_t> wish;       // stage, item

    // --- Kept for other callers ---
    static bool isGameAccount(const GameObject* object);
    uint64_t getUpNameTime() const { return upNameTime; }  // server seconds
    bool isGameWeaponCanOperation() const;
    void setAttackGamePartner(Id id);
    void setAssistGamePartner(Id id);
    void dueGameWeaponCard(const WeaponCardResult& card);

 private:
    friend AccountFeatures;
    template <class Feature>
    static const char kindOf;  // its address stands for the feature's class; features.cpp defines it for those it lists
    void* findFeature(const void* kind) const;

    GameAccount(Id id, const std::string& from, const std::string& passport, const AccountTemplate* tmpl);
    const struct AccountLevelInfoTemplate* getLevelRow(int level) const;
    void renewFeatures();
    void beginDay();
    void clearSelectedPartners();
    void addWeaponReward(const WeaponTmp& record, RewardData& reward);
    void addItemReward(BuyRewardItemInfo& entry, RewardData& reward);

    const AccountTemplate* tmpl;
    std::string from, passport;
    std::map<uint8_t, uint64_t> finances;
    std::map<uint8_t, CostCount> financeCostCounts;
    int level = 0;
    uint64_t exp = 0;
    int avatarLevelLimit = 0;
    int energyMax = 0;
    int vipLevel = 0;
    std::map<std::string, bool> openFunctions;  // whether it is new
    std::unique_ptr<AccountPolls> polls;
    std::shared_ptr<AccountFeatures> features;  // not shared; this kind of pointer needs no definition here

    uint8_t upNameStatus = notNamedYet;
    uint64_t upNameTime = 0;
    uint32_t faceNow = 0;
    std::set<uint32_t> unlockFaceIds;
    std::map<uint8_t, StatisticsInfo> statistics;
    uint8_t firstPayStatus = 0;
    uint8_t signInStatus = 0;

    Id currentAvatar = 0;
    std::array<Id, 4> selectedPartners{};
    std::vector<Ref<GamePartner>> temporaryPartners;
    std::map<int, Id> partnerLocations;
    std::map<uint32_t, BattleFormation> battleFormations;
    uint32_t formationId = 0;
    int chipGroupId = -1;
    int64_t today = 0;  // the number of the town's day; 0: not looked at yet

    std::map<uint8_t, std::vector<TaskTmp>> taskLists;
    AttributeMap collectAttributes;
};

}  // namespace qd
