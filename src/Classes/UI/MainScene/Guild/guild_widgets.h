// What the screens of the guild have in common.
#pragma once

#include "Classes/UI/Screen.h"
#include "proto/guild_messages.h"

class AccountInfoUI;

namespace qd {
class AccountGuild;
class GameGuild;
}  // namespace qd

// A title with its shadow below it.
class GuildTitle {
 public:
    GuildTitle(KLWidget* screen, Str label, Str shadow);

 private:
    Child<Text> label;
    Child<Text> shadow;
};

qd::AccountGuild& guildAffairs();
qd::GameGuild* myGuild();  // null when the player has none any more

std::string roleName(uint8_t authority);        // "" for an ordinary member
void showRole(Text* label, uint8_t authority);  // hidden for an ordinary member
void showMember(AccountInfoUI&, const qd::GuildMember&);
void showBadge(ImageView* badge, uint32_t badgeId);  // an unknown one leaves the picture
std::string applyTypeName(int type);                 // who may join; "" for none of the three
std::string outOf(size_t count, int limit);          // "20/30"
std::string endOf(const qd::GameGuild&);             // "" while it stays, or nobody has told when it ends

// The offerings for a member; or, when the player has made the day's, what patrons may do.
void offerTo(uint64_t account);
void tellOfferingLimit();
