/*
 * Plays single hits between two dummy fighters and checks the damage factor, the hp taken, the
 * events told, the threat earned and what a moving box strikes. An attack is built from an owner
 * and a target and handed to BattleActionManager, which carries it through before addAction
 * returns, so hp and events can be read right after the call. Only a hit added while another is
 * under way has to wait. The fighters start with the dummy's own values, and a case names just
 * those it changes.
 */
#include "Arena.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameSpell.h"

using namespace qd;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Values {
    const char* attribute;
    float value;
};

struct Damage : Arena {
    // Both are made from the world of the Arena base, which is constructed before these members.
    Ref<Dummy> owner = Dummy::create(*world), target = Dummy::create(*world);

    static void set(Dummy& fighter, const std::vector<Values>& values) {
        for (const auto& [attribute, value] : values) fighter.set(attribute, value);
    }
    // Runs it and hands out what became of it.
    template <class Attack, class Look>
    void run(Attack* attack, Look look) {
        // The handler has to be in place before addAction, because the hit is over when that call
        // returns. For the same reason a look may capture locals of the test by reference.
        attack->registerCompleteHandler([look](BattleAttack& done) { look(done); });
        BattleActionManager::getInstance()->addAction(attack);
    }
};

// Protection weakens a hit by sunder / (sunder + protection), and a dummy's sunder is 100 unless a
// case sets it. Armour 100 thus leaves 100 / 200 = 0.5 and resistance 300 leaves 100 / 400 = 0.25,
// while sunderFireResist 300 against fireResist 100 leaves 300 / 400 = 0.75. Only the resistance
// of the attack's own element counts; the large value for another element in some cases would show
// if the wrong one were read.
TEST_F(Damage, FactorWeighsStrengthAgainstProtection) {
    const struct {
        const char* what;
        int type;
        std::vector<Values> owner, target;
        float factor;
    } cases[] = {
        {"nothing special", DAMAGE_PHYSICAL, {}, {}, 1},
        {"armour and resistance",
         DAMAGE_PHYSICAL,
         {{"damageAddPercent", 0.75f}},
         {{"armor", 100}, {"physicalResist", 300}, {"fireResist", 900}},
         1.75f * 0.5f * 0.25f},
        {"fire has its own",
         DAMAGE_FIRE,
         {{"sunderFireResist", 300}},
         {{"fireResist", 100}, {"physicalResist", 900}},
         0.75f},
        {"an unknown element is physical", 9, {}, {{"physicalResist", 100}, {"acidResist", 900}}, 0.5f},
        {"negative protection is none", DAMAGE_ACID, {}, {{"armor", -50}, {"acidResist", -50}}, 1},
        {"a tough target", DAMAGE_PHYSICAL, {}, {{"injuredDamagePercent", 0.2f}}, 0.8f},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // New fighters for each case, since values set on the old ones would otherwise carry over
        // into the next.
        owner = Dummy::create(*world);
        target = Dummy::create(*world);
        set(*owner, c.owner);
        set(*target, c.target);
        BattleAttack attack(owner, target);
        attack.setDamageAttrType(c.type);
        EXPECT_NEAR(attack.calculateDamageFactor(), c.factor, 1e-5f);
    }
}

// The formula gives 100 for two plain dummies, and the 1 to 10 on top is added after the
// multipliers: a critical hit ends at 250 + 1 to 10, not at 2.5 times 101 to 110. A block is taken
// off the sum, 101 - 60 = 41, and never goes below 0. A full resistance still lets the 1 to 10
// through, but with neither damage nor sunder nothing is added at all.
TEST_F(Damage, HitTakesHpAndTellsBothSides) {
    const struct {
        const char* what;
        std::vector<Values> owner, target;
        float least, most;  // each hit does 1 to 10 more than the formula
        std::vector<std::string> events;
    } cases[] = {
        {"plain", {}, {}, 101, 110, {}},
        {"dodged", {}, {{"dodgeRatio", 1}}, 0, 0, {"DamageDodge"}},
        {"resisted", {}, {{"physicalResistPercent", 1}}, 1, 10, {"DamageResist"}},
        {"blocked", {}, {{"blockRatio", 1}, {"block", 60}}, 41, 50, {}},
        {"blocked altogether", {}, {{"blockRatio", 1}, {"block", 600}}, 0, 0, {}},
        {"critical", {{"criticalRatio", 1}, {"criticalDamagePercent", 4}}, {}, 251, 260, {"CriticalAttack"}},
        {"critical is half more at least", {{"criticalRatio", 1}}, {}, 151, 160, {"CriticalAttack"}},
        {"nothing against nothing", {{"sunderAmor", 0}}, {}, 0, 0, {}},
        {"weak to it", {}, {{"physicalDamageBeAddPercent", 2}, {"fireDamageBeAddPercent", 9}}, 201, 210, {}},
        {"deadly", {{"damage", 2000}}, {}, 2001, 2010, {"AttackKilled", "AttackKill"}},
    };
    hear({"DamageDodge", "DamageResist", "CriticalAttack", "AttackKilled", "AttackKill"});
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        owner = Dummy::create(*world);
        target = Dummy::create(*world);
        // The target's negative value is what gives an owner without any criticalRatio its small
        // chance of a critical hit. It is set before the values of the case, so a case could
        // override it.
        for (auto* fighter : {owner.get(), target.get()})
            fighter->set("antiCriticalRatio", fighter == target ? -0.05f : 0);
        set(*owner, c.owner);
        set(*target, c.target);
        // An unlucky one in twenty is critical all the same: draw until the hit is as wanted.
        const bool wantsCritical = owner->getNumber("criticalRatio") > 0;
        // A draw that isn't wanted has already taken hp and told its events, so both are reset
        // before each try. The loop ends only through the handler, which therefore has to run for
        // every attack.
        for (bool isDone = false; !isDone;) {
            heard.clear();
            target->hp = 1000;
            run(new BattleAttack(owner, target), [&](BattleAttack& hit) {
                isDone = hit.isCritical() == wantsCritical;
                if (!isDone) return;
                EXPECT_GE(hit.getDamage(), c.least);
                EXPECT_LE(hit.getDamage(), c.most);
                EXPECT_FLOAT_EQ(target->hp, std::max(0.f, 1000 - hit.getDamage()));
                // The real damage is the hp that was lost. In the deadly case getDamage() is at
                // least 2001, but the target had just 1000 to lose.
                EXPECT_FLOAT_EQ(hit.getRealDamage(), 1000 - target->hp);
                EXPECT_EQ(hit.isKilled(), target->hp == 0);
                EXPECT_EQ(heard, c.events);
            });
        }
    }
}

TEST_F(Damage, OtherKindsOfHits) {
    // The amount is taken as given, without the 1 to 10 or a critical hit, so exactly 250 goes.
    run(new NoCalBattleAttack(owner, target, 250), [&](BattleAttack& hit) { EXPECT_FALSE(hit.isCritical()); });
    EXPECT_FLOAT_EQ(target->hp, 750);

    target->set("armor", 100);
    // A rebound does pass through the protection: armour 100 halves 80 to 40, and 750 becomes 710.
    BattleActionManager::getInstance()->addAction(new ReboundAttack(owner, target, 80, DAMAGE_FIRE));
    EXPECT_FLOAT_EQ(target->hp, 710);

    // The factor would be 1 - 2 = -1 and give back hp, so it has to stop at 0.
    target->set("injuredDamagePercent", 2);  // it never heals its victim
    BattleActionManager::getInstance()->addAction(new ReboundAttack(owner, target, 80, DAMAGE_FIRE));
    EXPECT_FLOAT_EQ(target->hp, 710);

    target->set("dodgeRatio", 1);
    BattleActionManager::getInstance()->addAction(new NoCalBattleAttack(owner, target, 250));
    EXPECT_FLOAT_EQ(target->hp, 710);
    target->set("dodgeRatio", 0);

    setAttributeFlag(target->get("damageImmune"), true);
    BattleActionManager::getInstance()->addAction(new NoCalBattleAttack(owner, target, 250));
    EXPECT_FLOAT_EQ(target->hp, 710);
}

TEST_F(Damage, EarnsThreatByItsAmountItsKindAndItsOwner) {
    constexpr int kind = 7;
    // The record is keyed by the owner's level and holds a bonus in percent: 100 damage * scale 3
    // * 1.5 = 450. Kind 0 has no bonus.
    record<CommonDictTemplate>(kind).setValue(owner->getLevel(), 50LL);
    const struct {
        float scale;  // of its owner
        int kind;
        float threat;
    } cases[] = {{1, 0, 100}, {3, 0, 300}, {3, kind, 450}, {0.5f, kind, 75}};
    for (const auto& c : cases) {
        target->hp = 1000;
        owner->set("hatredScale", c.scale);
        auto* attack = new NoCalBattleAttack(owner, target, 100);
        attack->data->hatredDictId->setValue(c.kind);
        float threat = 0;
        run(attack, [&](BattleAttack& hit) { threat = hit.getHatred(); });
        EXPECT_FLOAT_EQ(threat, c.threat);
    }
}

TEST_F(Damage, ReachesOnlyWhatLiesInTheWay) {
    struct Box {
        GamePosition size;
        float x, z;
        bool isHit;
    };
    constexpr GamePosition crate{40, 100, 30};
    // The owner's box is swept along its whole way from x 0 to 100. A crate at 50 is hit though it
    // touches the box neither at the start nor at the end, as both are 50 away and half the widths
    // make (10 + 40) / 2 = 25. The way therefore ends at -25 and 125. Across it the limit is (20 +
    // 30) / 2 = 25, where touching still counts.
    const Box cases[] = {{crate, 50, 0, true},    {crate, 50, 25, true},  {crate, 50, 26, false},
                         {crate, 50, -26, false}, {crate, 124, 0, true},  {crate, 126, 0, false},
                         {crate, -24, 0, true},   {crate, -26, 0, false}, {{40, 2, 30}, 50, 0, true}};
    owner->setBoxSize({10, 10, 20});
    owner->setGamePosition({0, 0, 0});
    owner->setGamePosition({100, 0, 0});  // in one frame
    for (const Box& c : cases) {
        target->setBoxSize(c.size);
        target->setGamePosition({c.x, 0, c.z});
        EXPECT_EQ(owner->intersectsObject(target), c.isHit) << c.x << " " << c.z;
    }
}

TEST_F(Damage, NoHitWithoutSomeoneToHit) {
    hear({"AttackBegin", "DefendBegin", "AttackDamageCommited", "DefendEnd", "AttackEnd"});
    const auto hit = [&] { BattleActionManager::getInstance()->addAction(new BattleAttack(owner, target)); };

    // Each obstacle is removed before the next is set, so every refused hit has one cause. None of
    // the three tells even AttackBegin.
    setAttributeFlag(target->get("invincible"), true);
    hit();
    setAttributeFlag(target->get("invincible"), false);
    setAttributeFlag(owner->get("actable"), false);
    hit();
    setAttributeFlag(owner->get("actable"), true);
    target->hp = 0;
    hit();
    EXPECT_THAT(heard, IsEmpty());

    target->hp = 1000;
    // Cancelling in DefendBegin leaves out the damage and its event, yet the closing events still
    // come, so listeners that opened something can close it again.
    listeners.on<BattleAttack>("DefendBegin", [](BattleAttack* attack) { attack->cancel(); });
    hit();
    EXPECT_THAT(heard, ElementsAre("AttackBegin", "DefendBegin", "DefendEnd", "AttackEnd"));
    EXPECT_FLOAT_EQ(target->hp, 1000);
}

TEST_F(Damage, HitsQueuedDuringAHitWaitTheirTurn) {
    std::vector<float> order;
    listeners.on<BattleAttack>("AttackBegin", [&](BattleAttack* attack) {
        order.push_back(attack->getDamage());
        // Only the first hit adds others. They may not start inside this listener, which is why
        // order still holds one entry after the loop; they run in the order they were added and
        // take 1 + 2 + 3 + 4 = 10 hp together.
        if (attack->getDamage() != 1) return;
        for (const float next : {2.f, 3.f, 4.f})
            BattleActionManager::getInstance()->addAction(new NoCalBattleAttack(owner, target, next));
        EXPECT_EQ(order.size(), 1u);
    });
    BattleActionManager::getInstance()->addAction(new NoCalBattleAttack(owner, target, 1));
    EXPECT_THAT(order, ElementsAre(1, 2, 3, 4));
    EXPECT_FLOAT_EQ(target->hp, 990);
}

}  // namespace
