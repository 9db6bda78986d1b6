// Upgrades of heroes, partners and weapons, and the use of items.
#include "InTown.h"

namespace server {
namespace {

// Checks that upgrades are refused without cost when they aren't due, and that those which succeed
// raise the team's power. Most tests start with provide, which writes levels, clothes and
// materials straight into the player's state and so goes round the requests. The strings for
// garments and weapons are shared between the table for the Spoilt suite and the tests, and their
// numbers must agree with what provide puts on.
constexpr uint32_t finchsBadge = 1016;

// Fighters of level 20 with their first garments on, a second weapon, and plenty of everything.
void provide(InTown& town) {
    town.act([](Turn& turn) {
        Reward plenty{.money = {{"gold", 1'000'000}}};
        // A hundred of each is enough for the upgrades below; the test of the partner's pieces
        // also counts down from this number.
        for (const uint32_t item : {1001, 1011, 1016, 2001, 2002, 2003, 2004, 2005, 2101, 4001, 4002, 4003, 4004, 4005})
            plenty.items[item] = 100;
        turn.me.give(plenty);
        // Kind 3 is the one secondWeapon looks for.
        turn.me.addWeapon(3);
        turn.me.currentHero().level = turn.me.fightingPartners().front()->level = 20;
        // The same numbers, 11 here and 21 for the partner, stand as tmplId in garment and
        // equipment.
        turn.me.currentHero().clothes = {{11}};
        turn.me.fightingPartners().front()->equips = {{21}};
    });
}

// Fills places 0, 1 and 2, since raising the talisman's rank is refused with missingMaterials
// while they are empty.
void fillTalisman(InTown& town) {
    provide(town);
    for (const char* place : {"0", "1", "2"})
        town.ask(249, std::string(R"({"dest": "$hero", "geneEquipPosition": )") + place + "}");
}

// The weapon's id exists only after provide has added it, so it must be looked up afterwards.
Json secondWeapon(InTown& town) {
    Json keys;
    town.act([&](Turn& turn) { keys["weaponId"] = turn.me.weaponOfKind(3)->gId; });
    return keys;
}

Json ownAccount(InTown& town) { return {{"targetId", town.me}}; }

// The words with a dollar sign stand for ids that are known only once the town exists.
const std::string garment = R"({"avatarId": "$hero", "tmplId": 11})";
const std::string equipment = R"({"partnerId": "$partner", "tmplId": 21})";
const std::string herosWeapon = R"({"weaponId": "$weapon"})";
const std::string partnersWeapon = R"({"partnerId": "$partner", "tmplId": 1})";

// Request 211 must name the second weapon, because changing to the one already in hand is refused.
// Using $5001 needs no provisions, just the player's own account as target.
INSTANTIATE_TEST_SUITE_P(
    Growth, Spoilt,
    testing::Values(
        Good{258, R"({"dest": "$hero"})", {}, provide}, Good{215, R"({"dest": "$partner"})", {}, provide},
        Good{221, garment, {}, provide}, Good{222, garment, {}, provide}, Good{217, equipment, {}, provide},
        Good{218, equipment, {}, provide}, Good{226, R"({"dest": "$hero", "spellId": 101})", {}, provide},
        Good{249, R"({"dest": "$partner", "geneEquipPosition": 0})", {}, provide},
        Good{250, R"({"dest": "$hero"})", {}, fillTalisman}, Good{208, herosWeapon, {}, provide},
        Good{207, herosWeapon, {}, provide}, Good{333, herosWeapon, {}, provide},
        Good{219, partnersWeapon, {}, provide}, Good{220, partnersWeapon, {}, provide},
        Good{334, partnersWeapon, {}, provide},
        Good{211, R"({"avatarId": "$hero", "type": 1})", {"weaponId"}, provide, secondWeapon},
        Good{209, R"({"item_gId": "$5001", "count": 1, "context": {"avatarId": "$hero"}})", {}, {}, ownAccount}));

// Provide isn't called here on purpose: the fighters are as they begin, so nothing is due.
TEST_F(InTown, AnUpgradeThatIsNotDueCostsNothing) {
    const struct {
        int op;
        std::string keys;
        int refusal;
    } cases[] = {
        {208, herosWeapon, Refused::atItsLimit},  // as high as its hero
        {219, partnersWeapon, Refused::atItsLimit},
        {226, R"({"dest": "$hero", "spellId": 101})", Refused::atItsLimit},
        {215, R"({"dest": "$partner"})", Refused::missingMaterials},
        {250, R"({"dest": "$hero"})", Refused::missingMaterials},
        {221, garment, Refused::noSuchThing},  // not worn yet
        {211, R"({"avatarId": "$hero", "weaponId": "$weapon", "type": 1})", Refused::notNow},
    };
    for (const auto& [op, keys, expected] : cases) {
        // Taken anew for each case, so that a change is blamed on the request that made it.
        const std::string before = stored();
        EXPECT_EQ(refusal(op, keys), expected) << op;
        EXPECT_EQ(stored(), before) << op;
    }
}

TEST_F(InTown, EachUpgradeMakesItsFighterStronger) {
    provide(*this);
    // Provide changes the fighters directly, so the first measurement has to recalculate their
    // power. Later ones read only the sum as it stands; an upgrade that forgot to update its
    // fighter would show no gain and fail.
    const auto power = [this](bool isNew) {
        int sum = 0;
        act([&](Turn& turn) {
            if (isNew) turn.me.updatePower(turn.me.currentHero());
            if (isNew) turn.me.updatePower(*turn.me.fightingPartners().front());
            sum = turn.me.teamPower();
        });
        return sum;
    };
    const struct {
        const char* what;
        int op;
        std::string keys;
    } upgrades[] = {
        {"hero's star", 258, R"({"dest": "$hero"})"},
        {"clothes' level", 221, garment},
        {"clothes' rank", 222, garment},
        {"hero's talisman's place", 249, R"({"dest": "$hero", "geneEquipPosition": 0})"},
        {"hero's weapon's level", 208, herosWeapon},
        {"hero's weapon's rank", 207, herosWeapon},
        {"hero's weapon's star", 333, herosWeapon},
        {"partner's star", 215, R"({"dest": "$partner"})"},
        {"equipment's level", 217, equipment},
        {"equipment's rank", 218, equipment},
        {"partner's talisman's place", 249, R"({"dest": "$partner", "geneEquipPosition": 0})"},
        {"partner's weapon's level", 219, partnersWeapon},
        {"partner's weapon's rank", 220, partnersWeapon},
        {"partner's weapon's star", 334, partnersWeapon},
    };
    int before = power(true);
    // The upgrades pile up on the same fighters. Each is compared with the power after the one
    // before it, not with the start, so a row without effect can't hide behind an earlier gain.
    for (const auto& [what, op, keys] : upgrades) {
        EXPECT_EQ(refusal(op, keys), 0) << what;
        const int after = power(false);
        EXPECT_GT(after, before) << what;
        before = after;
    }
}

TEST_F(InTown, ATalismansNextRankTeachesASkill) {
    fillTalisman(*this);
    constexpr const char* raiseSkill = R"({"dest": "$hero", "spellId": 103})";
    // The same request is refused before the talisman's rank and accepted after it, so the rank is
    // what brings skill 103.
    EXPECT_EQ(refusal(226, raiseSkill), Refused::noSuchThing);
    EXPECT_EQ(ask(250, R"({"dest": "$hero"})")["spells"][0]["spellId"], 103);
    EXPECT_EQ(refusal(226, raiseSkill), 0);
}

TEST_F(InTown, PiecesCallAPartnerOnceAndForTheirExactNumber) {
    provide(*this);
    const auto call = [&](int pieces) {
        // The keys are put together by hand because the number of pieces changes with each call.
        return refusal(
            209, R"({"item_gId": "$1016", "targetId": ")" + me + R"(", "count": )" + std::to_string(pieces) + "}");
    };
    // One piece is too few, and the number must be exact: the request isn't rounded or filled up.
    EXPECT_EQ(call(1), Refused::nonsense);
    EXPECT_EQ(call(10), 0);
    EXPECT_EQ(call(10), Refused::notNow);
    // 100 from provide less the 10 of the one call that worked; the two refused calls took
    // nothing.
    EXPECT_EQ(count(finchsBadge), 90);
}

}  // namespace
}  // namespace server
