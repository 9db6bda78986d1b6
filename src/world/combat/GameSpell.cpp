/*
 * Keeps a spell's charges, its cooldown clock and its growth in levels, and passes casting on to
 * the rule chosen in create. A spent charge queues a delayed message to the spell itself;
 * handle_repower gives one charge back and queues the next until the count is full, while
 * rePowerMessageId shows that one is under way. Readiness is judged apart from the charges, by
 * lastCastTime in battle time, which resume pushes forward by the length of a pause. Prices and
 * level caps come from the owner's record through findGrowth, so they need a living owner.
 */
#include "world/combat/GameSpell.h"

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/prices.h"
#include "account/upgrade.h"
#include "core/GameMessage.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace qd {

Ref<GameSpell> GameSpell::create(Id id, uint32_t tmplId, GeneralGameObject* owner) {
    const auto* tmpl = qd::getTemplate<SpellTemplate>(tmplId);
    if (!owner || !tmpl) return {};
    const auto* logic = findStrategy<SpellLogic>(tmpl->logicType, "spell", tmplId);
    if (!logic) return {};
    auto spell = Ref<GameSpell>::adopt(new GameSpell(id, tmpl, logic, owner));
    spell->setEventContainer(Platform::getInstance()->createEventContainer());
    return spell;
}

GameSpell::GameSpell(Id id, const SpellTemplate* tmpl, const SpellLogic* logic, GeneralGameObject* owner)
    : GameObject(id), tmpl(tmpl), logic(logic), owner(owner), powerCount(tmpl->rePowerCount) {
    if (isTracing()) TraceLog("GameSpell::GameSpell(), this=%p", static_cast<void*>(this));
}

GameSpell::~GameSpell() {
    if (isTracing()) TraceLog("GameSpell::~GameSpell(), this=%p", static_cast<void*>(this));
    onUnloaded();
}

void GameSpell::onClean() { owner = nullptr; }

uint32_t GameSpell::getTmplId() const { return tmpl->tmplId; }
uint8_t GameSpell::getSpellType() const { return tmpl->type; }
const AnyValue& GameSpell::getParam(const std::string& name) const { return tmpl->getParam(name); }
float GameSpell::getCastRangeX() const { return tmpl->castRangeXMax; }
float GameSpell::getCastRangeXMin() const { return tmpl->castRangeXMin; }
float GameSpell::getCastRangeY() const { return tmpl->castRangeY; }
bool GameSpell::isInitiativeSpell() const { return !tmpl->isNoInitiative; }
bool GameSpell::isPublic() const { return tmpl->isPublic; }
int GameSpell::getRepowerCountMax() const { return tmpl->rePowerCount; }

bool GameSpell::canCastTo(const GeneralGameObject* target) const { return logic->canCastTo(target, this); }
bool GameSpell::castTo(GeneralGameObject* target) { return logic->castTo(target, this); }
void GameSpell::actOn(GeneralGameObject* target) { logic->actOn(target, this); }
void GameSpell::actOn(GeneralGameObject* target, GameAction* action) { logic->actOn(target, action, this); }
void GameSpell::onUnloaded() { logic->onUnloaded(this); }

unsigned GameSpell::getCoolDownTime() const {
    const float reduction = owner ? owner->getNumber("powerRecoverTimeReducePercent") : 0;
    // A reduction of 0.25 turns 8000 ms into 6000. One above 1 would go below zero, which an
    // unsigned cannot hold, hence the floor.
    return static_cast<unsigned>(std::max(0.f, tmpl->rePowerTime * (1 - reduction)));
}

int64_t GameSpell::getCoolDown() const { return GetBattleTime() - static_cast<int64_t>(lastCastTime); }
// Strictly more: with a cooldown of 6000 ms the spell still waits at 6000 and is ready at 6001.
bool GameSpell::isCoolDown() const { return getCoolDown() > static_cast<int64_t>(getCoolDownTime()); }
void GameSpell::updateLastCastTime() { lastCastTime = GetBattleTime(); }

bool GameSpell::consumePower() {
    if (powerCount < 1) return false;
    --powerCount;
    beginRepower();
    return true;
}

void GameSpell::beginRepower() {
    // One return at a time: a second charge spent meanwhile leaves both the queued message and
    // lastCastTime as they are.
    if (rePowerMessageId) return;
    updateLastCastTime();
    // The delay is fixed here, so a later change in the owner's reduction counts from the next
    // queued charge on.
    rePowerMessageId =
        GameWorld::getInstance()->enqueueMessage(MessageSpellRepower::create(getId(), getId()), getCoolDownTime());
    emit(*this, ev::SpellRepowerStart, *this);
}

int GameSpell::handleMessage(GameMessage* message) {
    static const auto table = [] {
        MessageHandlingLogic<GameSpell> handlers;
        handlers.registerHandler(MessageSpellRepower::Type, &GameSpell::handle_repower);
        return handlers;
    }();
    return table.handleMessage(this, message);
}

int GameSpell::handle_repower(GameMessage* message) {
    if (!dynamic_cast<MessageSpellRepower*>(message)) return -1;
    // Cleared first, or beginRepower below would take the old id for a running return and the
    // chain would stop. With a maximum of 3 and 1 left, the first message gives 2 and queues
    // another, the second gives 3 and ends it.
    rePowerMessageId = 0;
    powerCount = std::min(powerCount + 1, getRepowerCountMax());
    emit(*this, ev::SpellRepowerEnd, *this);
    if (powerCount < getRepowerCountMax()) beginRepower();
    return 0;
}

void GameSpell::resetPower() {
    // With no return under way the count is left alone. lastCastTime is not touched here, so
    // isCoolDown may still say no after the refill.
    if (!rePowerMessageId) return;
    GameWorld::getInstance()->cancelMessage(rePowerMessageId);
    rePowerMessageId = 0;
    powerCount = getRepowerCountMax();
}

void GameSpell::clearCacheData() {
    lastCastTime = 0;
    pauseTime = 0;
    ownerExtraId = 0;
}

void GameSpell::pause() {
    // 0 means not paused; a repeated pause must not move the start, or resume would add too
    // little.
    if (pauseTime) return;
    emit(*this, ev::GameSpellPause, *this);
    pauseTime = GetBattleTime();
}

void GameSpell::resume() {
    if (!pauseTime) return;
    emit(*this, ev::GameSpellResume, *this);
    // Cast at 1000, paused at 3000, resumed at 8000: the last cast moves to 6000, and the 2000 ms
    // already waited still count.
    lastCastTime += GetBattleTime() - pauseTime;
    pauseTime = 0;
}

void GameSpell::setOwnerExtraId(Id id) {
    if (!id) return;
    if (owner) owner->setExtraTargetId(id);
    ownerExtraId = 0;
}

bool GameSpell::findGrowth(Growth& growth) const {
    // One search serves both records, whose entries share the two field names. growth stays
    // untouched when the spell is not listed.
    const auto findIn = [&](const auto& spells) {
        const auto found = spells.find(getTmplId());
        if (found == spells.end()) return false;
        growth = {found->second.levelDictId, found->second.goldDictId};
        return true;
    };
    if (const auto* avatar = dynamic_cast<GameAvatar*>(owner.get())) return findIn(avatar->getTemplate()->spells);
    const auto* partner = dynamic_cast<GamePartner*>(owner.get());
    return partner && findIn(partner->getTemplate()->spellUnlocks);
}

int GameSpell::getPartnerSpellType() const {
    const auto* partner = dynamic_cast<GamePartner*>(owner.get());
    if (!partner) return 0;
    const auto& spells = partner->getTemplate()->spellUnlocks;
    const auto found = spells.find(getTmplId());
    return found == spells.end() ? 0 : found->second.spellType;
}

uint64_t GameSpell::getUpLevelGold() const {
    Growth growth;
    return findGrowth(growth) ? spellLevelPrice(growth.goldDictId, spellLevel).gold : 0;
}

int GameSpell::canUpLevel() const {
    const auto kind = owner ? extractType(owner->getId()) : 0;
    const auto* account = getCurrentGameAccount();
    if (getPartnerSpellType() == PARTNER_SPELL_FIXED || !account) return UPGRADE_NEVER;
    if (kind != ObjectKind::Avatar && kind != ObjectKind::Partner) return UPGRADE_NEVER;
    const char* feature = kind == ObjectKind::Avatar ? FunctionName::spellLvlup : FunctionName::partnerSpellLvlup;
    if (!account->isOpenByFunctionName(feature)) return UPGRADE_NOT_OPEN;
    Growth growth;
    const auto* levels = findGrowth(growth) ? qd::getTemplate<CommonDictTemplate>(growth.levelDictId) : nullptr;
    // findGrowth fails without an owner, so levels is null then and owner->getLevel() is not
    // reached.
    if (!levels || levels->getValue(owner->getLevel()).isNull()) return UPGRADE_NEVER;
    // The owner's level is the key and the value caps the spell: where level 20 holds 15, a spell
    // at 14 may rise and one at 15 may not.
    if (spellLevel >= levels->getValue(owner->getLevel()).getLongValue()) return UPGRADE_LEVEL_AT_MAXIMUM;
    if (spellLevelPrice(growth.goldDictId, spellLevel).gap) return UPGRADE_NEVER;
    return account->getGold() < getUpLevelGold() ? UPGRADE_GOLD_SHORT : UPGRADE_POSSIBLE;
}

bool GameSpell::canOperation() const {
    const int type = getPartnerSpellType();
    return type != PARTNER_SPELL_FIXED && type != PARTNER_SPELL_INNATE && canUpLevel() == UPGRADE_POSSIBLE;
}

void GameSpell::upLevel() {
    // The gold goes first because getUpLevelGold reads spellLevel; after the increment it would
    // charge the price of the following step.
    if (auto* account = getCurrentGameAccount()) account->setGold(left(account->getGold(), getUpLevelGold()));
    ++spellLevel;
    emit(*this, ev::SpellUpLevel, *this);
}

int GameSpell::getMaxLevel() const {
    Growth growth;
    const auto* levels = findGrowth(growth) ? qd::getTemplate<CommonDictTemplate>(growth.levelDictId) : nullptr;
    if (!levels) return 0;
    int result = spellLevel;
    int key = spellLevel;
    // The first look is at the owner's level; after that the keys run on from spellLevel + 1 until
    // one is empty, and the last value met is the result. If the first look is empty, the present
    // spell level comes back.
    for (const auto* value = &levels->getValue(owner->getLevel()); !value->isNull(); value = &levels->getValue(++key))
        result = value->getIntValue();
    return result;
}

float GameSpell::effectAtLevel(int level) const {
    const auto* values = qd::getTemplate<CommonDictTemplate>(tmpl->baseDamageDictId);
    return values ? values->getValue(level).getFloatValue() : 0;
}

float GameSpell::getSpellEffect() const { return effectAtLevel(spellLevel); }

float GameSpell::getWeaponEffect() const {
    const auto* avatar = dynamic_cast<GameAvatar*>(owner.get());
    const auto* weapon = avatar ? avatar->getCurrentWeapon() : nullptr;
    return weapon ? effectAtLevel(weapon->getLevel()) : 0;
}

}  // namespace qd
