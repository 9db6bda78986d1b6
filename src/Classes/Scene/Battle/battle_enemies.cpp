// The views of enemies, bullets, loot and triggers.
#include <algorithm>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Enemy/EnemyBoss.h"
#include "Classes/Object/Enemy/LootBag.h"
#include "Classes/Object/Shot/Bullet.h"
#include "Classes/Object/Shot/DropItem.h"
#include "Classes/Object/Spell/Dummy.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/Field/Trigger.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameItem.h"
#include "base/seek.h"
#include "core/clock.h"
#include "hud/BattleUILayer.h"
#include "rules/fighting/monster_life.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameBullet.h"
#include "world/instance/GameDropItem.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"

namespace {

constexpr int eliteShadow = 110014;
constexpr int bossShadow = 110015;
constexpr int smokeSkeleton = 110017;
constexpr int creepSkeleton = 110313;

Node* createEnemyShadow(const qd::MonsterTemplate& record) {
    const int skeleton = record.type == qd::MONSTER_BOSS    ? bossShadow
                         : record.type == qd::MONSTER_ELITE ? eliteShadow
                                                            : 0;
    SkeletonNode* ring = skeleton ? createSkeleton(skeleton) : nullptr;
    if (ring) ring->setAnimation(0, "stand", true);
    Node* shadow = ring ? static_cast<Node*>(ring) : Sprite::create("shadow.png");
    shadow->setScale(record.shadowScale);
    return shadow;
}

void drawBox(Enemy& view) {
    const CollisionBoxSize size = view.getGameBoxSize();
    Node* box = ColorLayer::create({255, 0, 0, 128}, {size.width, size.height});
    box->setPosition(view.getGameBoxPosition());
    view.addChild(box);
}

SkeletonNode* puffOfSmoke(Node* parent, const qd::GamePosition& at, int monsterType) {
    const char* size = monsterType == qd::MONSTER_BOSS ? "3" : monsterType == qd::MONSTER_ELITE ? "2" : "1";
    return playOnce(parent, smokeSkeleton, size, ConvertFromGameSpaceToWorldSpace(Vec2(at.x, at.z)),
                    -static_cast<int>(at.z));
}

SkeletonNode* creepHole(Node* parent, const qd::GamePosition& at) {
    SkeletonNode* hole = createSkeleton(creepSkeleton);
    if (!hole)
        hole =
            SkeletonNode::createWithFiles("spine/special/enterCreep.json", "spine/special/enterCreep.atlas", 0, 0.75f);
    if (!hole) return nullptr;
    hole->setPosition(ConvertFromGameSpaceToWorldSpace(Vec2(at.x, at.z)) - Vec2(0, 80));
    hole->setAnimation(0, "stand", false);
    parent->addChild(hole, static_cast<int>(10 - at.z));
    return hole;
}

const char* tipPicture(int monsterType) {
    switch (monsterType) {
        case qd::MONSTER_COMMON:
            return ResourceName::pictureNormalAppear;
        case qd::MONSTER_ELITE:
            return ResourceName::pictureEliteAppear;
        case qd::MONSTER_BOSS:
            return ResourceName::pictureBossAppear;
        default:
            return nullptr;
    }
}

Size footprintOf(const BaseGameObject& view) { return {view.getBlockSize().width, view.getBlockSize().depth}; }
Vec2 groundPointOf(const BaseGameObject& view) { return {view.getGamePosition3D().x, view.getGamePosition3D().z}; }

}  // namespace

// --- The table ---

Enemy* FieldViews::getEnemy(qd::Id id) { return base::seek(enemies, id); }
bool FieldViews::addEnemy(Enemy* view) { return view && enemies.emplace(view->getMonsterId(), view).second; }

bool FieldViews::removeEnemy(qd::Id id) {
    qd::TraceLog("BattleFieldScene::removeEnemy(), seq_no=%lld",
                 static_cast<long long>(qd::GameObject::extractSequence(id)));
    qd::GameWorld::getInstance()->destroyGameMonster(id);
    qd::GameWorld::getInstance()->removeGameObject(id);
    removeTip(id);
    const auto gone = enemies.extract(id);
    if (!gone) return false;
    gone.mapped()->retain();  // it is mostly the view itself that asks
    gone.mapped()->autorelease();
    return true;
}

std::vector<Ref<Enemy>> FieldViews::allEnemies() const {
    std::vector<Ref<Enemy>> all;
    for (const auto& [id, view] : enemies) all.push_back(view);
    return all;
}

std::vector<Enemy*> FieldViews::getEnemiesAroundAvatar(BaseGameObject* centre, float distance) {
    std::vector<Enemy*> near;
    for (const auto& [id, view] : enemies)
        if (view->isActive() && view->checkDistance(centre, distance)) near.push_back(view);
    return near;
}

BaseGameObject* FieldViews::getEnemyTarget() {
    if (dummy) return dummy;
    return avatar && avatar->isActive() ? avatar.get() : nullptr;
}

bool FieldViews::isAvatarBlock(Vec2 at) {
    if (!avatar) return false;
    const Size own{footprintOf(*avatar).width - 5, footprintOf(*avatar).height - 5};
    return std::ranges::any_of(allEnemies(), [&](Enemy* enemy) {
        return enemy->isActive() && enemy->isBlockEnable() &&
               Landscape::checkBlock(at, own, groundPointOf(*enemy), footprintOf(*enemy));
    });
}

bool FieldViews::isEnemyBlock(qd::Id id, Vec2 at) {
    const Enemy* mover = getEnemy(id);
    if (!mover) return false;
    const auto bumps = [&](const BaseGameObject& other) {
        return Landscape::checkBlock(at, footprintOf(*mover), groundPointOf(other), footprintOf(other));
    };
    const auto blocks = [&](Enemy* other) {
        return other != mover && other->isActive() && other->isBlockEnable() && bumps(*other);
    };
    return (mover->isBlockEnable() && std::ranges::any_of(allEnemies(), blocks)) || (avatar && bumps(*avatar));
}

// --- Coming in ---

Enemy* FieldViews::createEnemy(qd::Id id) {
    const auto monster = qd::findObject<qd::GameMonster>(id);
    if (!monster) return nullptr;
    const qd::MonsterTemplate& record = *monster->getTemplate();
    Enemy* view = record.type == qd::MONSTER_BOSS ? EnemyBoss::create(id, record.animationResourceId)
                                                  : Enemy::create(id, record.animationResourceId);
    for (const uint32_t effect : monster->buffTmplIds) view->addMonsterEffectIcon(static_cast<int>(effect));
    view->setGamePosition(monster->getGamePosition());

    const qd::GameInstance* instance = battle.getGameInstance();
    const int headSkeleton = instance ? instance->getTemplate()->headSpineId : 0;
    if (SkeletonNode* head = headSkeleton > 0 ? createSkeleton(headSkeleton) : nullptr) {
        head->setName("headSpine");
        head->setAnimation(0, "stand1", true);
        head->setPosition(view->getBoneNodePosition("attachHead"));
        view->addChild(head);
    }
    view->setShadow(createEnemyShadow(record));
    if (qd::ServerConfigTemplate::getInstance()->isShowBox) drawBox(*view);
    return view;
}

Enemy* FieldViews::createOneEnemy(Node* parent, qd::Id id) {
    Enemy* view = createEnemy(id);
    if (!view) return nullptr;
    parent->addChild(view);
    view->playAnimation("stand");
    return view;
}

void FieldViews::addEmergeEffect(Node* parent, qd::Id id) {
    Enemy* view = parent ? createOneEnemy(parent, id) : nullptr;
    if (!view) return;
    addEnemy(view);
    const qd::GameMonster& monster = *view->getGameMonster();
    const std::string& mode = monster.getEmergerMode();
    const auto arrive = [this, id] { monsterCreated(id); };

    if (mode == "normal") {
        delayDo(battle.sceneNode(), arrive, 0);  // whoever spawns it switches its collision off after this event
    } else if (mode.empty() || !view->findAnimation(mode)) {
        SkeletonNode* smoke = puffOfSmoke(parent, monster.getGamePosition(), monster.getMonsterType());
        delayDo(battle.sceneNode(), arrive, smoke ? smoke->getState()->getCurrent(0)->endTime : 0);
    } else {
        const Weak<Node> hole = mode == "creepEnter" ? creepHole(parent, monster.getGamePosition()) : nullptr;
        view->registerSpecialEnterCompeteEvent([arrive, hole](int reason) {
            if (hole) hole->removeFromParent();
            if (reason == 0) arrive();
        });
        if (!view->playAnimation(mode)) delayDo(battle.sceneNode(), arrive, 0);
    }
    if (battle.standstill().hasKing()) view->pause();
}

void FieldViews::monsterCreated(qd::Id id) {
    const Ref<Enemy> view = getEnemy(id);
    if (!view) return;
    if (battle.standstill().getPauseLevel() > 0) view->pause();
    qd::GameMonster* monster = view->getGameMonster();
    const qd::GameInstance* instance = battle.getGameInstance();
    if (!monster || !instance) return view->destroy();
    qd::readyMonster(*monster);
    view->setCollisionState(true);
    if (monster->getMonsterState() == qd::MONSTERSTATE_NONE) view->stand();
    if (battle.standstill().hasKing()) monster->pause();
    raise(ev::enemyCreated,
          {static_cast<int>(instance->getTemplate()->tmplId), static_cast<int>(monster->getTmplId())});
    if (view->killOnEmerge) view->die(0);
}

void FieldViews::showSmoke(const qd::GamePosition& at) {
    puffOfSmoke(battle.landscape().logicLayer(), at, qd::MONSTER_COMMON);
}

// --- Each frame ---

// A sign at the window's edge for each enemy beyond it; of several alike that would cover each other, one is enough.
void FieldViews::enemyTips() {
    std::vector<std::pair<std::string_view, Vec2>> told;
    const qd::GameAvatar* fighter = battle.getGameAvatar();
    const float width = Director::get().getWindowSize().width;
    bool isAnybodyLeft = false;
    for (const auto& [id, view] : enemies) {
        const Vec2 at = battle.landscape().logicLayer()->toWorld(view->getPosition() + Vec2(0, 50));
        const qd::GameMonster* monster = view->getGameMonster();
        const bool threatens = monster && fighter && !monster->getTemplate()->noShowTip && monster->isActive() &&
                               !monster->checkTargetCamp(fighter);
        const bool isOutside = at.x < 0 || at.x > width;
        const char* picture = threatens && isOutside ? tipPicture(monster->getMonsterType()) : nullptr;
        isAnybodyLeft |= threatens;
        if (!picture) {
            removeTip(id);
            continue;
        }
        Weak<Sprite>& tip = tips[id];
        if (!tip) battle.getUILayer()->addChild(tip = SpriteFactory::getInstance()->createSprite(picture), -1);
        const bool isLeft = at.x < 0;
        tip->setMirrored(isLeft);
        tip->setAnchorPoint({isLeft ? 0.f : 1.f, 0});
        const Vec2 place = battle.getUILayer()->toLocal({isLeft ? 0 : width, at.y});
        tip->setPosition(place);
        const bool again = std::ranges::any_of(told, [&](const auto& other) {
            const bool isNear = (other.second - place).length() < tip->getContentSize().height;
            return other.first == picture && isNear;
        });
        tip->setVisible(!again);
        if (!again) told.emplace_back(picture, place);
    }
    // The arrow that leads on waits for whoever is still there, and once the stage is won nothing lies ahead.
    const qd::GameInstance* instance = battle.getGameInstance();
    const bool isWon = instance && instance->getState() == qd::INSTANCE_WON;
    if (Node* wayOn = battle.getUILayer()->getChildByName("spineInWindow")) wayOn->setVisible(!isAnybodyLeft && !isWon);
}

void FieldViews::removeTip(qd::Id id) {
    const auto tip = tips.extract(id);
    if (tip && tip.mapped()) tip.mapped()->removeFromParent();
}

// --- Going ---

void FieldViews::fadeAway(qd::Id monster) {
    if (Enemy* view = getEnemy(monster)) view->fadeAway();
}

void FieldViews::killAllEnemies() {
    qd::GameInstance* instance = battle.getGameInstance();
    if (!instance) return;
    if (!battle.standstill().doesEndCutSceneRun()) clearAllEnemiesForEndCutScene();
    instance->cleared();
}

void FieldViews::clearAllEnemiesForEndCutScene() {
    const qd::GameAvatar* fighter = battle.getGameAvatar();
    for (const auto& view : allEnemies()) {
        const qd::GameMonster* monster = view->getGameMonster();
        if (!monster || !monster->isLive() || (fighter && monster->checkTargetCamp(fighter))) continue;
        view->killOnEmerge = !view->isActive();
        if (view->isActive()) view->die(0);
    }
}

// --- Things ---

void FieldViews::createBullet(qd::GameBullet& bullet, qd::Point2D from, float angle) {
    const Vec2 muzzle = ConvertFromGameSpaceToWorldSpace({from.x, from.y, bullet.getGamePosition().z});
    Bullet* view =
        avatar ? Bullet::create(&bullet, muzzle, battle.landscape().logicLayer(), avatar->getCurrentWeapon()) : nullptr;
    if (!view) return;
    addBullet(static_cast<int>(bullet.getId()), view);
    view->setOrientation(avatar->getOrientation());
    view->setConfig(true, angle);
    view->fly();
}

Bullet* FieldViews::getBullet(int id) { return base::seek(bullets, id); }
bool FieldViews::addBullet(int id, Bullet* view) { return bullets.emplace(id, view).second; }
bool FieldViews::removeBullet(int id) { return bullets.erase(id) > 0; }

void FieldViews::holdBullets(bool held) {
    for (const auto& [id, view] : bullets) view->onPause(held);
}

void FieldViews::destroyBullets() {
    for (const auto& [id, view] : std::exchange(bullets, {})) view->destroy();
}

LootBag* FieldViews::getLootBag(int id) { return base::seek(lootBags, id); }
bool FieldViews::addLootBag(LootBag* bag) { return lootBags.emplace(bag->getId(), bag).second; }
bool FieldViews::removeLootBag(int id) { return lootBags.erase(id) > 0; }

// An item without a look of its own lies there as its quality does.
void FieldViews::onShowDropItem(const qd::DropAt& shown) {
    const auto drop = qd::findObject<qd::GameDropItem>(shown.id);
    const qd::GameItem* item = drop ? drop->getGameItem() : nullptr;
    if (!item) return;
    const Standstill& stage = battle.standstill();
    if (stage.cutScene() && stage.doesEndCutSceneRun()) return;  // she gets it all the same
    const qd::ItemTemplate& record = *item->getTemplate();
    const auto* quality = record.resourceId ? nullptr : qd::getTemplate<qd::QualityTemplate>(record.quality);
    auto* view = quality ? make<DropItem>(shown.id, quality->resourceId, quality->animation)
                         : make<DropItem>(shown.id, record.resourceId, record.animation);
    if (!view) return;
    battle.landscape().logicLayer()->addChild(view);
    view->showItem(shown.at);
}

void FieldViews::createTriggers() {
    if (const qd::GameScene* scene = battle.getCurrentGameScene())
        for (const auto& trigger : scene->getGameTriggerList())
            triggers[trigger->getId()] = Trigger::create(trigger->getId(), battle.landscape().underLogicLayer());
}

Trigger* FieldViews::getTrigger(qd::Id id) { return base::seek(triggers, id); }

void FieldViews::resetTriggers() {
    for (const auto& [id, view] : triggers) view->reset();
}
