#include "account/GameAccount.h"

#include "account/AccountPolls.h"
#include "core/Platform.h"
#include "proto/replies.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace qd {

Ref<GameAccount> GameAccount::create(Id id, const std::string& from, const std::string& passport,
                                     const AccountTemplate* tmpl) {
    auto account = Ref<GameAccount>::adopt(new GameAccount(id, from, passport, tmpl));
    account->setEventContainer(Platform::getInstance()->createEventContainer());
    return account;
}

GameAccount::GameAccount(Id id, const std::string& from, const std::string& passport, const AccountTemplate* tmpl)
    : GameObject(id), tmpl(tmpl), from(from), passport(passport), polls(new AccountPolls) {
    renewFeatures();
}

GameAccount::~GameAccount() = default;

bool GameAccount::isGameAccount(const GameObject* object) {
    return object && extractType(object->getId()) == ObjectKind::Account;
}

void GameAccount::onClean() {
    renewFeatures();
    polls = std::make_unique<AccountPolls>();
    clearGamePartnerTemporaryList();
    selectedPartners = {};
    clearGameWeapons();
    clearGameItems();
    clearGamePartners();
    clearGameStageContainer();
    clearGameAvatars();
    clearGameSurvivalChallengeContainer();
}

int GameAccount::handleMessage(GameMessage* message) {
    return Replies::all().tableOf<GameAccount>().handleMessage(this, message);
}

GameSurvivalChallenge* GameAccount::createGameSurvivalChallenge(uint32_t tmplId) {
    if (auto* present = getGameSurvivalChallengeByTmplId(tmplId)) return present;
    auto* world = GameWorld::getInstance();
    const auto challenge = GameSurvivalChallenge::create(world->newId(ObjectKind::SurvivalChallenge), tmplId);
    if (challenge) world->addGameObject(challenge);
    addGameSurvivalChallenge(challenge);
    return challenge;
}

uint32_t GameAccount::takeWishItem(uint32_t stageId) {
    if (wish.first == stageId) return wish.second;
    wish = {};
    return 0;
}

}  // namespace qd
