#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/GameObject.h"
#include "proto/account_records.h"

namespace qd {

class GameItemContainer;

// One letter to the player, with what is attached to it.
class GameMail : public GameObject {
 public:
    enum Type { anyType = -1, systemMail = 1, guildMail = 2 };
    enum Status { unread = 1, read = 2 };

    static Ref<GameMail> create(Id id);
    const char* getObjectTypeString() const override { return "GameMail"; }

    bool isNew() const { return status == unread; }
    bool hasAttachments() const { return !items.empty() || !finances.empty() || superMoney > 0; }
    // How many of each attached item the player may not own any more; empty when all fit.
    std::map<uint32_t, int64_t> surplusFor(const GameItemContainer& bag) const;

    std::string title;
    std::string content;
    std::string sender;
    std::string receiverName;
    uint64_t sendTime = 0;  // server seconds
    uint64_t delTime = 0;   // its last second
    int status = unread;
    uint8_t type = 0;
    std::vector<MailItemInfo> items;
    std::vector<MailFinanceInfo> finances;
    uint64_t superMoney = 0;

 private:
    explicit GameMail(Id id) : GameObject(id) {}
};

}  // namespace qd
