#include "Classes/Object/Spell/Falling/IceCage.h"

#include <cmath>

#include "Classes/Template/MonsterSequence.h"

IceCage* IceCage::create(qd::GameSpell* spell, qd::Id targetId, AnimationObject*) {
    return make<IceCage>(spell, targetId);
}

IceCage::IceCage(qd::GameSpell* spell, qd::Id targetId)
    : SpellNode(spell), bossId(cast.casterId()), targetId(targetId) {}

void IceCage::run() {
    const qd::GeneralGameObject* target = activeFighter(targetId);
    if (!target) return endAfter(0);  // its creator has yet to set the boss casting
    centre = {target->getGamePosition().x, 0, target->getGamePosition().z};
    takeAlong(addLoopingPiece(cast, groundLayer(), cast.whole("cageResourceId"), cast.text("circleAnimation"),
                              ConvertFromGameSpaceToWorldSpace(centre)))
        ->setReach(cast.number("radius"));
    const int cones = cast.count("coneNum");
    const float interval = cast.seconds("coneInterval");
    for (int i = 0; i < cones; ++i)
        after(i * interval, [this, degrees = i * (360 / cones)] { raiseConeMonster(degrees); });
    after((2 * cones - 1) * interval, [this] { dropCone(); });
}

void IceCage::raiseConeMonster(float degrees) {
    qd::MonsterSequence row;
    row.monsterTmplId = cast.whole("coneMonsterId");
    row.emergeMode = cast.text("coneEmergeMode");
    const float radians = qd::degreesToRadians(degrees);
    const Vec2 place = groundOf(centre) + Vec2(std::cos(radians), std::sin(radians)) * cast.number("radius");
    if (const qd::Id id = spawnBeside(bossId, row, place)) coneMonsters.push_back(id);
}

void IceCage::dropCone() {
    ConeObject* cone = ConeObject::create(cast.whole("cageResourceId"), fighterLayer(), cast.getSpell());
    cone->startAni = cast.text("attackStart");
    cone->loopAni = cast.text("attackLoop");
    cone->endAni = cast.text("attackEnd");
    cone->radius = cast.number("radius");
    cone->downSpeed = cast.number("downSpeed");
    cone->toHeight = cast.number("toHeight");
    cone->formHeight = cast.number("formHeight");
    cone->cage = this;
    cone->setGamePosition(centre);
    cone->run();
}

void IceCage::onConeOver(bool, const qd::Fighters& caught) {
    if (const auto freeze = cast.findWhole("controlEffectInfoId"))
        for (const auto& fighter : caught)
            if (fighter->isActive()) cast.putBuff(*freeze, *fighter);
    destroy();
}

void IceCage::tidy() {
    constexpr int shattered = 3;
    for (const qd::Id id : coneMonsters) dismissMonster(id, shattered);
    keepCasting(bossId, false);
}

ConeObject* ConeObject::create(int skeletonId, Node* layer, qd::GameSpell* spell) {
    auto* cone = make<ConeObject>(skeletonId, spell);
    cone->layer = layer;
    return cone;
}

void ConeObject::hangAt(float height) { setGamePosition({getGamePosition3D().x, height, getGamePosition3D().z}); }

void ConeObject::run() {
    hangAt(formHeight);
    setReach(radius);
    addTo(layer);
    if (!start(startAni)) fall();
}

void ConeObject::fall() {
    phase = falling;
    start(loopAni, true);
}

void ConeObject::onFinished(const std::string&, int) {
    if (phase == forming) fall();
    if (phase == landed) destroy();
}

void ConeObject::advance(float dt) {
    if (phase != falling) return;
    const float height = getGamePosition3D().y - dt * downSpeed;
    if (height > toHeight + 100 && downSpeed > 0) return hangAt(height);
    phase = landed;
    hangAt(toHeight);
    const qd::Fighters hit = cast.enemiesAround(getGamePosition3D(), radius);
    cast.actOn(hit);
    if (cage) cage->onConeOver(!hit.empty(), hit);
    startOrEnd(endAni);
}
