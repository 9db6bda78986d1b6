#include "client/printing.h"

#include <iostream>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "net/ServerManager.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

using namespace qd;

namespace {

template <class Template>
std::string nameOf(uint32_t id) {
    const auto* record = getTemplate<Template>(id);
    return record ? record->name : std::to_string(id);
}

// A line of things, with commas between them.
class List {
 public:
    explicit List(const char* title) { std::cout << "  " << title << ":"; }
    ~List() { std::cout << (isEmpty ? " none\n" : "\n"); }
    std::ostream& next() { return std::cout << (std::exchange(isEmpty, false) ? " " : ", "); }

 private:
    bool isEmpty = true;
};

void printMoney(const GameAccount& account) {
    List line("money");
    line.next() << account.getGold() << " gold";
    line.next() << account.getSuperMoney() << " gems";
    line.next() << account.getEnergy() << "/" << account.getEnergyMax() << " energy";
    line.next() << account.getFinance(FinanceName::vigour) << "/" << account.getVigourMax() << " vigour";
}

void printTeam(const GameAccount& account) {
    List line("team");
    for (const auto& avatar : account.getGameAvatarList())
        line.next() << nameOf<AvatarTemplate>(avatar->getTmplId()) << " (level " << avatar->getLevel() << ")";
    for (const auto& partner : account.getGamePartnerList())
        line.next() << nameOf<PartnerTemplate>(partner->getTmplId()) << " (level " << partner->getLevel() << ")";
}

void printBag(const GameAccount& account) {
    List line("bag");
    for (const auto& item : account.getGameItemList()) line.next() << item->getStack() << " " << item->getName();
}

void printStages(const GameAccount& account) {
    List line("stages");
    account.forEachGameStage([&](const GameStage* stage) {
        const uint32_t id = stage->getTmplId();
        if (!account.isStageUnlock(id) || account.getStageInfoByTmplId(id).chapterId == -1) return;
        line.next() << stage->getTemplate()->name << " "
                    << (stage->isFinished() ? std::string(stage->star, '*') : "(open)");
    });
}

void printGains(const StageEndReward& reward) {
    List line("reward");
    for (const auto& [type, amount] : reward.finances) line.next() << amount << " " << nameOf<MoneyTemplate>(type);
    for (const ItemTmp& item : reward.items) line.next() << item.stack << " " << nameOf<ItemTemplate>(item.itemId);
}

}  // namespace

void printServers() {
    const auto& servers = *ServerManager::getInstance();
    std::cout << "Servers\n";
    for (const auto& [id, server] : servers.getServers()) {
        const ServerStateTemplate* state = servers.getState(int(server.state));
        std::cout << "  " << id << " " << server.name << " at " << server.url << ":" << server.port;
        std::cout << (state ? ", " + state->stateName : "") << "\n";
    }
}

void printAccount() {
    const GameAccount& account = *getCurrentGameAccount();
    std::cout << account.name << ", level " << account.getLevel() << " (" << account.getExp() << "/"
              << account.getUpgradeExp() << " experience)\n";
    printMoney(account);
    printTeam(account);
    printBag(account);
    printStages(account);
}

void printResult(uint32_t stageId, const std::optional<StageEndMsg>& end) {
    std::cout << nameOf<StageTemplate>(stageId) << ": ";
    if (!end) {
        std::cout << "lost\n";
        return;
    }
    std::cout << "won, " << end->reward.star << " of 3 stars\n";
    printGains(end->reward);
    std::cout << "  experience: " << end->reward.accountExp << " for the account, " << end->reward.exp
              << " for each fighter\n";
}
