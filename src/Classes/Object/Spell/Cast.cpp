#include "Classes/Object/Spell/Cast.h"

#include <algorithm>

#include "Classes/Object/Spell/field.h"
#include "Classes/Template/EffectTemplate.h"
#include "rules/effects/effect_rules.h"
#include "world/GameWorld.h"
#include "world/strategies.h"

using namespace engine;

namespace {

constexpr float largestNumber = 1e6f;
constexpr int mostThings = 100;
constexpr float longestSeconds = 20;

template <class Number>
Number within(const Cast& cast, const char* key, Number value, Number low, Number high) {
    if (value < low || value > high) cast.complain(std::string("\"") + key + "\" is out of range");
    return std::clamp(value, low, high);
}

bool isGiven(const Cast& cast, const char* key) {
    if (cast.param(key).isNull()) cast.complain(std::string("\"") + key + "\" is missing");
    return !cast.param(key).isNull();
}

}  // namespace

AnimationObject* Cast::casterView() const { return viewOfFighter(casterId()); }

void Cast::complain(const std::string& what) const {
    const std::string line = (spell ? "spell " + std::to_string(spell->getTmplId()) : "spell object") + ": " + what;
    logOnce(line, "%s", line.c_str());
}

float Cast::number(const char* key, float otherwise) const {
    return isGiven(*this, key) ? within(*this, key, param(key).getFloatValue(), -largestNumber, largestNumber)
                               : otherwise;
}

int Cast::whole(const char* key, int otherwise) const {
    return isGiven(*this, key) ? param(key).getIntValue() : otherwise;
}

int Cast::count(const char* key) const { return within(*this, key, whole(key), 0, mostThings); }

float Cast::seconds(const char* key) const {
    return isGiven(*this, key) ? within(*this, key, param(key).getFloatValue(), 0.f, longestSeconds) : 0;
}

std::string Cast::text(const char* key, const std::string& otherwise) const {
    return isGiven(*this, key) ? param(key).getStringValue() : otherwise;
}

std::optional<int> Cast::findWhole(const char* key) const {
    return param(key).valueType() == qd::value_t::Int ? std::optional(whole(key)) : std::nullopt;
}

std::optional<float> Cast::findReal(const char* key) const {
    return param(key).valueType() == qd::value_t::Double ? std::optional(number(key)) : std::nullopt;
}

qd::Fighters Cast::enemies() const { return caster() ? qd::enemiesOf(*caster()) : qd::Fighters{}; }

qd::Fighters Cast::enemiesAround(const qd::GamePosition& centre, float radius) const {
    return caster() && radius >= 0 ? qd::enemiesInCircle(*caster(), centre, radius) : qd::Fighters{};
}

qd::Fighters Cast::enemiesIn(const Rect& ground) const {
    return caster() ? qd::enemiesInRectangle(*caster(), ground.x, ground.y, ground.width, ground.height)
                    : qd::Fighters{};
}

void Cast::strike(const qd::Fighters& targets, const Tuning& tune) const {
    for (const auto& target : targets) {
        if (!caster()) return;
        qd::BattleAttack* attack = step ? qd::newAttack(*step, *target) : new qd::SpellAttack(spell, target);
        if (!attack) return;
        if (tune) tune(*attack);
        qd::post(attack);
    }
}

void Cast::actOn(qd::GeneralGameObject* target) const {
    if (caster()) step ? spell->actOn(target, step) : spell->actOn(target);
}

void Cast::actOn(const qd::Fighters& targets) const {
    for (const auto& target : targets) actOn(target.get());
}

void Cast::actAt(const qd::GamePosition& place) const {
    if (!spell) return;
    const std::pair<const char*, float> coordinates[] = {{"x", place.x}, {"y", place.y}, {"z", place.z}};
    for (const auto& [name, value] : coordinates) spell->setVariable(name, value);
    actOn(nullptr);
    for (const auto& [name, value] : coordinates) spell->removeVariable(name);
}

qd::Id Cast::putEffect(int tmplId, qd::GeneralGameObject& on, const Variables& variables) const {
    return caster() && tmplId > 0 ? putOn(on, qd::newEffect(tmplId, caster()), variables) : 0;
}

qd::Id Cast::putBuff(int effectInfoId, qd::GeneralGameObject& on, const Variables& variables) const {
    return effectInfoId > 0 ? putOn(on, qd::newBuff(effectInfoId, caster()), variables) : 0;
}

void Cast::putBuffOnce(int effectInfoId, qd::GeneralGameObject& on) const {
    const auto* info = qd::getTemplate<qd::EffectInfoTemplate>(effectInfoId);
    if (!info) return complain("there is no effect info " + std::to_string(effectInfoId));
    const auto isThatOne = [info](const auto& effect) { return effect->getTmplId() == unsigned(info->effectId); };
    if (std::ranges::none_of(on.getGameEffectList(), isThatOne)) putBuff(effectInfoId, on);
}

void Cast::dropStep() {
    constexpr int worldAndThis = 2;
    if (step && step->refCount() == worldAndThis) qd::GameObjectManager::getInstance()->removeGameObject(step->getId());
    step = nullptr;
}

qd::Id putOn(qd::GeneralGameObject& fighter, qd::GameEffect* effect, const Cast::Variables& variables) {
    if (!effect) return 0;
    for (const auto& [name, value] : variables) effect->setVariable(name, value);
    return qd::apply(effect, fighter) ? effect->getId() : 0;
}

void cancelEffect(qd::Id effectId) {
    if (const auto effect = qd::findObject<qd::GameEffect>(effectId)) qd::end(*effect);
}
