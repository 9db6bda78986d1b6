#include "rules/fighting/shots.h"

#include "Classes/Template/WeaponTemplate.h"
#include "core/random.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/battle_view.h"
#include "world/combat/GameBullet.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/strategies.h"

namespace qd {

namespace {

// Where a bullet appears for the eye, and where it starts to fly.
struct Muzzle {
    Point2D from;
    GamePosition start;
};

Muzzle muzzleOf(const GeneralGameObject& holder, const GameWeapon& weapon, const Point2D& lane = {}) {
    auto* view = BattleView::running()->view(holder.getId());
    const Point2D bone = view ? view->bone("attachGunpoint") : Point2D{};
    const Point2D gun = weapon.getGunPoint();
    const GamePosition& feet = holder.getGamePosition();
    const Point2D from{feet.x + bone.x + lane.x, feet.y + bone.y + lane.y};
    return {from, {from.x + gun.x, from.y + gun.y, feet.z}};
}

// The bullet's box begins at its shooter, so that nobody is too near to be hit.
void shoot(GeneralGameObject& holder, GameWeapon& weapon, const ShootSection* section, const Muzzle& muzzle,
           float angle) {
    auto* world = GameWorld::getInstance();
    GameScene* scene = holder.getScene();
    const auto bullet = scene ? world->createGameBullet(world->newId(ObjectKind::Bullet), &weapon, section) : nullptr;
    if (!bullet) return;
    const auto& record = *weapon.getTemplate();
    bullet->setShooter(&holder);
    bullet->setOrientation(holder.getOrientation());
    bullet->mass = record.bulletMass;
    bullet->camp = holder.camp;
    bullet->setScene(scene);
    bullet->setOriginalGamePosition(muzzle.start);
    bullet->setBoxSize({float(record.sizeX), float(record.sizeY), float(record.sizeZ)});
    const float ahead = holder.getOrientation() == -1 ? -record.sizeX / 2.f : record.sizeX / 2.f;
    bullet->setBoxPosition({ahead + holder.getGamePosition().x - muzzle.start.x, record.sizeZ / 2.f});
    bullet->setConfig(weapon.getBulletRange(), true, angle);
    scene->addGameBullet(bullet);
    constexpr int bulletsRun = 1;
    if (scene->getInstance() && scene->getInstance()->getPauseLevel() > bulletsRun) bullet->pause();
    BattleView::running()->createBullet(*bullet, weapon, muzzle.from, angle);
}

void endVolley(GameWeapon& weapon) {
    BattleView::running()->volley(weapon, false);
    const std::string& sound = weapon.getTemplate()->fireSound;
    if (!sound.empty()) emit(weapon, ev::PlayEffectAudio, std::string(sound));
}

float scatter(const GameWeapon& weapon) { return float(2 * frandom() - 1) * weapon.getScatteringAngle(); }

// All at once, each a little astray.
struct NormalMakeLogic : BulletMakeLogic {
    void makeBullet(GameWeapon* weapon, const ShootSection* section) const override {
        GeneralGameObject* holder = weapon->getHolder();
        if (!BattleView::running() || !holder) return;
        BattleView::running()->volley(*weapon, true);
        const int count = weapon->getBallNumber() * weapon->getTemplate()->bulletNeed;
        for (int i = 0; i < count; ++i)
            shoot(*holder, *weapon, section, nextMuzzle(*holder, *weapon), scatter(*weapon));
        endVolley(*weapon);
    }

 private:
    virtual Muzzle nextMuzzle(const GeneralGameObject& holder, GameWeapon& weapon) const {
        return muzzleOf(holder, weapon);
    }
};

// The same from three lanes in turn.
struct MachineGunMakeLogic : NormalMakeLogic {
    Muzzle nextMuzzle(const GeneralGameObject& holder, GameWeapon& weapon) const override {
        constexpr int lanes = 3, laneHeight = 25, wrap = 2000;
        if (weapon.shotCounter > wrap) weapon.shotCounter -= wrap;
        const int lane = weapon.shotCounter++ % lanes;
        const Point2D gun = weapon.getGunPoint();
        return muzzleOf(holder, weapon, {gun.x, -2 * gun.y + lane * laneHeight});
    }
};

// A fan.
struct SectorMakeLogic : BulletMakeLogic {
    void makeBullet(GameWeapon* weapon, const ShootSection* section) const override {
        GeneralGameObject* holder = weapon->getHolder();
        if (!BattleView::running() || !holder || !section) return;
        weapon->setScatteringAngle(0);
        int count = weapon->getTemplate()->bulletNeed * section->bulletRatio;
        const int step = count > 1 ? section->sectorAngle / (count - 1) : 0;
        int spread = count > 1 ? section->sectorAngle : 0;
        if (const int wanted = weapon->getFireBulletCount(); wanted > 0) {
            weapon->setFireBulletCount(0);
            count = wanted;
            spread = (wanted - 1) * step;
        }
        for (int i = 0; i < count; ++i)
            shoot(*holder, *weapon, section, muzzleOf(*holder, *weapon), spread / 2.f - i * step);
        endVolley(*weapon);
    }
};

// One after the other along one line, also when the shooter moves on.
struct DotLineMakeLogic : BulletMakeLogic {
    void makeBullet(GameWeapon* weapon, const ShootSection* section) const override {
        const GeneralGameObject* holder = weapon->getHolder();
        if (!BattleView::running() || !holder || !section) return;
        BattleView::running()->volley(*weapon, true);
        weapon->setScatteringAngle(0);
        const int count = weapon->getTemplate()->bulletNeed * section->bulletRatio;
        shootNext(holder->getId(), weapon->getId(), section, muzzleOf(*holder, *weapon), count);
    }

 private:
    static void shootNext(Id holderId, Id weaponId, const ShootSection* section, const Muzzle& muzzle, int left) {
        const auto holder = findObject<GeneralGameObject>(holderId);
        const auto weapon = findObject<GameWeapon>(weaponId);
        if (!holder || !weapon || !BattleView::running()) return;
        shoot(*holder, *weapon, section, muzzle, 0);
        if (left <= 1) return endVolley(*weapon);
        GameWorld::getInstance()->callLater(section->interval,
                                            [=] { shootNext(holderId, weaponId, section, muzzle, left - 1); });
    }
};

void makeBullets(GameWeapon& weapon, const std::string& logicName, const ShootSection* section) {
    if (const auto* logic = findStrategy<BulletMakeLogic>(logicName, "weapon", weapon.getTmplId()))
        logic->makeBullet(&weapon, section);
}

// The section of a bow: by how long it was drawn, or the one an effect chose.
const ShootSection* bowSection(GameWeapon& weapon) {
    const auto* holder = weapon.getHolder();
    const int chosen = holder ? static_cast<int>(holder->getNumber("shootSection")) : 0;
    if (const auto* section = weapon.getCurrentSection(chosen)) return section;
    const auto& sections = weapon.getTemplate()->shootSections;
    return !sections.empty() && weapon.getFireBulletCount() > 0 ? &sections.back() : nullptr;
}

}  // namespace

void makeShot(GameWeapon& weapon) {
    const ShootSection* section = nullptr;
    switch (weapon.getTemplate()->weaponType) {
        case WEAPON_SNIPER_RIFLE:
            section = weapon.getCurrentSection(0);
            if (section) makeBullets(weapon, section->makeLogic, section);
            return;
        case WEAPON_BOW:
            section = bowSection(weapon);
            return makeBullets(weapon, section ? section->makeLogic : "NormalMakeLogic", section);
        case WEAPON_MACHINE_GUN:
            return makeBullets(weapon, "MachineGunMakeLogic", nullptr);
        default:
            return makeBullets(weapon, "NormalMakeLogic", nullptr);
    }
}

void registerBulletMakeLogics() {
    auto& makers = Strategies<BulletMakeLogic>::getInstance();
    makers.add<NormalMakeLogic>("NormalMakeLogic");
    makers.add<MachineGunMakeLogic>("MachineGunMakeLogic");
    makers.add<SectorMakeLogic>("SectorMakeLogic");
    makers.add<DotLineMakeLogic>("DotLineMakeLogic");
}

}  // namespace qd
