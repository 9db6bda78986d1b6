#pragma once

#include "account/AccountFeature.h"
#include "account/PollTimer.h"

namespace qd {

struct MessageChallengeGuildStage;
struct MessageEndGuildStage;
struct MessageGetGuildChapterInfo;
struct MessageGuildChapterDamageRank;
class MessageGuildStagePrepareEnd;
struct MessageOpenGuildChapter;
struct MessagePrepareGuildStage;

// The guild's raids. Their chapters, and the booty, are the guild's: see GameGuild.
class AccountRaids : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);
    void beginDay() override;

    void handle_getGuildChapterInfo(MessageGetGuildChapterInfo& reply);
    void handle_openGuildChapter(MessageOpenGuildChapter& reply);
    void handle_prepareGuildStage(MessagePrepareGuildStage& reply);
    void handle_guildStagePrepareEnd(MessageGuildStagePrepareEnd& message);
    void handle_challengeGuildStage(MessageChallengeGuildStage& reply);
    void handle_endGuildStage(MessageEndGuildStage& reply);
    void handle_guildChapterDamageRank(MessageGuildChapterDamageRank& reply);

 private:
    PollTimer preparation;  // runs until a claimed stage is free again
};

}  // namespace qd
