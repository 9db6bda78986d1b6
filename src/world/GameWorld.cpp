#include "world/GameWorld.h"

#include <cmath>

#include "account/GameAccount.h"
#include "core/GameMessage.h"
#include "core/clock.h"
#include "core/log.h"
#include "proto/op_names.h"
#include "proto/replies.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

// A closure that is due later.
class CallLaterMessage : public GameMessage {
 public:
    static constexpr int Type = 124;
    explicit CallLaterMessage(std::function<void()> call) : GameMessage(Type, 0, 0), call(std::move(call)) {}

    std::function<void()> call;
};

int handleCallLater(GameWorld*, GameMessage* message) {
    static_cast<CallLaterMessage*>(message)->call();
    return 0;
}

int handleEventDelay(GameWorld* world, GameMessage* message) {
    auto* delayed = dynamic_cast<EventDelayMessage*>(message);
    if (!delayed) return -1;
    world->emitEvent(delayed->eventName, &delayed->text, &typeid(std::string*));
    return 0;
}

}  // namespace

MessageHandlingLogic<GameWorld>& gameWorldMessageLogic() {
    static auto& logic = *[] {
        auto* table = new MessageHandlingLogic<GameWorld>(Replies::all().tableOf<GameWorld>());
        table->registerHandler(CallLaterMessage::Type, handleCallLater);
        table->registerHandler(EventDelayMessage::Type, handleEventDelay);
        return table;
    }();
    return logic;
}

void GeneralGameMessageDeliverer::deliver(GameMessage* message) {
    auto* world = GameWorld::getInstance();
    if (!message || !world) return;
    int result = -1;
    if (message->receiverId == 0) {
        result = world->handleMessage(message);
    } else if (const ObjectHandle receiver = world->getGameObject(message->receiverId)) {
        result = receiver->handleMessage(message);
    } else if (!getCurrentGameAccount()) {
        return;  // the player has left meanwhile
    }
    const auto* reply = result == -1 ? dynamic_cast<const ServerMessage*>(message) : nullptr;
    if (reply && reply->needsHandler()) ErrorLog("reply %s: nobody handles it", opCodeLogName(reply->type).c_str());
}

GameWorld::GameWorld(std::unique_ptr<MessageScheduler> scheduler) : scheduler(std::move(scheduler)) {}

GameWorld::~GameWorld() {
    if (instance == this) instance = nullptr;
}

// What is left over counts towards the next frame: dropped, it would slow the clocks by 4 % at 60 frames a second.
uint64_t GameWorld::wholeMilliseconds(float seconds) {
    const int64_t microseconds = leftOverMicroseconds + std::llround(seconds * 1e6);
    leftOverMicroseconds = microseconds % 1000;
    return microseconds / 1000;
}

// What was going on goes on from there: a battle is paused, and whatever was due in it comes later.
void GameWorld::wakeUp(int64_t asleepSince) {
    pauseMessage(asleepSince);
    emit(*this, ev::HasSlept);
    const GameInstance* battle = getRunningInstance();
    if (!battle || !battle->holdsMessages()) resumeMessage();
}

void GameWorld::update(float seconds) {
    constexpr int64_t longestFrame = 5000;  // ms
    RefreshCurrentTime();
    const int64_t before = std::exchange(lastUpdate, GetCurrentTime());
    if (before != 0 && lastUpdate - before > longestFrame) wakeUp(before);
    const uint64_t frameMs = wholeMilliseconds(seconds);
    AddServerTime(int64_t(frameMs));
    const int64_t missedMs = catchUpServerTime();
    if (auto* account = getCurrentGameAccount()) account->followTime(missedMs);
    scheduler->dispatch();
    for (const auto& object : GameObjectManager::getInstance()->getGameObjectsByType(ObjectKind::Instance))
        if (auto* instance = dynamic_cast<GameInstance*>(object.get())) instance->update(frameMs);
}

int GameWorld::handleMessage(GameMessage* message) { return gameWorldMessageLogic().handleMessage(this, message); }

Id GameWorld::newId(uint8_t kind) {
    // Two pairs of kinds count together.
    const uint8_t counter = kind == ObjectKind::DropItem ? uint8_t(ObjectKind::Item)
                            : kind == ObjectKind::Action ? uint8_t(ObjectKind::Gene)
                                                         : kind;
    return GameObject::buildGameObjectId(kind, serverId, ++sequences[counter]);
}

Id GameWorld::generateGameTemporaryWeaponId() {
    Id id = newId(ObjectKind::Weapon);
    while (getGameObject(id)) id = newId(ObjectKind::Weapon);
    return id;
}

bool GameWorld::isGeneralGameObject(Id id) {
    const uint8_t kind = GameObject::extractType(id);
    return kind >= 200 && kind <= 254;
}

GeneralGameObject* GameWorld::getGeneralGameObject(Id id) const {
    return isGeneralGameObject(id) ? findObject<GeneralGameObject>(id).get() : nullptr;
}

uint64_t GameWorld::enqueueMessage(GameMessage* message, int64_t delayMs) {
    return scheduler->sendMessage(message, delayMs);
}
void GameWorld::enqueueClientMessage(GameMessage* message) { scheduler->sendReadyMessage(message); }
bool GameWorld::cancelMessage(uint64_t messageId) { return scheduler->removeMessage(messageId); }

void GameWorld::pauseMessage(int64_t now) {
    scheduler->pause(now);
    HoldBattleTime(true, now);
}

void GameWorld::resumeMessage() {
    scheduler->resume();
    HoldBattleTime(false);
}

void GameWorld::delayMessage(uint64_t messageId, int64_t deltaMs) {
    scheduler->addMessageDelayDelta(messageId, deltaMs);
}

uint64_t GameWorld::callLater(int64_t delayMs, std::function<void()> call) {
    return enqueueMessage(Ref<CallLaterMessage>::adopt(new CallLaterMessage(std::move(call))), delayMs);
}

void GameWorld::setEventContainer(std::unique_ptr<GameEventContainer> container) {
    eventContainer = std::move(container);
}

void GameWorld::emitEvent(base::EventName name, void* data, const std::type_info* type) {
    if (isTracing())
        TraceLog("GameObject::emitEvent(), this=%p, eventName=%s, data=%p", static_cast<void*>(this),
                 name.text().c_str(), data);
    if (eventContainer) eventContainer->emit(name, data, type);
}

GameInstance* GameWorld::getRunningInstance() const {
    const auto instances = GameObjectManager::getInstance()->getGameObjectsByType(ObjectKind::Instance);
    return instances.empty() ? nullptr : dynamic_cast<GameInstance*>(instances.front().get());
}

void GameWorld::setBattlePower(const std::map<Id, int>& powers) {
    for (const auto& [id, power] : powers) {
        const ObjectHandle object = getGameObject(id);
        if (auto* avatar = object.as<GameAvatar>()) avatar->setPower(power);
        if (auto* partner = object.as<GamePartner>()) partner->setPower(power);
    }
}

void GameWorld::startBattleHeartbeat(int count, int interval) {
    heartbeatCount = count;
    heartbeatInterval = interval;
    if (auto* account = getCurrentGameAccount()) account->updateBattleHeartbeat(false);
}

void GameWorld::stopBattleHeartbeat() {
    if (auto* account = getCurrentGameAccount()) account->updateBattleHeartbeat(true);
}

GameAccount* getCurrentGameAccount() {
    auto* world = GameWorld::getInstance();
    return world ? findObject<GameAccount>(world->accountId).get() : nullptr;
}

}  // namespace qd
