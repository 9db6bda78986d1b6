#include "world/monster/GameBoss.h"

#include <algorithm>

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "core/GameMessage.h"
#include "core/clock.h"
#include "world/GameWorld.h"
#include "world/events.h"

namespace qd {

namespace {

constexpr int endsWithPhase = 2;  // "type" of an effect

bool isReady(const GameSpell* spell) { return spell && spell->isCoolDown(); }
bool canCast(const GameSpell* spell, const GeneralGameObject* target) {
    return isReady(spell) && spell->canCastTo(target);
}

void cancel(uint64_t& messageId) {
    if (messageId) GameWorld::getInstance()->cancelMessage(messageId);
    messageId = 0;
}

}  // namespace

Ref<GameMonster> GameBoss::create(GameScene* scene, Id id, const MonsterRequest& request) {
    const Records records = findRecords(request);
    if (!records.logic) return {};
    auto boss = Ref<GameBoss>::adopt(new GameBoss(scene, id, records, request));
    boss->init();
    return boss;
}

GameBoss::~GameBoss() = default;

void GameBoss::init() {
    GameMonster::init();
    watchOnly(this, ev::MonsterHpChanged, [this] { on_MonsterHpChanged(); });
}

void GameBoss::onLoaded() {
    initPhase();
    loadPassiveSpells();
}

void GameBoss::initPhase() {
    phaseIndex = 0;
    buildSpellSequence();
    onSwitchSpell();
}

const MonsterPhaseTemplate* GameBoss::getCurrentPhase() const {
    return phaseIndex < static_cast<int>(tmpl->enemyPhase.size()) ? &tmpl->enemyPhase[phaseIndex] : nullptr;
}

void GameBoss::buildSpellSequence() {
    const auto* phase = getCurrentPhase();
    if (!phase) return;
    for (const auto& casting : phase->casting_table) {
        auto* spell = findGameSpell(casting.spell_tmpl_id);
        if (!spell) {
            ErrorLog("%s buildSpellSequence: spell template %d not found", getStringId().c_str(),
                     casting.spell_tmpl_id);
            continue;
        }
        spellSequence.push_back({spell, casting.duration, casting.can_skip != 0, false, 0, casting.count});
    }
    normalSpell = findGameSpell(phase->normal_spell_tmpl_id);

    float smallest = normalSpell ? normalSpell->getCastRangeX() : -1;
    for (const auto& entry : spellSequence)
        smallest = smallest < 0 ? entry.spell->getCastRangeX() : std::min(smallest, entry.spell->getCastRangeX());
    defaultCastRange = {std::max(0.f, smallest), 0};
}

void GameBoss::onSwitchSpell() {
    cancelSwitchSpellMessage();
    currentEntry = {};
    if (spellSequence.empty()) {
        nextSpell = normalSpell;  // all it has in this phase
        return refreshCastRange();
    }
    currentEntry = spellSequence.front();
    currentEntry.used = 0;
    nextSpell = currentEntry.spell;
    if (currentEntry.duration > 0) delaySwitchSpell(static_cast<int64_t>(currentEntry.duration));
    refreshCastRange();
    std::rotate(spellSequence.begin(), spellSequence.begin() + 1, spellSequence.end());
}

void GameBoss::delaySwitchSpell(int64_t delayMs) {
    switchSpellMessageId =
        GameWorld::getInstance()->enqueueMessage(SwitchSpellMessage::create(getId(), getId()), delayMs);
}

int GameBoss::handle_SwitchSpell(GameMessage*) {
    switchSpellMessageId = 0;
    onSwitchSpell();
    return 0;
}

void GameBoss::cancelSwitchSpellMessage() { cancel(switchSpellMessageId); }
void GameBoss::cancelRefreshSpellMessage() { cancel(refreshSpellMessageId); }

void GameBoss::delaySwitchSpellMessage(int64_t delayMs) {
    if (switchSpellMessageId) GameWorld::getInstance()->delayMessage(switchSpellMessageId, delayMs);
}

void GameBoss::refreshCastRange() {
    const bool hasSpell = isReady(nextSpell);
    castRange = hasSpell ? Range2D{nextSpell->getCastRangeX(), nextSpell->getCastRangeY()} : Range2D{};
    if (castRange.x <= 0) castRange.x = defaultCastRange.x;
    if (castRange.y <= 0) castRange.y = defaultCastRange.y;
}

bool GameBoss::checkSpellsCD() {
    if (GetBattleTime() <= static_cast<int64_t>(lastCastTime + tmpl->actionInterval)) return false;
    return isReady(normalSpell) || isReady(currentEntry.spell) || isReady(nextSpell);
}

// The spell that is wanted, or the other one of the pair while that one cools down.
GameSpell* GameBoss::chooseSpell(GeneralGameObject* target) const {
    if (isReady(nextSpell)) return nextSpell;
    GameSpell* other = nextSpell.get() == currentEntry.spell.get() ? normalSpell : currentEntry.spell;
    return canCast(other, target) ? other : nullptr;
}

void GameBoss::onEnter_MONSTERSTATE_ATTACK() {
    auto* target = getCurrentTarget();
    if (!nextSpell || !target || !nextSpell->canCastTo(target)) return idle();
    GameSpell* spell = chooseSpell(target);
    if (!spell) return roam();
    refreshLastCastTime();
    spell->updateLastCastTime();
    castingSpell = spell;
    const unsigned coolDown = spell->getCoolDownTime();
    spell->castTo(target);
    afterCast(spell, coolDown, target);
}

void GameBoss::afterCast(GameSpell* spell, unsigned coolDown, GeneralGameObject* target) {
    if (spell == currentEntry.spell.get()) {
        ++currentEntry.used;
        if (currentEntry.duration < 0 && currentEntry.used >= currentEntry.count) {
            cancelSwitchSpellMessage();
            delaySwitchSpell(coolDown);
        }
        if (currentEntry.fired) return;
        currentEntry.fired = true;
        if (!canCast(normalSpell, target)) return;
        nextSpell = normalSpell;
        return refreshCastRange();
    }
    if (spell == normalSpell.get()) {
        cancelRefreshSpellMessage();
        refreshSpellMessageId = GameWorld::getInstance()->enqueueMessage(RefreshSpellMessage::create(getId(), getId()),
                                                                         normalSpell->getTemplate()->cdTime);
        return;
    }
    if (canCast(currentEntry.spell, target)) {
        nextSpell = currentEntry.spell;
        return refreshCastRange();
    }
    nextSpell = !isReady(currentEntry.spell) && isReady(normalSpell) ? normalSpell : currentEntry.spell;
}

// Phases.

// Who is held, as on a lamp post, changes with the next hit after he is free.
void GameBoss::on_MonsterHpChanged() {
    if (isBeExternalControl()) return;
    const bool hasNext = phaseIndex + 1 < static_cast<int>(tmpl->enemyPhase.size());
    if (hasNext && getHpPercent() < getCurrentPhase()->hp_ratio) onSwitchPhase();
}

void GameBoss::onSwitchPhase() {
    if (isActive()) setMonsterState(MONSTERSTATE_SWITCHPHASE);
}

void GameBoss::onEnter_MONSTERSTATE_SWITCHPHASE() {
    setCollisionState(false);
    clearGameEffectByType(endsWithPhase);
    const auto* phase = getCurrentPhase();
    if (auto* spell = phase ? findGameSpell(phase->trigger_spell_tmpl_id) : nullptr) {
        castingSpell = spell;
        spell->castTo(getCurrentTarget());
    }
    emit(*this, ev::BossChangPhase, phaseIndex);
}

void GameBoss::onExit_MONSTERSTATE_SWITCHPHASE() {
    ++phaseIndex;
    nextSpell = nullptr;
    clearSpellSequence();
    buildSpellSequence();
    onSwitchSpell();
    setCollisionState(true);
}

}  // namespace qd
