// The race: the hero runs by himself over a track that is laid ahead of him, and scores with all that he knocks over.
#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "core/random.h"
#include "rules/modes/game_modes.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

namespace qd {

namespace {

constexpr int kickedAway = 6;       // a type of death
constexpr float outOfSight = 2000;  // behind the hero; wider than the window

// Whether it is the first time in this run.
bool reach(GameInstance& instance, const char* mark) {
    // Reads the mark, sets it and reports whether it was missing. The marks lie in the instance's
    // logic cache, so they belong to one run and not to the shared strategy object.
    const bool before = instance.getLogicCacheParam(mark).getBoolValue();
    instance.setLogicCacheParam(mark, true);
    return !before;
}

// Clears racingVelocity, which the start of the run sets, so that the hero goes on with the plain
// velocity given here. The y of factors is the factor for z, the depth of the track.
void setPace(GameAvatar& avatar, Point2D velocity, Point2D factors) {
    avatar.racingVelocity = {};
    avatar.setVelocity(velocity);
    avatar.velocityFactorX = factors.x;
    avatar.velocityFactorZ = factors.y;
}

// Look and size come from the avatar's template and not from values saved in onInit. A second call
// therefore changes nothing, and both runOut and onAvatarExit may make it.
void takeOffRacingGear(GameAvatar& avatar) {
    const AvatarTemplate& own = *avatar.getTemplate();
    avatar.setAppearanceId(own.defaultResourceId);
    avatar.setBlockSize({float(own.blockSizeX), float(own.blockSizeY), float(own.blockSizeZ)});
}

void checkCollisions(const GameAvatar& avatar, GameInstance& instance, const GameScene& scene) {
    // Collisions are judged on the ground, in x and z; height plays no part.
    const auto ground = [](const GeneralGameObject& one) {
        return Point2D{one.getGamePosition().x, one.getGamePosition().z};
    };
    const auto block = [](const GeneralGameObject& one) { return Range2D{one.getBlockSize().x, one.getBlockSize().z}; };
    for (const auto& monster : scene.getGameMonsterList()) {
        if (!monster->isActive()) continue;
        // Monsters left far behind are cleared away without a score: with the hero at 5000, one at
        // 2900 goes, because it lies below 3000. It gets no death type and no RacingMonsterDie is
        // sent, unlike one that is hit.
        if (monster->getGamePosition().x < avatar.getGamePosition().x - outOfSight) {
            monster->setGamePosition(GameAvatar::noPosition);
            monster->setMonsterState(MONSTERSTATE_DEATH);
        } else if (GameScene::checkBlock(ground(avatar), block(avatar), ground(*monster), block(*monster))) {
            monster->setDeathType(kickedAway);
            monster->setMonsterState(MONSTERSTATE_DEATH);
            emit(instance, ev::RacingMonsterDie, 1);
        }
    }
}

// One of the stretches that aren't in use, if it ends before the finish.
void laySection(GameAvatar& avatar, GameScene& scene) {
    // The new stretch begins where the furthest one ends, whatever the order of the list.
    float end = 0;
    for (const auto& section : scene.getGameSectionList()) end = std::max(end, section->getRight());
    // A copy, so that the rows struck out below stay in the scene's template.
    auto spare = scene.getTemplate()->sections;
    std::erase_if(spare, [&](const auto& row) { return scene.getGameSectionByTmplId(row->sectionId); });
    if (spare.empty()) return;
    const auto& row = spare[random_between(0, int(spare.size()) - 1)];
    // With the track laid to 9000 and a finish at 10000, a stretch of 1500 would end at 10500, so
    // nothing is laid. There is no second draw in this call.
    if (end + row->right > avatar.racingDistance) return;

    auto* world = GameWorld::getInstance();
    const auto section = GameSection::create(world->newId(ObjectKind::Section), row, &scene);
    world->addGameObject(section);
    // Set before onEnter and onInit, so that both already find the section at its place on the
    // track.
    section->xOffset = end;
    scene.addGameSection(section);
    section->onEnter(&avatar);
    section->onInit();
}

void checkSections(GameAvatar& avatar, GameScene& scene) {
    for (const auto& section : scene.getGameSectionList()) {
        // A section is done when its right edge lies behind the hero; on the very edge it still
        // counts as in use.
        if (section->getRight() >= avatar.getGamePosition().x) continue;
        section->onRacingOver();
        section->onDestroy();
        GameWorld::getInstance()->removeGameObject(section->getId());
        scene.getInstance()->sectionFinished(section->getSectionId());
        // Leaves the loop at once, because laySection adds to the list that is being walked. At
        // most one section is replaced in a call; a second one that has been passed waits for the
        // next update.
        return laySection(avatar, scene);
    }
}

// The methods are const and keep nothing in the object: the state of a run lies in the avatar's
// racing fields and in the marks of reach. onInit sets up hero and track, onAvatarEnter the view,
// and updateAtatarPoition drives the race until runOut takes over at the finish.
struct RacingInstanceLogic : StageMode {
    void onInit(GameAvatar* avatar, GameInstance* instance) const override {
        // A missing parameter gives the second argument, so a stage need name just what differs:
        // the factors stay 1 and the block keeps its present size.
        const auto real = [&](const char* name, float otherwise) {
            const AnyValue& value = instance->getLogicParam(name);
            return value.isNull() ? otherwise : value.getFloatValue();
        };
        const GamePosition block = avatar->getBlockSize();
        avatar->racingSpeed = real("racingSpeed", 0);
        avatar->racingDistance = real("distance", 0);
        avatar->velocityFactorX = real("speedGainX", 1);
        avatar->velocityFactorZ = real("speedGainY", 1);
        avatar->setAppearanceId(instance->getLogicParam("appearanceId", int(avatar->getAppearanceId())));
        avatar->setBlockSize({real("blockSizeX", block.x), real("blockSizeY", block.y), real("blockSizeZ", block.z)});

        const GameScene* scene = instance->getCurrentScene();
        // Without a scene the hero still has his racing values, but no track is laid.
        if (!scene) return;
        // The sections are strung end to end. getRight is read after xOffset is set, so from an
        // offset of 0 two sections of 1000 and 800 start at 0 and 1000, and a third at 1800.
        float offset = real("offset", 0);
        for (const auto& section : scene->getGameSectionList()) {
            section->xOffset = offset;
            section->onEnter(avatar);
            offset = section->getRight();
        }
    }

    bool onAvatarEnter(GameAvatar* avatar, GameInstance* instance) const override {
        // Without a running view the brand, triggers and entering velocity are left out, but the
        // race still starts.
        if (auto* view = BattleView::running()) {
            view->initRacingScene(avatar->racingDistance);
            view->createTriggers();
            view->createRacing();
            view->initEnteringVelocity({float(instance->getTemplate()->endX), float(instance->getTemplate()->startY)});
            view->createOverBrand(instance->getLogicParam("brandX").getFloatValue(),
                                  instance->getLogicParam("brandY").getFloatValue(),
                                  instance->getLogicParam("brandName").getStringValue());
            avatar->unboundedRight = view->unboundedRight();
        }
        startFresh(*avatar);
        return true;
    }

    void updateAtatarPoition(GameAvatar* avatar, GameInstance* instance) const override {
        GameScene* scene = instance->getCurrentScene();
        const float x = avatar->getGamePosition().x;
        if (!scene) return;
        // The finish is tested first, so beyond it nothing is knocked over and no section is
        // replaced any more.
        if (x >= avatar->racingDistance) return runOut(*avatar, *instance);
        // The hero's own run begins once, when he has passed endX. The comparison must stand
        // before reach, or the mark would be used up on the first update.
        if (x > instance->getTemplate()->endX && reach(*instance, "started")) avatar->racingVelocity = {1, 0};
        checkCollisions(*avatar, *instance, *scene);
        checkSections(*avatar, *scene);
    }

    void onMilestoneEnd(GameInstance* instance) const override {
        // Called for its mark alone. runOut reads "won" later, when the hero has left the window,
        // and shows the win then.
        reach(*instance, "won");
        if (auto* view = BattleView::running()) view->runRacingEndAction();
        instance->finish(INSTANCE_WON);
    }

    bool onAvatarExit(GameAvatar* avatar, GameInstance*) const override {
        // runOut takes control away at the finish, so it is given back here. The gear is taken off
        // here too, for a race that was left before its end.
        if (auto* view = BattleView::running()) view->enableControl(true);
        takeOffRacingGear(*avatar);
        avatar->setTurnable(true);
        return true;
    }

    void onMoveCamera(GameInstance* instance, float seconds) const override {
        auto* view = BattleView::running();
        // The camera stands still while control is off. That lets the hero run out of the window
        // after the finish, which runOut waits for.
        if (view && view->isEnableControl()) StageMode::onMoveCamera(instance, seconds);
    }

    int getInstanceLogicType() const override { return RUN_RACE; }

 private:
    // At the finish the points decide; the result waits until the hero has left the window.
    static void runOut(GameAvatar& avatar, GameInstance& instance) {
        auto* view = BattleView::running();
        // The points and the edge of the window both come from the view, so without one there is
        // nothing to decide.
        if (!view) return;
        // The first update past the finish hands in the points, takes control away and sends the
        // hero on at a steady pace. Later updates find the mark set and go on to the test below.
        if (reach(instance, "finish")) {
            emit(instance, ev::RacingPoint, view->getRacingPoint());
            view->enableControl(false);
            setPace(avatar, {2, 0}, {2, 1});
        } else if (avatar.getGamePosition().x - avatar.getBlockSize().x > view->visibleX().y &&
                   reach(instance, "gone")) {
            // His whole block is past the window's right edge: with the edge at 1000 and a block
            // of 80, from beyond 1080. The "gone" mark keeps this to one time.
            avatar.stand();
            setPace(avatar, {}, {1, 1});
            takeOffRacingGear(avatar);
            if (instance.getLogicCacheParam("won").getBoolValue()) view->showWin();
        }
    }
};

}  // namespace

// The string is the key of the strategy, apart from the name of the struct; renaming the one
// doesn't change the other.
void registerRacingMode() { Strategies<InstanceLogic>::getInstance().add<RacingInstanceLogic>("RacingInstanceLogic"); }

}  // namespace qd
