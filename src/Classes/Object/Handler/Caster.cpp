#include "Classes/Object/Handler/Caster.h"

#include <algorithm>

#include "Classes/Object/Shot/SpellThrowObject.h"
#include "Classes/Object/Spell/Falling/GroundAttackWarning.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Utils/UITools.h"
#include "core/random.h"
#include "world/GameWorld.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace {

qd::GeneralGameObject* ifActive(qd::GeneralGameObject* fighter) {
    return fighter && fighter->isActive() ? fighter : nullptr;
}

}  // namespace

std::optional<Caster> Caster::of(AnimationObject& view, qd::GameSpell* spell) {
    qd::GeneralGameObject* self = spell ? spell->getOwner() : nullptr;
    BattleField* field = BattleField::running;
    if (!self || !self->getScene() || !field) return {};
    Node* logic = field->landscape().logicLayer();
    Node* under = field->landscape().underLogicLayer();
    if (!logic || !under) return {};
    return Caster{Cast(spell), view, *self, *spell, *self->getScene(), *field, *logic, *under};
}

float Caster::positive(const char* key) const {
    if (number(key, 1) <= 0) complain(std::string("\"") + key + "\" is not positive");
    return number(key, 1) > 0 ? number(key, 1) : 1;
}

// --- Memory ---

void Caster::forget(std::initializer_list<const char*> names) const {
    for (const char* name : names) spell.removeVariable(name);
}

void Caster::rememberPlace(const PlaceNames& names, const qd::GamePosition& place) const {
    remember(names[0], place.x);
    remember(names[1], place.y);
    remember(names[2], place.z);
}

qd::GamePosition Caster::recallPlace(const PlaceNames& names) const {
    return {recall(names[0]).getFloatValue(), recall(names[1]).getFloatValue(), recall(names[2]).getFloatValue()};
}

float Caster::countDown() const {
    constexpr double oneFrame = 1. / 60;  // so that an empty animation ends too
    const TrackEntry* entry = view.getState()->getCurrent(0);
    if (!entry) return -1;
    constexpr double longest = 20;  // whatever the row says
    const double left = std::min(recall("duration").getDoubleValue(), longest) -
                        std::max(oneFrame, base::ratio(entry->endTime, entry->timeScale));
    remember("duration", left);
    return left;
}

// --- Places ---

qd::GamePosition Caster::ground(const std::string& bone) const {
    const Vec2 at = view.getBonePosition(bone);
    return {at.x, at.y - view.getY(), position().z};
}

qd::GamePosition Caster::middleOfScreen() const {
    return {(land.getSceneLeftX() + land.getSceneRightX()) / 2, 0, middleDepth()};
}

qd::GamePosition Caster::randomFreePlace() const {
    constexpr int attempts = 20;
    qd::GamePosition place;
    for (int i = 0; i < attempts; ++i) {
        place.x = qd::random_between(land.getSceneLeftX() + 5, land.getSceneRightX() - 10);
        place.z = qd::random_between(scene.getGroudDown(), scene.getGroudUp());
        if (scene.checkMovable({place.x, place.z}, 0)) break;
    }
    return place;
}

// --- Others ---

qd::GeneralGameObject* Caster::target() const { return ifActive(self.getCurrentTarget()); }

qd::GeneralGameObject* Caster::defaultTarget() const { return ifActive(self.getDefaultTarget()); }

qd::Fighters Caster::enemiesAhead(const qd::GamePosition& from, float length, float halfDepth) const {
    return qd::enemiesInRectangle(self, facing() == -1 ? from.x - length : from.x, from.z - halfDepth, length,
                                  2 * halfDepth);
}

qd::Fighters Caster::enemiesInReach() const {
    return enemiesAhead(position(), spell.getCastRangeX(), spell.getCastRangeY());
}

// --- Effects ---

qd::GameEffect* Caster::castEffect(const char* key, qd::GeneralGameObject& on) const {
    return qd::castAndRegister(qd::newEffect(whole(key), &self), &on);
}

qd::GameEffect* Caster::castBuff(const char* key, qd::GeneralGameObject& on) const {
    return qd::castAndRegister(qd::newBuff(whole(key), &self), &on);
}

void Caster::endEffect(const char* variable) const {
    const auto effect = qd::named<qd::GameEffect>(spell, variable);
    forget({variable});
    if (effect) qd::end(*effect);
}

// --- Things ---

Ref<qd::GameSpellThrowObject> Caster::newThrowObject(const char* key) const {
    const int tmplId = whole(key);
    return tmplId > 0 ? qd::GameWorld::getInstance()->createGameSpellThrowObject(tmplId, &spell) : nullptr;
}

SpellThrowObject* Caster::release(qd::GameSpellThrowObject& object, bool turning) const {
    qd::GameWorld::getInstance()->addGameObject(&object);
    object.setScene(&scene);  // its rule reads where it starts
    auto* thrown = SpellThrowObject::create(&object, &logic);
    thrown->turnAlongPath = turning;
    logic.addChild(thrown);
    return thrown;
}

SpellThrowObject* Caster::throwObject(const std::string& bone, float angle, bool turning) const {
    const auto object = newThrowObject();
    if (!object) return nullptr;
    object->initParam(ground(bone), facing(), angle);
    return release(*object, turning);
}

SpellObject* Caster::show(Node& parent, int skeletonId, const std::string& animation, Vec2 at, int z) const {
    SpellObject* shown = addLoopingPiece(*this, &parent, skeletonId, animation, at);
    shown->setLocalZOrder(z);
    return shown;
}

void Caster::warnOnGround(const std::string& name) const {
    auto* warning = GroundAttackWarning::create(whole("warningResourceId"));
    warning->setName(name);
    warning->setAnimation(0, text("warningAnimation"), true);
    warning->setScale(base::ratio(number("radius"), number("warningRadius")));
    warning->setOwner(self.getId());
    warning->setGamePosition(position());
    under.addChild(warning);
}

void Caster::stopGroundWarning() const { raise(ev::groundAttackWarningStop, self.getId()); }
void Caster::stopControlManagers() const { raise(ev::ObjectControlManagerStop, self.getId()); }

// --- Later ---

Fn<> Caster::bound(Fn<const Caster&> step) const {
    return [view = Weak<AnimationObject>(&view), spellId = spell.getId(), step] {
        const auto caster = view ? of(*view, qd::findObject<qd::GameSpell>(spellId)) : std::nullopt;
        if (caster) step(*caster);
    };
}

SpellObject* Caster::flash(Fn<const Caster&, SpellObject&> step) const {
    SpellObject* light = addLoopingPiece(*this, &logic, whole("flashResId"), "stand", view.getPosition());
    const Fn<> goOn = bound([light, step](const Caster& caster) { step(caster, *light); });
    light->whenFinished = [light, goOn, id = self.getId()](const std::string&) {
        activeFighter(id) ? goOn() : light->destroy();
    };
    if (light->hasAnimation("stand")) return light;
    light->destroy();
    return nullptr;
}

void Caster::series(int steps, std::function<float(int)> pause, Fn<const Caster&, int> step) const {
    std::vector<Action> actions;
    for (int i = 0; i < steps; ++i) {
        actions.push_back(delay(pause(i)));
        actions.push_back(later([step, i](const Caster& caster) { step(caster, i); }));
    }
    actions.push_back(removeSelf());
    auto* carrier = make<ControlNode>();
    logic.addChild(carrier);
    carrier->runAction(sequence(actions));
}

void Caster::series(int steps, float interval, Fn<const Caster&, int> step) const {
    series(steps, [interval](int i) { return i == 0 ? 0 : interval; }, std::move(step));
}
