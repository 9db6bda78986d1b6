// The player's lasting state: avatars, partners, weapons, items, stages and money. Changed
// only by server replies and by what a battle hands out; every change is announced.
#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "account/GameItem.h"
#include "account/GameStage.h"
#include "core/GameObject.h"
#include "core/attribute_map.h"
#include "world/Containers.h"
#include "world/GameWeapon.h"

namespace qd {

struct AccountTemplate;

class GameAccount : public GameObject,
                    public GameAvatarContainer,
                    public GameWeaponContainer,
                    public GameItemContainer,
                    public GamePartnerContainer,
                    public GameStageContainer {
 public:
    static Ref<GameAccount> create(Id id, const std::string& from, const std::string& passport,
                                   const AccountTemplate* tmpl);
    ~GameAccount() override;
    void onClean() override;

    const AccountTemplate* getTemplate() const { return template_; }

    // Level and money. The names of currencies are those of the money table.
    int getLevel() const { return level_; }
    void setLevel(int level);
    int getGameAvatarMaxLevel() const;  // the highest level of an avatar
    int getAvatarLevelLimit() const { return avatarLevelLimit_; }
    uint64_t getGold() const { return getFinance("gold"); }
    void setGold(uint64_t amount);
    uint64_t getSuperMoney() const { return getFinance("superMoney"); }
    void setSuperMoney(uint64_t amount);
    uint64_t getFinance(const std::string& name) const;
    void setFinance(const std::string& name, uint64_t amount);

    // Features open by level; one without a condition is always open.
    bool isOpenByFunctionName(const std::string& name) const;
    void checkFunctionOpen(bool /*markNew*/) {}

    // Fighters.
    GameAvatar* getCurrentGameAvatar() const { return getGameAvatar(currentAvatar_); }
    bool setCurrentGameAvatar(Id id);
    GamePartner* getSelectedPartner(int slot) const;  // 1 to 4
    int getSelectedPartnerSize() const;
    void setSelectedPartener(GamePartner* partner, int slot);
    const std::vector<Ref<GamePartner>>& getTemporaryPartners() const { return temporaryPartners_; }
    void addGamePartnerTemporary(GamePartner* partner);
    void clearGamePartnerTemporaryList();
    // Where each partner stands in the running stage.
    void initPartnerLocation();
    void initPartnerTemporaryBattleState();
    GamePartner* getPartnerWithLocation(int location) const;
    std::map<int, Id>& getPartnerLocations() { return partnerLocations_; }

    // Stages.
    void initStage();
    GameStage* unlockStage(uint32_t tmplId);  // null when there is no such stage
    GameStage* getAdventureStage() const { return adventureStage_; }
    void updateStageStatus();
    uint32_t getCurrentFormationId() const { return formationId_; }  // 2: a guild raid

    // What the account lends its fighters; empty while nothing gives any.
    void getChipAttrVec(AttributeMap&) const {}
    void getCollectAttriList(AttributeMap&) const {}
    std::vector<uint32_t> getChipGroupEffect(int /*kind*/, uint32_t /*tmplId*/) const { return {}; }

    void updateBattleHeartbeat(bool stop);

    int survivalMatch = -1;  // last match value of the current survival challenge; -1 without one

 private:
    GameAccount(Id id, const std::string& from, const std::string& passport, const AccountTemplate* tmpl);

    const AccountTemplate* template_;
    std::string from_, passport_;
    int level_ = 0;
    int avatarLevelLimit_ = 0;
    std::map<std::string, uint64_t> finances_;
    Id currentAvatar_ = 0;
    std::array<Id, 4> selectedPartners_{};
    std::vector<Ref<GamePartner>> temporaryPartners_;
    std::map<int, Id> partnerLocations_;
    Ref<GameStage> adventureStage_;
    uint32_t formationId_ = 1;
    uint64_t battleHeartbeatMessageId_ = 0;
};

}  // namespace qd
