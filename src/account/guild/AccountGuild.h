#pragma once

#include "account/AccountFeature.h"
#include "account/guild/GameGuild.h"
#include "account/guild/events.h"

namespace qd {

class GameShop;

// What the player has to do with guilds. The account itself keeps the id and name of the player's own.
class AccountGuild : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);
    void load(const MessageGameInit& snapshot) override;
    void beginDay() override { worshipCount = 0; }

    GameGuild* getGameGuild() const;  // null in none, and after the login until the server has told of it
    void removeGameGuild();
    static const GuildTemplate* getGuildTemplate();  // the rules of all guilds; null without a record
    GameShop* addGuildShop();

    uint8_t getAuthority() const { return authority; }  // the player's own, as of the last list of members
    bool isManager() const { return authority == guildLeader || authority == guildOfficer; }
    bool hasApplicants() const;                                           // whom the player may let in
    const std::vector<Id>& getApplyGuildList() const { return applied; }  // where an application waits
    bool hasAppliedTo(Id guild) const;
    int64_t getSecondsToWait() const;  // until whoever has left a guild may join another

    // Offerings: how many the player has made today, and the gold that those of others have brought.
    uint16_t getWorshipCount() const { return worshipCount; }
    void setWorshipCount(uint16_t count) { worshipCount = count; }
    uint32_t getWorshipRewardGold() const { return worshipRewardGold; }
    void setWorshipRewardGold(uint32_t gold) { worshipRewardGold = gold; }
    bool isCanOperationRewardGold() const { return worshipRewardGold != 0; }
    int getWorshipLimit() const;             // a day, at the player's VIP level
    static int getLuxuryWorshipOpenLevel();  // the VIP level from which all kinds may be made; 0 if none allows it

    void handle_getMyInfoGuild(MessageGetMyInfoGuild& reply);
    void handle_getMembersGuild(MessageGetMemberGuild& reply);
    void handle_getLogGuild(MessageGetLogGuild& reply);
    void handle_getApplyMemberList(MessageGetApplyMemberList& reply);
    void handle_changeAuthorityGuild(MessageChangeMemberAuthorityGuild& reply);
    void handle_dismissGuild(MessageDismissGuild& reply);
    void handle_cancelDismissGuild(MessageCancelDismissGuild& reply);
    void handle_quitGuild(MessageQuitGuild& reply);
    void handle_createGuild(MessageCreateGuild& reply);
    void handle_worship(MessageWorship& reply);
    void handle_getWorshipRewards(MessageGetWorshipRewards& reply);

 private:
    GameGuild* openGuild(const std::string& textId);

    uint8_t authority = 0;
    uint16_t worshipCount = 0;
    uint32_t worshipRewardGold = 0;
    std::vector<Id> applied;
    int64_t freeTime = 0;  // server seconds
};

}  // namespace qd
