// Heroes, partners and weapons: who joins, and how they grow.
#include <algorithm>

#include "Classes/Template/PartnerWeaponTemplate.h"
#include "account/terms/levels.h"
#include "account/terms/power.h"
#include "frame/Turn.h"

namespace server {

using namespace qd;

namespace {

template <class Record, class Field>
Record* firstWith(std::map<std::string, Record>& records, Field Record::* field, const Field& value) {
    // The map is ordered by gId, so among several matches the one with the lowest id as text wins.
    for (auto& [gId, record] : records)
        if (record.*field == value) return &record;
    return nullptr;
}

// The weapon is left to the caller, because a hero's is a record of its own while a partner's is
// part of the partner.
Build buildOf(const Fighter& fighter, const std::vector<Gear>& worn) {
    Build build{.level = fighter.level, .star = fighter.star, .geneRank = fighter.geneRank};
    for (const Gene& gene : fighter.genes) build.genePlaces.push_back(gene.geneEquipPosition);
    for (const Gear& piece : worn) build.gear.push_back({piece.tmplId, piece.level, piece.rank});
    return build;
}

void learn(Fighter& fighter, const Spell& spell, int fromRank, std::vector<Spell>& learnt) {
    // A spell that is known already is passed over, so learnSpells() can be called again after
    // each change of rank and gives only what is new.
    if (fighter.geneRank < fromRank || std::ranges::count(fighter.spells, spell.spellId, &Spell::spellId)) return;
    fighter.spells.push_back(spell);
    learnt.push_back(spell);
}

}  // namespace

Team& Player::team() { return state<Team>(); }

Hero* Player::heroOfKind(uint32_t tmplId) { return firstWith(team().heroes, &Hero::tplId, tmplId); }
Partner* Player::partnerOfKind(uint32_t tmplId) { return firstWith(team().partners, &Partner::partnerId, tmplId); }
Weapon* Player::weaponOfKind(uint32_t tmplId) { return firstWith(team().weapons, &Weapon::weaponId, tmplId); }
Hero* Player::ownerOf(const Weapon& weapon) { return firstWith(team().heroes, &Hero::specialWeaponId, weapon.gId); }
// Status 1 marks the current hero. Without one this refuses, whereas teamPower() counts 0 for the
// hero.
Hero& Player::currentHero() { return existing(firstWith(team().heroes, &Hero::status, 1)); }

std::vector<Partner*> Player::fightingPartners() {
    std::vector<Partner*> fighting;
    // Position 0 means in no slot. The pointers lead to the team's own records, so changes made
    // through them are kept.
    for (auto& [gId, partner] : team().partners)
        if (partner.position != 0) fighting.push_back(&partner);
    std::ranges::sort(fighting, {}, &Partner::position);
    return fighting;
}

int Player::highestHeroLevel() {
    int highest = 0;
    for (const auto& [gId, hero] : team().heroes) highest = std::max(highest, hero.level);
    return highest;
}

int Player::teamPower() {
    const Hero* hero = firstWith(team().heroes, &Hero::status, 1);
    int power = hero ? hero->power : 0;
    for (const Partner* partner : fightingPartners()) power += partner->power;
    return power;
}

// Joining.

Weapon& Player::addWeapon(uint32_t tmplId) {
    // An unknown kind is refused before an id is used up.
    const auto& kind = existing(getTemplate<WeaponTemplate>(tmplId));
    const std::string gId = turn.newId("GameWeapon");
    Weapon& weapon = team().weapons[gId] = {.gId = gId,
                                            .owner = id,
                                            .weaponId = tmplId,
                                            .rank = kind.initRank,
                                            .level = kind.initLevel,
                                            .star = kind.weaponStar};
    did(Deed::weaponGained, 1, tmplId);
    return weapon;
}

Hero& Player::addHero(uint32_t tmplId) {
    const AvatarTemplate& kind = existing(getTemplate<AvatarTemplate>(tmplId));
    require(!heroOfKind(tmplId), Refused::notNow);
    // The weapon comes first because the hero's record needs its id and updatePower() looks it up.
    // While weaponGained is being told, the hero isn't in the team yet, and ownerOf() finds
    // nobody.
    const std::string weaponId = addWeapon(kind.specialWeaponId).gId;
    const std::string gId = turn.newId("GameAvatar");
    // Asked before the new hero is stored, or the team would never be empty. The first hero so
    // becomes the current one, and later ones don't.
    const bool isFirst = team().heroes.empty();
    Hero& hero = team().heroes[gId] = {{.gId = gId, .star = kind.star}, id, tmplId, isFirst, weaponId};
    learnSpells(hero);
    updatePower(hero);
    did(Deed::heroJoined, 1, tmplId);
    return hero;
}

Partner& Player::addPartner(uint32_t tmplId) {
    const PartnerTemplate& kind = existing(getTemplate<PartnerTemplate>(tmplId));
    // There is one partner of each kind; giveFighter() turns a second one into pieces before it
    // gets here.
    require(!partnerOfKind(tmplId), Refused::notNow);
    const std::string gId = turn.newId("GamePartner");
    Partner& partner = team().partners[gId] = {{.gId = gId, .star = kind.star}, id, tmplId};
    partner.weaponId = kind.initWeaponTmplId;
    // The weapon's kind and star have to be set before updatePower(), which reads both.
    partner.weaponStar = existing(getTemplate<PartnerWeaponTemplate>(partner.weaponId)).weaponStar;
    learnSpells(partner);
    updatePower(partner);
    did(Deed::partnerJoined, 1, tmplId);
    return partner;
}

// Growing.

std::vector<Spell> Player::learnSpells(Hero& hero) {
    std::vector<Spell> learnt;
    // The number that goes with a hero's spell comes from its place in the template, whatever the
    // order of learning.
    for (const auto& [spellId, unlock] : existing(getTemplate<AvatarTemplate>(hero.tplId)).spells)
        learn(hero, {spellId, unlock._index + 1}, unlock.unlockQuality, learnt);
    return learnt;
}

std::vector<Spell> Player::learnSpells(Partner& partner) {
    std::vector<Spell> learnt;
    for (const auto& unlock : existing(getTemplate<PartnerTemplate>(partner.partnerId)).partnerSpellList)
        learn(partner, {unlock.spellTmplId, int(partner.spells.size())}, unlock.unlockQuality, learnt);
    return learnt;
}

void Player::addExp(Hero& hero, int64_t amount) {
    require(amount >= 0, Refused::nonsense);
    const AvatarTemplate& kind = existing(getTemplate<AvatarTemplate>(hero.tplId));
    // The account's level limits the hero's, so experience of the account has to be added first if
    // its new level is to count here.
    gainLevels(hero.level, hero.exp += amount, heroLevelLimit(kind, account.level), kind.levelExpDictId);
    updatePower(hero);
}

void Player::addExp(Partner& partner, int64_t amount) {
    require(amount >= 0, Refused::nonsense);
    const PartnerTemplate& kind = existing(getTemplate<PartnerTemplate>(partner.partnerId));
    // The limit for partners depends on the account's level alone, not on the kind of partner.
    gainLevels(partner.level, partner.exp += amount, partnerLevelLimit(account.level), kind.levelDictId);
    updatePower(partner);
}

// In the game power only ever rises.
int Player::setPower(Fighter& fighter, int power) {
    // A fighter of power 500 whose build now gives 480 keeps 500, and that is what the caller is
    // told. An unchanged power is no deed either.
    if (power <= fighter.power) return fighter.power;
    fighter.power = power;
    // Told after the new power is stored, so a feature that asks teamPower() gets the new sum.
    did(Deed::powerChanged);
    return power;
}

int Player::updatePower(Hero& hero) {
    // The hero's weapon must be in the team, or this refuses.
    const Weapon& own = weapon(hero.specialWeaponId);
    Build build = buildOf(hero, hero.clothes);
    build.weapon = {own.weaponId, own.level, own.rank, own.star};
    return setPower(hero, powerOf(existing(getTemplate<AvatarTemplate>(hero.tplId)), build));
}

int Player::updatePower(Partner& partner) {
    Build build = buildOf(partner, partner.equips);
    // A partner's weapon has no record among the team's weapons; its values are the partner's own
    // fields.
    build.weapon = {partner.weaponId, partner.weaponLevel, partner.weaponRank, partner.weaponStar};
    return setPower(partner, powerOf(existing(getTemplate<PartnerTemplate>(partner.partnerId)), build));
}

}  // namespace server
