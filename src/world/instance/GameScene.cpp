/*
 * Holds the fighters, bullets, sections, triggers and drops of one part of a run, and passes time
 * and pauses on to them. create() ties a scene to its instance and to the stateless rule for its
 * logic type, which is asked when the scene starts or ends and when someone comes or goes.
 * Movement questions are answered from the map loaded by loadArea(), from the bodies in the way
 * and from the locked sections. Drops arrive as events on the scene itself, are registered in the
 * world as well as here, and must be taken out of both.
 */
#include "world/instance/GameScene.h"

#include <cmath>

#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameItem.h"
#include "core/Platform.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameBullet.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/events.h"
#include "world/fighter/HatredManager.h"
#include "world/instance/GameDropItem.h"
#include "world/instance/GameInstance.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace qd {

// Gives null without an instance, a known template or a rule for its logic type, so the other
// methods can use tmpl and logic unchecked.
Ref<GameScene> GameScene::create(Id id, uint32_t sceneTmplId, GameInstance* instance) {
    const auto* tmpl = qd::getTemplate<SceneTemplate>(sceneTmplId);
    const auto* logic = instance && tmpl ? getStrategy<SceneLogic>(tmpl->logicType) : nullptr;
    if (!logic) return nullptr;
    auto scene = Ref<GameScene>::adopt(new GameScene(id, tmpl, logic, instance));
    // Must come before onInit(), which registers a listener on the scene.
    scene->setEventContainer(Platform::getInstance()->createEventContainer());
    scene->onInit();
    return scene;
}

GameScene::GameScene(Id id, const SceneTemplate* tmpl, const SceneLogic* logic, GameInstance* instance)
    : GameObject(id), tmpl(tmpl), logic(logic), instance(instance) {}

// Inside a destructor the call resolves to this class's own onClean(). It may have run before;
// then it meets empty containers.
GameScene::~GameScene() { onClean(); }

void GameScene::onClean() {
    clearDropItems();
    clearGameAvatars();
    clearGamePartners();
    clearGameMonsters();
    clearGameSections();
    clearGameTriggers();
    clearGameBulletContainer();
    clearGameSpellThrowObjectContainer();
    clearHatredManagers();
    // Once this is null, onDropItemCreated() ignores whatever is still announced.
    instance = nullptr;
}

uint32_t GameScene::getSceneTemplateId() const { return tmpl->tmplId; }

void GameScene::onInit() {
    // The ground is loaded first, so that the rule's onInit() can already ask for sizes and
    // movable places.
    loadArea(tmpl->mapId);
    logic->onInit(this);
    watchOnly(this, ev::DropItemCreated, [this](DropAt& drop) { onDropItemCreated(drop); });
}

void GameScene::onDestroy() {
    // The rule goes first, while the scene still listens, so events it sends on the way out are
    // heard.
    logic->onDestroy(this);
    unwatchAll();
}

// Each group is walked over a snapshot, so fighters may come and go meanwhile.
void GameScene::update(uint64_t ms) {
    if (paused) return;
    // Something updated below may drop the last outside reference to the scene; this one keeps it
    // alive until the walk is over.
    Ref<GameScene> keep(this);
    for (const auto& avatar : getGameAvatarList()) avatar->update(ms);
    for (const auto& partner : getGamePartnerList()) partner->update(ms);
    for (const auto& monster : getGameMonsterList()) monster->update(ms);
    for (const auto& bullet : getGameBulletList()) bullet->update(ms);
    // Sections come after fighters and bullets, so they see where this update has moved them.
    for (const auto& section : getGameSectionList()) section->update(ms);
    for (const auto& object : getGameSpellThrowObjectList()) object->update(ms);
}

// The flag stops update(), and the objects present are also told one by one. The methods for a
// single kind, further down, leave the flag alone: update() still reaches those objects, and their
// own pause() has to hold them.
void GameScene::pause() {
    paused = true;
    pauseSections();
    pauseAvatar();
    pausePartner();
    pauseMonster();
    pauseSpellThrowObject();
    pauseBullet();
}

// Wakes every kind, including one that had been paused by itself before.
void GameScene::resume() {
    paused = false;
    resumeSections();
    resumeAvatar();
    resumePartner();
    resumeMonster();
    resumeSpellThrowObject();
    resumeBullet();
}

namespace {

void pauseAll(const auto& list) {
    for (const auto& object : list) object->pause();
}
void resumeAll(const auto& list) {
    for (const auto& object : list) object->resume();
}

}  // namespace

void GameScene::pauseSections() { pauseAll(getGameSectionList()); }
void GameScene::resumeSections() { resumeAll(getGameSectionList()); }
void GameScene::pauseAvatar() { pauseAll(getGameAvatarList()); }
void GameScene::resumeAvatar() { resumeAll(getGameAvatarList()); }
void GameScene::pausePartner() { pauseAll(getGamePartnerList()); }
void GameScene::resumePartner() { resumeAll(getGamePartnerList()); }
void GameScene::pauseMonster() { pauseAll(getGameMonsterList()); }
void GameScene::resumeMonster() { resumeAll(getGameMonsterList()); }
void GameScene::pauseSpellThrowObject() { pauseAll(getGameSpellThrowObjectList()); }
void GameScene::resumeSpellThrowObject() { resumeAll(getGameSpellThrowObjectList()); }
void GameScene::pauseBullet() { pauseAll(getGameBulletList()); }
void GameScene::resumeBullet() { resumeAll(getGameBulletList()); }

// The ground.

bool GameScene::loadArea(uint32_t mapId) {
    const auto* map = qd::getTemplate<MapTemplate>(mapId);
    // An unknown map leaves the former ground in place.
    if (!map) return false;
    areas = map->area;
    areaIsBlock = map->areaIsBlock;
    width = map->width;
    height = map->height;
    groundDown = map->groundDownY;
    groundUp = map->groundUpY;
    cordWidth = map->cordWidth;
    cordHeight = map->cordHeight;
    return true;
}

// Changes the ground of the running scene to the template's second map; nobody is moved by it.
bool GameScene::switchArea() { return loadArea(tmpl->switchMapId); }

namespace {

constexpr int areaRectangle = 1;
constexpr int areaCircle = 2;

// Whether a mover of that radius fits wholly into the area.
bool fits(const MapArea& area, const Point2D& at, float radius) {
    // The radius shrinks the rectangle on each side: from x = 0 with width 100, a mover of radius
    // 10 fits between 10 and 90. An area narrower than the mover takes nobody in.
    if (area.type == areaRectangle)
        return area.x + radius <= at.x && at.x <= area.x + area.width - radius && area.y + radius <= at.y &&
               at.y <= area.y + area.height - radius;
    if (area.type != areaCircle) return false;
    const float dx = at.x - area.x, dy = at.y - area.y, room = area.r - radius;
    // Room must be checked before it is squared: radius 8 in a circle of 5 leaves -3, whose square
    // 9 would let the mover in near the centre.
    return room >= 0 && dx * dx + dy * dy <= room * room;
}

// The ground is a plane of world x and z, so z becomes y in Point2D and height plays no part.
Range2D blockBox(const GeneralGameObject& object) { return {object.getBlockSize().x, object.getBlockSize().z}; }
Point2D ground(const GeneralGameObject& object) { return {object.getGamePosition().x, object.getGamePosition().z}; }

}  // namespace

bool GameScene::checkMovable(const Point2D& at, float radius) const {
    // A map without areas sets no limits at all, not even the upper and lower edge of the ground.
    if (areas.empty()) return true;
    if (at.y > groundUp - radius || at.y < groundDown + radius) return false;
    // areaIsBlock turns the meaning of the list round. If it is false, the areas are the places to
    // walk and a mover in none of them is refused; if it is true, they are obstacles and being in
    // none of them is fine.
    for (const MapArea& area : areas)
        if (fits(area, at, radius)) return !areaIsBlock;
    return areaIsBlock;
}

// Sizes are full lengths around a centre, so half their sum is the reach: widths 2 and 4 collide
// up to a distance of 3. Boxes that just touch count as colliding.
bool GameScene::checkBlock(const Point2D& p1, const Range2D& size1, const Point2D& p2, const Range2D& size2) {
    return std::abs(p1.x - p2.x) <= (size1.x + size2.x) / 2 && std::abs(p1.y - p2.y) <= (size1.y + size2.y) / 2;
}

bool GameScene::blockedByMonster(const Point2D& at, const GeneralGameObject& mover) const {
    const Range2D box = blockBox(mover);
    bool blocked = false;
    forEachGameMonster([&](GameMonster* monster) {
        // The walk over the container goes on after a hit, so blocked turns the remaining visits
        // into no-ops. The mover itself is skipped, as it would otherwise stand in its own way.
        if (blocked || monster == &mover || !monster->isActive() || !monster->getTemplate()->blockEnable) return;
        blocked = checkBlock(at, box, ground(*monster), blockBox(*monster));
    });
    return blocked;
}

// Tests the place the avatar wants to go to, with its own box. Other avatars and partners don't
// stop it, and an unknown id is not blocked.
bool GameScene::isAvatarBlock(Id id, const Point2D& at) const {
    const GameAvatar* avatar = getGameAvatar(id);
    return avatar && blockedByMonster(at, *avatar);
}

bool GameScene::isPartnerBlock(Id id, const Point2D& at) const {
    const GamePartner* partner = getGamePartner(id);
    return partner && blockedByMonster(at, *partner);
}

bool GameScene::isMonsterBlock(Id id, const Point2D& at) const {
    const GameMonster* monster = getGameMonster(id);
    // Blocking works both ways: a monster that stops nobody is itself stopped by neither monsters
    // nor avatars.
    if (!monster || !monster->getTemplate()->blockEnable) return false;
    if (blockedByMonster(at, *monster)) return true;
    const Range2D box = blockBox(*monster);
    bool blocked = false;
    forEachGameAvatar([&](GameAvatar* avatar) {
        blocked = blocked || (avatar->isActive() && checkBlock(at, box, ground(*avatar), blockBox(*avatar)));
    });
    return blocked;
}

Point2D GameScene::getMovableLeftDownPointAndFlag(float x, bool& noSection) const {
    noSection = false;
    if (const auto* locked = getPreGameSectionByX(x, true)) return {locked->getRight(), groundDown};
    if (const auto* here = getSectionToWalk(x, -1)) return {here->getLeft(), groundDown};
    noSection = true;
    return {0, groundDown};
}

// The mirror image to the right, with the upper edge of the ground and the scene's width as the
// last resort.
Point2D GameScene::getMovableRightUpPointAndFlag(float x, bool& noSection) const {
    noSection = false;
    if (const auto* locked = getNextGameSectionByX(x, true)) return {locked->getLeft(), groundUp};
    if (const auto* here = getSectionToWalk(x, 1)) return {here->getRight(), groundUp};
    noSection = true;
    return {width, groundUp};
}

// Neighbours share an edge: whoever stands on it goes on into the next one, unless that is locked.
const GameSection* GameScene::getSectionToWalk(float x, int direction) const {
    const GameSection* best = nullptr;
    forEachGameSection([&](const GameSection* section) {
        if (x < section->getLeft() || x > section->getRight()) return;
        const bool isFurther = best && (section->getLeft() - best->getLeft()) * direction > 0;
        // With sections 0 to 500 and 500 to 1000 and x = 500, direction 1 picks the second and -1
        // the first, whatever order they are visited in. If one of the two is locked, the open one
        // wins in both directions.
        if (!best || (best->isLocked() && !section->isLocked()) ||
            (best->isLocked() == section->isLocked() && isFurther))
            best = section;
    });
    return best;
}

Point2D GameScene::getMovableLeftDownPoint(float x) const {
    bool noSection;
    return getMovableLeftDownPointAndFlag(x, noSection);
}

Point2D GameScene::getMovableRightUpPoint(float x) const {
    bool noSection;
    return getMovableRightUpPointAndFlag(x, noSection);
}

// Coming and going.

void GameScene::enterScene(GameAvatar* avatar) {
    // If the avatar can't be added, nothing about it is changed and the rule hears nothing.
    if (!addGameAvatar(avatar)) return;
    avatar->setScene(this);
    avatar->setOrientation(1);
    avatar->stand();
    // Called last, so the rule finds the avatar in place. Its answer is not used: it can refuse an
    // exit, but not an entry.
    onEnter(avatar);
}

bool GameScene::exitScene(GameAvatar* avatar) {
    if (!onExit(avatar)) return false;
    // Removal may release the last reference, and the avatar is still needed for the lines after
    // it.
    Ref<GameAvatar> keep(avatar);
    removeGameAvatar(avatar->getId());
    avatar->clearScene();
    avatar->clearFavorites();
    return true;
}

void GameScene::enterScene(GamePartner* partner) {
    if (!addGamePartner(partner)) return;
    partner->setScene(this);
    partner->setOrientation(1);
    // The role in the formation decides the battle state, and with it whether
    // forEachBattleObject() visits the partner.
    partner->setPartnerBattleState(partner->formationRole);
    onEnter(partner);
}

bool GameScene::exitScene(GamePartner* partner) {
    // As with avatars, the rule may refuse; the partner then stays with its fight data untouched.
    if (!onExit(partner)) return false;
    Ref<GamePartner> keep(partner);
    removeGamePartner(partner->getId());
    partner->clearScene();
    partner->clearFightBaseData();
    return true;
}

bool GameScene::onEnter(GameAvatar* avatar) { return logic->onEnter(avatar, this); }
bool GameScene::onExit(GameAvatar* avatar) { return logic->onExit(avatar, this); }
bool GameScene::onEnter(GamePartner* partner) { return logic->onEnter(partner, this); }
bool GameScene::onExit(GamePartner* partner) { return logic->onExit(partner, this); }

void GameScene::exitSceneGameBullet() {
    // Walks a snapshot, so a bullet may leave the scene while it is being destroyed.
    for (const auto& bullet : getGameBulletList()) bullet->destroy();
}

void GameScene::forEachBattleObject(const std::function<void(GeneralGameObject*)>& each) const {
    forEachGameAvatar([&](GameAvatar* avatar) { each(avatar); });
    forEachGameMonster([&](GameMonster* monster) { each(monster); });
    forEachGamePartner([&](GamePartner* partner) {
        // Partners not in the attack state are in the scene but take no part in the battle.
        if (partner->getPartnerBattleState() == PARTNER_BATTLESTATE_ATTACK) each(partner);
    });
}

std::vector<Ref<GeneralGameObject>> GameScene::getBattleObjectList() const {
    return getBattleObjectList([](const GeneralGameObject*) { return true; });
}

std::vector<Ref<GeneralGameObject>> GameScene::getBattleObjectListWithType(const GeneralGameObject* asker,
                                                                           int mask) const {
    // The asker judges each candidate and is used without a check, so it must not be null.
    return getBattleObjectList([&](const GeneralGameObject* object) { return asker->checkTargetType(object, mask); });
}

std::vector<Ref<GamePartner>> GameScene::getBattlePartner() const { return getAttackListGamePartner(); }

// Sections and triggers.

void GameScene::enableSection(uint16_t sectionId, bool runEnterEvents) {
    // An id the scene doesn't have is passed over silently, as in the trigger methods below.
    if (auto* section = getGameSectionByTmplId(sectionId)) section->onEnable(runEnterEvents);
}

void GameScene::enableTrigger(uint16_t triggerId) {
    if (auto* trigger = getGameTriggerByTmplId(triggerId)) trigger->onEnable();
}

void GameScene::disableTrigger(uint16_t triggerId) {
    if (auto* trigger = getGameTriggerByTmplId(triggerId)) trigger->onDisable();
}

void GameScene::checkSection(GameAvatar* avatar) {
    for (const auto& section : getGameSectionList()) section->checkSection(avatar);
}

void GameScene::checkTrigger(GameAvatar* avatar) {
    for (const auto& trigger : getGameTriggerList()) trigger->checkTrigger(avatar);
}

// Monsters.

GameMonster* GameScene::createGameMonster(Id id, const MonsterSequence& row, const Point2D& at,
                                          const MonsterRequest& request) {
    // Builds the monster for one row of the stage's sequence. It joins the scene's list last, so
    // the scene's walks meet it with its camp, hatred manager and health already set. If the world
    // makes none, null is returned and nothing has been registered.
    auto* world = GameWorld::getInstance();
    const Ref<GameMonster> monster = world->createGameMonster(this, id, request);
    if (!monster) return nullptr;
    monster->onLoaded();
    // at is a point on the ground: its y becomes the world's z, and the height is 0.
    monster->setGamePosition({at.x, 0, at.y});
    monster->setOriginalGamePosition({at.x, 0, at.y});
    monster->setEmergeMode(row.emergeMode);
    world->addGameObject(monster);
    monster->hatredGroup = row.linkedHatredGroup;
    monster->camp = row.camp;
    monster->setInithatredDictId(monster->getTemplate()->inithatredDictId);
    monster->setHatredManager(createHatredManager(row.sharedHatredGroup));
    // The row gives a share of the full health: a ratio of 0.5 with a maximum of 2000 starts at
    // 1000.
    monster->setHp(monster->getMaxHp() * row.hpRatio, false);
    addGameMonster(monster);
    // A plain pointer; the local reference ends here, so a caller that keeps the monster for
    // longer needs a reference of its own.
    return monster;
}

// Rows with the same group number, say 7, get one manager between them and so share their hatred.
// Group 0 means no sharing: each call makes a new manager.
Ref<HatredManager> GameScene::createHatredManager(uint32_t group) {
    if (group == 0) return HatredManager::create();
    // A reference to the map's own slot, so filling it below also stores the manager for the next
    // monster of the group.
    Ref<HatredManager>& shared = hatredManagers[group];
    if (!shared) shared = HatredManager::create();
    return shared;
}

// A monster of the same group created after this starts a new manager.
void GameScene::clearHatredManagers() { hatredManagers.clear(); }

// What lies on the ground.

void GameScene::onDropItemCreated(const DropAt& at) {
    // If drops are hidden, the item stays in the world without lying anywhere, until the instance
    // clears its rewards.
    if (!instance || instance->getTemplate()->hideDropItem) return;
    auto* world = GameWorld::getInstance();
    const Ref<GameDropItem> drop = world->createGameDropItem(world->newId(ObjectKind::DropItem), at.itemId);
    if (!drop) return;
    world->addGameObject(drop);
    // A zero in the stage data leaves the amount the drop was made with.
    if (const auto gold = instance->getStageTemplate()->goldNumByOneCopy) drop->goldAmount = int(gold);
    dropItems[drop->getId()] = drop;
    drop->setGamePosition(at.at);
    drop->setDropItem(at.at);
}

// By the drop's id or that of the item it carries. An item that someone owns by now lives on.
void GameScene::removeDropItem(Id id) {
    // The map is keyed by drop id, so finding a drop by its item needs a walk through the entries.
    const auto found = std::ranges::find_if(
        dropItems, [&](const auto& entry) { return entry.first == id || entry.second->getItemId() == id; });
    if (found == dropItems.end()) return;
    // Keeps the drop alive after the erase, since its item and id are still read below. Erasing
    // before the world is told means that a repeated call for the same drop finds nothing.
    const Ref<GameDropItem> drop = found->second;
    dropItems.erase(found);
    auto* world = GameWorld::getInstance();
    const GameItem* item = drop->getGameItem();
    if (item && !item->getOwner()) world->removeGameObject(drop->getItemId());
    world->removeGameObject(drop->getId());
}

// Starts from begin() each time because removal invalidates the iterator; every round takes out
// one entry, so the loop ends.
void GameScene::clearDropItems() {
    while (!dropItems.empty()) removeDropItem(dropItems.begin()->first);
}

}  // namespace qd
