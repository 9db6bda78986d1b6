#pragma once

#include "account/AccountFeature.h"
#include "account/mail/GameMail.h"
#include "world/IdContainer.h"

namespace qd {

// The player's mails. They come with the login and with each poll, and go when they are emptied or too old.
class AccountMail : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);

    GameMail* getGameMail(Id id) const { return mails.get(id); }
    std::vector<Id> getGameMailList(int type) const;  // the newest first
    // One of that type, or of GameMail::anyType, is unread or still holds something.
    bool isGameMailCanOperation(int type) const;

    void addMail(const MailTmp& record);  // one that is here already takes the record's values
    bool removeGameMail(Id id);           // from the world too
    void removeAllGameMailByDelTime();

    void load(const MessageGameInit& snapshot) override;
    void onClean() override { mails.clear(); }

    // --- Kept for other callers ---
    size_t getGameMailSize() const { return mails.size(); }

 private:
    IdContainer<GameMail> mails;
};

}  // namespace qd
