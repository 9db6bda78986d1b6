/*
 * Walks through the upgrades that players can pay for and reports where a price, a growth or a
 * bonus is missing. The limits and prices come from the account code itself, so the tables are
 * tested by the functions that read them. Each row goes to the check for its type, which hands
 * ranges of grades to steps and the reachable sums to collect. Those write to one list of faults
 * under the name in who, which a check has to set before it calls them.
 */
#include "growth.h"

#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/terms/levels.h"
#include "account/terms/prices.h"
#include "account/upgrade.h"
#include "world/combat/GameSpell.h"

namespace {

using namespace qd;

class Growth {
 public:
    std::vector<std::string> faults;

    void check(const AvatarTemplate& hero) {
        who = hero.name;
        const int level = hero.levelMax;
        // Starts at the star the hero comes with, since lower ones are never paid for.
        steps("star", hero.star, heroStarLimit, [&](int star) { return starPrice(hero, star); });
        raiseGear(FighterKind::hero, {hero.clothesList.begin(), hero.clothesList.end()}, level);
        for (const auto& [id, spell] : hero.spells) raiseSpell(id, spell.levelDictId, spell.goldDictId, level);
        const int talisman = raiseTalisman(FighterKind::hero, hero.geneLineId);
        // The bonuses for outfits go by the sum over the pieces: 4 pieces with a limit of 60
        // levels can reach 240.
        const int pieces = int(hero.clothesList.size());
        collect("stars", hero.starCollectDict, heroStarLimit);
        collect("talisman ranks", hero.rankCollectDict, talisman);
        collect("outfit levels", hero.clothesLevelCollectDict, pieces * gearLevelLimit(FighterKind::hero, level));
        collect("outfit ranks", hero.clothesRankCollectDict, pieces * gearRankLimit(FighterKind::hero, level));
    }

    void check(const PartnerTemplate& partner) {
        who = partner.name;
        // The partner's limit follows from the highest account level, so raising that level in the
        // configuration lengthens the ranges below.
        const int level = partnerLevelLimit(ServerConfigTemplate::getInstance()->accountLevelLimit);
        steps("star", partner.star, starLimit(partner), [&](int star) { return starPrice(partner, star); });
        raiseGear(FighterKind::partner, partner.equipTmplIds, level);
        for (const auto& [id, spell] : partner.spellUnlocks) {
            constexpr int fixed = 1;
            // Spells of this type aren't raised, so they need no prices.
            if (spell.spellType != fixed) raiseSpell(id, spell.levelDictId, spell.goldDictId, level);
        }
        const int talisman = raiseTalisman(FighterKind::partner, partner.geneLineId);
        const int pieces = int(partner.equipTmplIds.size());
        collect("stars", partner.starCollectDict, starLimit(partner));
        collect("talisman ranks", partner.rankCollectDict, talisman);
        collect("outfit levels", partner.clothesLevelCollectDict, pieces * gearLevelLimit(FighterKind::partner, level));
        collect("outfit ranks", partner.clothesRankCollectDict, pieces * gearRankLimit(FighterKind::partner, level));
        // This comes last because it puts the weapon's name into who, and later lines about the
        // partner would carry the wrong name.
        if (const auto* weapon = getTemplate<PartnerWeaponTemplate>(partner.initWeaponTmplId))
            check(*weapon, level, weaponRankLimit(FighterKind::partner, level));
    }

    void check(const WeaponTemplate& weapon) {
        // A temporary weapon isn't raised. The call with three arguments goes to the private
        // check, which partner weapons use too.
        if (!weapon.isTemporary) check(weapon, weapon.levelMax, weaponRankLimit(FighterKind::hero, weapon.levelMax));
    }

    void check(const VipTemplate& patron) {
        who = patron.name;
        // Asks for the price of each purchase up to the limit and stops at the first that is zero
        // or less. With a limit of 3 it asks for 0, 1 and 2 bought, and a gap at 2 is reported as
        // number 3.
        const auto offers = [&](const char* what, int limit, auto offer) {
            for (int bought = 0; bought < limit; ++bought)
                if (offer(bought) <= 0) return lacks("a price for " + std::string(what), bought + 1);
        };
        offers("energy", patron.buyEnergyCount, [](int bought) { return energyOffer(bought).gems; });
        offers("vigour", patron.buyVigourCount, [](int bought) { return vigourOffer(bought).gems; });
        // Gold is the one offer here that also depends on the patron's own rank id.
        offers("gold", patron.buyGoldCount, [&](int bought) { return goldOffer(bought, int(patron.tmplId)).gems; });
        offers("elite battles", patron.resetEliteStageCount, [](int bought) { return stageCountPrice(bought); });
    }

    // Else a later night is easier than an earlier one.
    void check(const MonsterDict& creatures) {
        // Both health and damage must grow; equal values don't count as stronger.
        const auto isStronger = [](const MonsterDictContent& next, const MonsterDictContent& before) {
            return next.hpMax > before.hpMax && next.minBaseDamage > before.minBaseDamage;
        };
        // Compares neighbours in the order of the table, so one weak row is found even if the rows
        // around it grow. With fewer than two rows there is nothing to compare.
        for (size_t i = 1; i < creatures.dicts.size(); ++i)
            if (!isStronger(creatures.dicts[i], creatures.dicts[i - 1]))
                faults.push_back("creatures of level " + std::to_string(creatures.dicts[i].level) +
                                 " are no stronger than those before");
    }

 private:
    void lacks(const std::string& what, int number) {
        faults.push_back(who + " lacks " + what + " " + std::to_string(number));
    }

    // A price at a grade pays for the step to the next one, so the limit itself is never asked.
    // From 1 to 5 it asks for 1, 2, 3 and 4, and a gap at 3 is reported as 4. It stops there
    // because nobody gets past the first gap. A start at or above the limit asks nothing.
    void steps(const std::string& what, int first, int limit, auto priceOf) {
        for (int grade = first; grade < limit; ++grade)
            if (priceOf(grade).gap) return lacks("a price or growth for " + what, grade + 1);
    }

    // Serves the weapons of heroes and of partners, as both have the same fields. The highest star
    // isn't passed in: it is the number of entries in starAttrList.
    void check(const auto& weapon, int levels, int ranks) {
        who = weapon.name;
        const int stars = int(weapon.starAttrList.size());
        steps("level", 1, levels, [&](int level) { return weaponLevelPrice(weapon, level); });
        steps("rank", 1, ranks, [&](int rank) { return weaponRankPrice(weapon, rank); });
        steps("star", int(weapon.weaponStar), stars, [&](int star) { return weaponStarPrice(weapon, star); });
        collect("levels", weapon.levelCollectDict, levels);
        collect("ranks", weapon.rankCollectDict, ranks);
        collect("stars", weapon.starCollectDict, stars);
    }

    void raiseGear(FighterKind kind, const std::vector<unsigned>& pieces, int level) {
        for (const unsigned id : pieces) {
            const auto* piece = getTemplate<ClothesTemplate>(id);
            // An id without a piece is passed over here and gives no line.
            if (!piece) continue;
            const std::string name = "piece " + std::to_string(id) + ", ";
            steps(name + "level", 1, gearLevelLimit(kind, level), [&](int at) { return gearLevelPrice(*piece, at); });
            steps(name + "rank", 1, gearRankLimit(kind, level), [&](int at) { return gearRankPrice(*piece, at); });
        }
    }

    // Two separate questions: whether the levels change anything, and whether each has its price.
    // Without a spell template the first is skipped, but the prices are still checked.
    void raiseSpell(unsigned id, int levelDictId, int goldDictId, int level) {
        const auto* spell = getTemplate<SpellTemplate>(id);
        if (spell && !growsWithLevel(*spell))
            faults.push_back(who + " pays for levels of spell " + std::to_string(id) + ", which change nothing");
        steps("spell " + std::to_string(id) + ", level", 1, spellLevelLimit(levelDictId, level),
              [&](int at) { return spellLevelPrice(goldDictId, at); });
    }

    // By its blow, by what it summons, or by the lasting effect that it gives.
    static bool growsWithLevel(const SpellTemplate& spell) {
        if (spell.type == SPELL_PASSIVE && !spell.isPublic) return false;  // nobody ever casts it
        const auto* effect = getTemplate<EffectInfoTemplate>(spell.getVariable("effectInfoTmplId").getIntValue());
        // One of these is enough. The last one looks into the parameters of the effect that the
        // spell gives, not into those of the spell.
        return spell.spellEffectRatio > 0 || !spell.getVariable("monsterTmpId").isNull() ||
               !spell.getVariable("damagePerLevel").isNull() || !spell.getVariable("perLevel").isNull() ||
               (effect && effect->paramsObj.contains("perLevel"));
    }

    // The highest rank is the key of the last entry and not the number of entries. A missing or
    // empty line gives 0: then no step is checked, and the caller learns that no rank can be
    // reached.
    int raiseTalisman(FighterKind kind, unsigned lineId) {
        const auto* line = getTemplate<GeneLineTemplate>(lineId);
        const int ranks = line && !line->rankList.empty() ? int(line->rankList.rbegin()->first) : 0;
        steps("talisman rank", 1, ranks, [&](int rank) { return geneRankPrice(kind, rank); });
        return ranks;
    }

    // The collection asks for the sum that is reached, so its bundle must know the largest.
    void collect(const std::string& what, unsigned bundle, int most) {
        // A bundle of 0 means that there is no such collection. If 240 is the most that can be
        // reached, the bundle must give something for 240, and by the next test nothing for 241,
        // as nobody could ever earn that.
        if (bundle && most && attributesOf(bundle, most).empty())
            lacks("a bonus in bundle " + std::to_string(bundle) + " for " + what + " up to", most);
        if (bundle && !attributesOf(bundle, most + 1).empty())
            faults.push_back(who + " is promised a bonus in bundle " + std::to_string(bundle) + " for " + what +
                             " over " + std::to_string(most));
    }

    // Whose rows are being checked; it stands in front of most faults.
    std::string who;
};

template <class Template>
void checkAll(Growth& growth) {
    // The type of the row chooses the check, so a new template needs a public overload in Growth
    // and its line below.
    for (const auto& [id, row] : *TemplateManager<Template>::getInstance()) growth.check(*row);
}

}  // namespace

// The order of the calls is the order of the lines, which are neither sorted nor freed of
// duplicates.
std::vector<std::string> whatCannotBeRaised() {
    Growth growth;
    checkAll<AvatarTemplate>(growth);
    checkAll<PartnerTemplate>(growth);
    checkAll<WeaponTemplate>(growth);
    checkAll<VipTemplate>(growth);
    checkAll<MonsterDict>(growth);
    return growth.faults;
}
