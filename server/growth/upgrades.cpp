// Heroes, partners and weapons grow: stars, gear, skills and talismans; levels, ranks and stars of weapons.
#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "collection/collection.h"
#include "frame/Feature.h"
#include "proto/avatar_messages.h"
#include "proto/partner_messages.h"
#include "proto/weapon_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr int lastGenePlace = 5, fixedPartnerSpell = 1;

const AvatarTemplate& rowOf(const Hero& hero) { return existing(getTemplate<AvatarTemplate>(hero.tplId)); }
const PartnerTemplate& rowOf(const Partner& partner) {
    return existing(getTemplate<PartnerTemplate>(partner.partnerId));
}
const WeaponTemplate& rowOf(const Weapon& weapon) { return existing(getTemplate<WeaponTemplate>(weapon.weaponId)); }

template <class Who>
constexpr FighterKind kindOf = std::is_same_v<Who, Hero> ? FighterKind::hero : FighterKind::partner;

template <class Who>
void requireOpenFor(Turn& turn, const char* ofHeroes, const char* ofPartners) {
    turn.me.requireOpen(kindOf<Who> == FighterKind::hero ? ofHeroes : ofPartners);
}

// Answers for whoever the request is addressed to, hero or partner.
Json forAddressee(Turn& turn, Ask ask, auto work) {
    const std::string gId = ask.id("dest");
    if (Hero* hero = seek(turn.me.team().heroes, gId)) return work(*hero);
    return work(turn.me.partner(gId));
}

// One grade more, at the price of the grade before.
Json stepUp(Turn& turn, int& grade, int limit, const Price& price, Deed deed) {
    require(grade < limit, Refused::atItsLimit);
    const Json paid = turn.me.pay(price);
    ++grade;
    turn.did(deed);
    return paid;
}

// Stars.

template <class Who>
Json gainStar(Turn& turn, Who& fighter, int limit) {
    requireOpenFor<Who>(turn, FunctionName::avatarUpStar, FunctionName::partnerUpStar);
    const Json paid = stepUp(turn, fighter.star, limit, starPrice(rowOf(fighter), fighter.star), Deed::starGained);
    return withCollectPower(turn.me, with(paid, {{"star", fighter.star}, {"power", turn.me.updatePower(fighter)}}));
}

Json upHeroStar(Turn& turn, Ask ask) { return gainStar(turn, turn.me.hero(ask.id("dest")), heroStarLimit); }

Json upPartnerStar(Turn& turn, Ask ask) {
    Partner& partner = turn.me.partner(ask.id("dest"));
    return gainStar(turn, partner, starLimit(rowOf(partner)));
}

// Gear.

enum class GearStep { level, rank };

template <class Who>
Json raiseGear(Turn& turn, Ask ask, Who& wearer, std::vector<Gear>& worn, GearStep step) {
    const auto& row = ask.row<ClothesTemplate>("tmplId");
    const auto piece = std::ranges::find(worn, row.tmplId, &Gear::tmplId);
    require(piece != worn.end(), Refused::noSuchThing);
    Json paid;
    if (step == GearStep::level) {
        requireOpenFor<Who>(turn, FunctionName::clothesLvlup, FunctionName::partnerEquipLvlup);
        paid = stepUp(turn, piece->level, gearLevelLimit(kindOf<Who>, wearer.level), gearLevelPrice(row, piece->level),
                      Deed::gearUpgraded);
    } else {
        requireOpenFor<Who>(turn, FunctionName::clothesUpRank, FunctionName::partnerEquipUpRank);
        paid = stepUp(turn, piece->rank, gearRankLimit(kindOf<Who>, wearer.level), gearRankPrice(row, piece->rank),
                      Deed::gearUpgraded);
    }
    return withCollectPower(turn.me, with(paid, {{"tmplId", row.tmplId}, {"power", turn.me.updatePower(wearer)}}));
}

template <GearStep step>
Json raiseClothes(Turn& turn, Ask ask) {
    Hero& hero = turn.me.hero(ask.id("avatarId"));
    return with(raiseGear(turn, ask, hero, hero.clothes, step), {{"avatarId", hero.gId}});
}

template <GearStep step>
Json raiseEquipment(Turn& turn, Ask ask) {
    Partner& partner = turn.me.partner(ask.id("partnerId"));
    return with(raiseGear(turn, ask, partner, partner.equips, step), {{"partnerId", partner.gId}});
}

// Skills.

const AvatarSpellUnlock& termsOfSpell(const Hero& hero, uint32_t spellId) {
    return existing(seek(rowOf(hero).spells, spellId));
}

const SpellUnlockQuality& termsOfSpell(const Partner& partner, uint32_t spellId) {
    const SpellUnlockQuality& terms = existing(seek(rowOf(partner).spellUnlocks, spellId));
    require(terms.spellType != fixedPartnerSpell, Refused::atItsLimit);
    return terms;
}

Json upgradeSpell(Turn& turn, Ask ask) {
    const uint32_t spellId = ask.number("spellId", 1, INT32_MAX);
    return forAddressee(turn, ask, [&]<class Who>(Who& fighter) -> Json {
        requireOpenFor<Who>(turn, FunctionName::spellLvlup, FunctionName::partnerSpellLvlup);
        const auto spell = std::ranges::find(fighter.spells, spellId, &Spell::spellId);
        require(spell != fighter.spells.end(), Refused::noSuchThing);
        const auto& terms = termsOfSpell(fighter, spellId);
        stepUp(turn, spell->level, spellLevelLimit(terms.levelDictId, fighter.level),
               spellLevelPrice(terms.goldDictId, spell->level), Deed::spellUpgraded);
        return {{"spellId", spellId}, {"level", spell->level}};
    });
}

// Talismans.

const GeneLineTemplate& talismanOf(const auto& fighter) {
    return existing(getTemplate<GeneLineTemplate>(rowOf(fighter).geneLineId));
}

const std::vector<GeneEquipData>& genePlacesOf(const auto& fighter) {
    const unsigned geneId = existing(seek(talismanOf(fighter).rankList, unsigned(fighter.geneRank)));
    return existing(getTemplate<GeneTemplate>(geneId)).geneEquipList;
}

Json fitGene(Turn& turn, Ask ask) {
    const uint32_t position = ask.number("geneEquipPosition", 0, lastGenePlace);
    return forAddressee(turn, ask, [&]<class Who>(Who& fighter) {
        requireOpenFor<Who>(turn, FunctionName::equipGene, FunctionName::partnerEquipGene);
        const auto& places = genePlacesOf(fighter);
        require(position < places.size(), Refused::noSuchThing);
        require(!std::ranges::count(fighter.genes, position, &Gene::geneEquipPosition), Refused::notNow);
        const GeneEquipData& place = places[position];
        require(fighter.level >= place.demandLevel, Refused::levelTooLow);
        const Json paid = turn.me.pay(Price{.items = {{place.geneEquipId, place.count}}});
        fighter.genes.push_back({position});
        return with(with(paid, fighter.genes.back()), {{"power", turn.me.updatePower(fighter)}});
    });
}

Json raiseTalisman(Turn& turn, Ask ask) {
    return forAddressee(turn, ask, [&]<class Who>(Who& fighter) -> Json {
        turn.me.requireOpen(FunctionName::geneUpRank);
        require(fighter.genes.size() == genePlacesOf(fighter).size(), Refused::missingMaterials);
        stepUp(turn, fighter.geneRank, talismanOf(fighter).rankList.rbegin()->first,
               geneRankPrice(kindOf<Who>, fighter.geneRank), Deed::talismanRaised);
        fighter.genes.clear();
        const Json learnt = turn.me.learnSpells(fighter);
        return withCollectPower(
            turn.me, {{"geneRank", fighter.geneRank}, {"spells", learnt}, {"power", turn.me.updatePower(fighter)}});
    });
}

// Weapons.

enum class WeaponGrade { level, rank, star };

template <WeaponGrade grade>
Json raiseWeapon(Turn& turn, Ask ask) {
    Weapon& weapon = turn.me.weapon(ask.id("weaponId"));
    const WeaponTemplate& row = rowOf(weapon);
    Hero* owner = turn.me.ownerOf(weapon);
    const int carrierLevel = owner ? owner->level : turn.me.highestHeroLevel();
    const auto step = [&](const char* function, int& now, int limit, const Price& price) {
        turn.me.requireOpen(function);
        const Json paid = stepUp(turn, now, limit, price, Deed::weaponUpgraded);
        return withCollectPower(
            turn.me, with(paid, {{"weaponId", weapon.gId}, {"power", owner ? turn.me.updatePower(*owner) : 0}}));
    };
    if (grade == WeaponGrade::level)
        return step(FunctionName::weaponLvlup, weapon.level, weaponLevelLimit(row, carrierLevel),
                    weaponLevelPrice(row, weapon.level));
    if (grade == WeaponGrade::rank)
        return step(FunctionName::weaponRankUp, weapon.rank, weaponRankLimit(FighterKind::hero, carrierLevel),
                    weaponRankPrice(row, weapon.rank));
    return step(FunctionName::avatarWeaponStarUp, weapon.star, int(row.starAttrList.size()),
                weaponStarPrice(row, weapon.star));
}

template <WeaponGrade grade>
Json raisePartnerWeapon(Turn& turn, Ask ask) {
    Partner& partner = turn.me.partner(ask.id("partnerId"));
    const auto& row = ask.row<PartnerWeaponTemplate>("tmplId");
    require(row.tmplId == partner.weaponId, Refused::noSuchThing);
    const auto step = [&](const char* function, int& now, int limit, const Price& price) {
        turn.me.requireOpen(function);
        const Json paid = stepUp(turn, now, limit, price, Deed::weaponUpgraded);
        return withCollectPower(
            turn.me,
            with(paid, {{"partnerId", partner.gId}, {"tmplId", row.tmplId}, {"power", turn.me.updatePower(partner)}}));
    };
    if (grade == WeaponGrade::level)
        return step(FunctionName::partnerWeaponLvlup, partner.weaponLevel, partner.level,
                    weaponLevelPrice(row, partner.weaponLevel));
    if (grade == WeaponGrade::rank)
        return step(FunctionName::partnerWeaponRankUp, partner.weaponRank,
                    weaponRankLimit(FighterKind::partner, partner.level), weaponRankPrice(row, partner.weaponRank));
    return step(FunctionName::partnerWeaponStarUp, partner.weaponStar, int(row.starAttrList.size()),
                weaponStarPrice(row, partner.weaponStar));
}

// Without a weapon the hero puts the second one back. Several heroes may name the same.
Json changeSecondWeapon(Turn& turn, Ask ask) {
    turn.me.requireOpen(FunctionName::generalWeapon);
    Hero& hero = turn.me.hero(ask.id("avatarId"));
    const Json told = {{"avatarId", hero.gId}, {"type", ask.number("type", 1, 1)}};
    hero.generalWeaponId.clear();
    if (!ask.has("weaponId")) return told;
    const Weapon& weapon = turn.me.weapon(ask.id("weaponId"));
    require(!rowOf(weapon).isPrivate, Refused::notNow);
    hero.generalWeaponId = weapon.gId;
    return with(told, {{"weaponId", weapon.gId}});
}

}  // namespace

Feature upgradesFeature() {
    return {.name = "upgrades",
            .operations = {
                answer<MessageAvatarUpStar>(upHeroStar),
                answer<MessagePartnerUpStar>(upPartnerStar),
                answer<MessageAvatarUpgradeClothes>(raiseClothes<GearStep::level>),
                answer<MessageAvatarUpStepClothes>(raiseClothes<GearStep::rank>),
                answer<MessagePartnerUpgradeEquip>(raiseEquipment<GearStep::level>),
                answer<MessagePartnerUprankEquip>(raiseEquipment<GearStep::rank>),
                answer<MessageAvatarSpellUpgrade>(upgradeSpell),
                answer<MessageAddGeneEquip>(fitGene),
                answer<MessageUpGeneRank>(raiseTalisman),
                answer<MessageUpgradeWeapon>(raiseWeapon<WeaponGrade::level>),
                answer<MessageUprankWeapon>(raiseWeapon<WeaponGrade::rank>),
                answer<MessageUpstarWeapon>(raiseWeapon<WeaponGrade::star>),
                answer<MessagePartnerUpgradeWeapon>(raisePartnerWeapon<WeaponGrade::level>),
                answer<MessagePartnerUprankWeapon>(raisePartnerWeapon<WeaponGrade::rank>),
                answer<MessagePartnerUpStarWeapon>(raisePartnerWeapon<WeaponGrade::star>),
                answer<MessageExGeneralWeapon>(changeSecondWeapon),
            }};
}

}  // namespace server
