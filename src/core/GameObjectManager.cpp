/*
 * Keeps registered objects reachable by id. The id itself carries the kind, which picks one of 256
 * slots, each with a hash map made when the first object of that kind is added; adding, removing
 * and finding thus start with extractType(). Sweeps return vectors of references, so callers may
 * change the registry while they walk the result. Two further tables translate between kinds and
 * names and are first filled by the constructor.
 */
#include "core/GameObjectManager.h"

#include "core/log.h"

namespace qd {

GameObjectManager* GameObjectManager::getInstance() {
    static auto* const manager = new GameObjectManager;  // objects may still be released at exit
    return manager;
}

// Peers write these names into ids.
GameObjectManager::GameObjectManager() {
    const std::pair<uint8_t, const char*> named[] = {
        {ObjectKind::Passport, "GamePassport"},
        {ObjectKind::Effect, "GameEffect"},
        {ObjectKind::Spell, "GameSpell"},
        {ObjectKind::Instance, "GameInstance"},
        {ObjectKind::InstanceObjective, "GameInstanceObjective"},
        {ObjectKind::Gene, "GameGene"},
        {ObjectKind::Weapon, "GameWeapon"},
        {ObjectKind::Scene, "GameScene"},
        {ObjectKind::Section, "GameSection"},
        {ObjectKind::Trigger, "GameTrigger"},
        {ObjectKind::Account, "GameAccount"},
        {ObjectKind::PartnerEquip, "GamePartnerEquip"},
        {ObjectKind::Item, "GameItem"},
        {ObjectKind::InstanceMilestone, "GameInstanceMilestone"},
        {ObjectKind::DropItem, "GameDropItem"},
        {ObjectKind::Stage, "GameStage"},
        {ObjectKind::Action, "GameAction"},
        {ObjectKind::Activity, "GameActivity"},
        {ObjectKind::PartnerWeapon, "GamePartnerWeapon"},
        {ObjectKind::Clothes, "GameClothes"},
        {ObjectKind::Coder, "GameCoder"},
        {ObjectKind::StarEvaluation, "GameStarEvaluation"},
        {ObjectKind::Goods, "GameGoods"},
        {ObjectKind::Shop, "GameShop"},
        {ObjectKind::Mail, "GameMail"},
        {ObjectKind::InstanceFail, "GameInstanceFail"},
        {ObjectKind::Avatar, "GameAvatar"},
        {ObjectKind::Monster, "GameMonster"},
        {ObjectKind::Pet, "GamePet"},
        {ObjectKind::Partner, "GamePartner"},
        {ObjectKind::Bullet, "GameBullet"},
        {ObjectKind::SpellThrowObject, "GameSpellThrowObject"},
        {ObjectKind::Guild, "GameGuild"},
        {ObjectKind::GuildChapter, "GameGuildChapter"},
        {ObjectKind::ChatMsg, "GameChatMsg"},
        {ObjectKind::SurvivalChallenge, "GameSurvivalChallenge"},
        {ObjectKind::PartnerTask, "GamePartnerTask"},
    };
    for (const auto& [kind, name] : named) setObjectTypeMapping(kind, name);
}

bool GameObjectManager::addGameObject(GameObject* object) {
    if (isTracing()) TraceLog("GameObjectManager::addGameObject(): object=%p", object);
    if (!object) return false;
    auto& container = containers[GameObject::extractType(object->getId())];
    // Made on first use and kept when its last object leaves, so a null slot means that no object
    // of the kind was ever added.
    if (!container) container = std::make_unique<Container>();
    // try_emplace builds the Ref only for a free id: a second object with the same id gains no
    // reference, and the first stays registered.
    return container->try_emplace(object->getId(), object).second;
}

bool GameObjectManager::removeGameObject(Id id) {
    if (isTracing())
        TraceLog("GameObjectManager::removeGameObject(): seq_no=%llu",
                 static_cast<unsigned long long>(GameObject::extractSequence(id)));
    auto& container = containers[GameObject::extractType(id)];
    if (!container) return false;
    // The extracted node holds the registry's reference until the return, so the pointer can still
    // be traced, and a destructor that looks up the id finds it gone.
    const auto entry = container->extract(id);  // the object goes only when the registry is in order again
    if (entry.empty()) return false;
    if (isTracing()) TraceLog("%39sobject=%p", "", entry.mapped().get());
    return true;
}

bool GameObjectManager::removeAllGameObject() {
    // The snapshot lets onClean() add or remove objects without upsetting the walk, and keeps each
    // object alive through both passes. One that is already removed by then just gives an ignored
    // false, and one added meanwhile under a new id stays registered.
    const auto objects = getGameObjectList([](GameObject*) { return true; });
    for (const auto& object : objects) object->onClean();
    for (const auto& object : objects) removeGameObject(object->getId());
    return true;
}

ObjectHandle GameObjectManager::getGameObject(Id id) const {
    const auto* container = getObjectContainer(GameObject::extractType(id));
    if (!container) return {};
    const auto found = container->find(id);
    return found == container->end() ? ObjectHandle() : ObjectHandle(found->second);
}

std::vector<Ref<GameObject>> GameObjectManager::getGameObjectsByType(uint8_t kind) const {
    std::vector<Ref<GameObject>> objects;
    if (const auto* container = getObjectContainer(kind))
        for (const auto& [id, object] : *container) objects.push_back(object);
    return objects;
}

std::vector<Ref<GameObject>> GameObjectManager::getGameObjectList(
    const std::function<bool(GameObject*)>& predicate) const {
    std::vector<Ref<GameObject>> objects;
    for (const auto& container : containers) {
        if (!container) continue;
        // The predicate runs inside the walk of a live map, so it must not add or remove objects:
        // an insertion may rehash the map and invalidate the iterators.
        for (const auto& [id, object] : *container)
            if (predicate(object)) objects.push_back(object);
    }
    return objects;
}

void GameObjectManager::setObjectTypeMapping(uint8_t kind, const std::string& name) {
    // Naming a kind again replaces its name here, while the old name still leads to it in kinds.
    names[kind] = name;
    kinds[name] = kind;
}

const std::string& GameObjectManager::getObjectTypeName(uint8_t kind) const {
    // A reference is returned, so the empty answer needs a string that outlives the call.
    static const std::string invalidTypeName;
    const auto found = names.find(kind);
    return found == names.end() ? invalidTypeName : found->second;
}

uint8_t GameObjectManager::getObjectTypeId(const std::string& name) const {
    const auto found = kinds.find(name);
    return found == kinds.end() ? 0 : found->second;
}

}  // namespace qd
