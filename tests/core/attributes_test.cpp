/*
 * Checks how attribute values are built from their parts, remembered across a reset and found by
 * name in pooled records. Setters change single parts, value() combines them, and reset() moves
 * the result to oldValue(), against which isChanged() compares. Most tests hold their records
 * through RecordOf, while the pool test acquires and releases one by hand. Draws come from one
 * shared generator, so tests that depend on them seed it first.
 */
#include <gtest/gtest.h>

#include "base/clock.h"
#include "core/AvatarData.h"
#include "core/BulletData.h"
#include "core/MonsterData.h"
#include "core/PartnerData.h"
#include "core/WeaponData.h"
#include "core/attribute_map.h"

namespace qd {
namespace {

TEST(NumericAttribute, Formula) {
    struct Case {
        NumericAttributeData<float> parts;
        float plain, floor, ceil, round;
    };
    // The parts stand in the order base, base_add, base_per, base_delta, per, delta,
    // final_percent. The first row gives ((100 + 20) * 1.5 + 10) * 1.1 + 5 = 214, times a
    // final_percent of 1. The rows with 12.5, -12.5 and 2.5 show that halves are rounded away from
    // zero: 13, -13 and 3. Left out, final_percent is 1, so that only an explicit 0 wipes out the
    // value.
    const Case cases[] = {
        {{100, 20, 0.5f, 10, 0.1f, 5, 1}, 214, 214, 214, 214},
        {{.base = 10, .base_per = 0.25f}, 12.5f, 12, 13, 13},
        {{.base = -10, .base_per = 0.25f}, -12.5f, -13, -12, -13},
        {{.base = 2.5f}, 2.5f, 2, 3, 3},
        {{.base = 50, .final_percent = 0}, 0, 0, 0, 0},
    };
    const auto value = [](auto attribute, const NumericAttributeData<float>& parts) {
        static_cast<NumericAttributeData<float>&>(attribute) = parts;
        // The parts are written directly and not through the setters, so the attribute must be
        // marked by hand for value() to compute it again.
        attribute.dirty = true;
        return attribute.value();
    };
    for (const auto& c : cases) {
        // The plain result may differ by float rounding; the other three are whole numbers and are
        // compared exactly.
        EXPECT_FLOAT_EQ(value(NumericAttributeTmpl<BaseTag, float>(), c.parts), c.plain);
        EXPECT_EQ(value(NumericAttributeTmpl<FloorTag, float>(), c.parts), c.floor);
        EXPECT_EQ(value(NumericAttributeTmpl<CeilTag, float>(), c.parts), c.ceil);
        EXPECT_EQ(value(NumericAttributeTmpl<RoundTag, float>(), c.parts), c.round);
    }
}

TEST(NumericAttribute, ResetTurnsTheValueIntoTheOldOne) {
    RecordOf<AvatarData> data;
    EXPECT_EQ(data->hpMax->value(), 100);
    data->hpMax->setBaseValue(200);
    data->hpMax->addBaseValue(10);
    data->hpMax->add(AttributePart::Delta, 4);
    // (200 + 10) from the base and 4 from Delta.
    EXPECT_EQ(data->hpMax->value(), 214);
    data->hpMax->reset();
    // A reset leaves 0, not the default of 100. Defaults come back through the record, by
    // resetValues() or the pool.
    EXPECT_EQ(data->hpMax->value(), 0);
    EXPECT_EQ(data->hpMax->oldValue(), 214);
    EXPECT_TRUE(data->hpMax->isChanged());
}

TEST(NumericAttribute, BuildsOnTheValueOfAnother) {
    RecordOf<AvatarData> hero;
    RecordOf<MonsterData> monster;
    hero->speed->setBaseValue(100);
    hero->speed->set(AttributePart::Per, 0.5f);
    monster->speed->set(AttributePart::Delta, 7);
    monster->speed->assign(hero->speed);
    // The hero's finished 100 * 1.5 = 150 takes the place of the monster's base, while the
    // monster's own Delta of 7 stays and is added on top.
    EXPECT_FLOAT_EQ(monster->speed->value(), 157);
}

TEST(SimpleAttribute, ChangedOnlyAfterAReset) {
    SimpleAttribute<float> attribute(1.0f);
    EXPECT_FALSE(attribute.isChanged());
    attribute.reset();
    EXPECT_EQ(attribute.value(), 0);
    attribute.setValue(1.000001f);
    // The value is compared with the 1.0 from before the reset and with some tolerance, so a
    // difference of a millionth is no change.
    EXPECT_FALSE(attribute.isChanged());
    attribute.setValue(1.1f);
    EXPECT_TRUE(attribute.isChanged());
}

TEST(RandomRange, DrawsBetweenTheComputedEnds) {
    base::Random::get().seed(5);
    RecordOf<WeaponData> data;
    data->damage->setBaseValue({10, 20});
    data->damage->set(AttributePart::BasePer, 0.5f);
    data->damage->set(AttributePart::Delta, 1);
    float low = 1000, high = 0;
    for (int i = 0; i < 1000; ++i) {
        // Each call draws anew, even when no part has changed, and leaves the number in
        // current().last. Code that needs the same number twice has to keep it or read it there.
        const float drawn = data->damage->value();
        EXPECT_EQ(drawn, data->damage->current().last);
        low = std::min(low, drawn);
        high = std::max(high, drawn);
    }
    // Both ends go through the formula: 10 * 1.5 + 1 = 16 and 20 * 1.5 + 1 = 31. The narrow limits
    // also check that 1000 draws come close to either end.
    EXPECT_GE(low, 16);
    EXPECT_LT(low, 16.2f);
    EXPECT_LE(high, 31);
    EXPECT_GT(high, 30.8f);
    // The extra parentheses keep the macro from splitting its argument at the commas of the
    // template and the braces.
    EXPECT_EQ((NumericAttributeTmpl<BaseTag, RandomRange>({10, 20, 13.5f}).dumpString()),
              "<RandomRangeAttribute: base=[10, 20 | 13.5], base_add=[0, 0 | 0], base_per=0, base_delta=0, per=0, "
              "delta=0, final_percent=1>");
}

TEST(AttributeRecord, Schemas) {
    struct Case {
        size_t attributes;
        float hpMax, speed;
        bool damageImmune;
    };
    // Works through lookup by name alone, so it fits every record type. Names are case-sensitive,
    // and an unknown or empty one gives null.
    const auto check = []<class X>(const RecordOf<X>& data, const Case& expected) {
        EXPECT_EQ(data->attributes().size(), expected.attributes);
        EXPECT_EQ(attributeNumber(data.get("hpMax")), expected.hpMax);
        EXPECT_EQ(attributeNumber(data.get("speed")), expected.speed);
        EXPECT_EQ(attributeFlag(data.get("damageImmune")), expected.damageImmune);
        EXPECT_TRUE(attributeFlag(data.get("movable")));
        EXPECT_EQ(data.get("HpMax"), nullptr);
        EXPECT_EQ(data.get(""), nullptr);
    };
    // The first number is the count of attributes in the record and has to follow when one is
    // added or removed. Bullets are the only records here that start out immune to damage.
    check(RecordOf<AvatarData>(), {106, 100, 1, false});
    check(RecordOf<BulletData>(), {19, 100, 1, true});
    check(RecordOf<MonsterData>(), {54, 100, 1, false});
    check(RecordOf<PartnerData>(), {94, 100, 1, false});
    check(RecordOf<WeaponData>(), {95, 100, 1, false});
}

TEST(AttributeRecord, ComesBackFromThePoolWithItsDefaults) {
    AvatarData* data = AcquireAvatarData();
    BaseValue* hpMax = data->hpMax;
    data->hpMax->setBaseValue(500);
    data->stun->setValue(true);
    ReleaseAvatarData(data);
    // Acquires the record a second time and expects the one just released. This makes the use of
    // data below valid, and the release at the end belongs to it.
    EXPECT_EQ(AcquireAvatarData(), data);
    EXPECT_EQ(GetAvatarDataAccessor()->get(data, "hpMax"), hpMax);
    EXPECT_EQ(data->hpMax->value(), 100);
    EXPECT_FALSE(data->stun->value());
    ReleaseAvatarData(data);
}

// A run is repeated from its seed only if a reset always draws the same number of times.
TEST(AttributeRecord, ResetValues) {
    RecordOf<AvatarData> hero;
    RecordOf<BulletData> bullet;
    hero->hpMax->setBaseValue(500);
    base::Random::get().seed(1);
    hero.resetValues();
    bullet.resetValues();
    EXPECT_EQ(hero->hpMax->value(), 100);
    // After resetValues() the earlier 500 is not kept as an old value, unlike after reset() on a
    // single attribute.
    EXPECT_EQ(hero->hpMax->oldValue(), 0);

    base::Random expected(1);
    // The two resets above draw seven numbers together. If the eighth agrees as well, both
    // generators have moved on equally far. A new attribute that draws at reset changes this
    // count.
    for (int i = 0; i < 7; ++i) expected.next();
    EXPECT_EQ(base::Random::get().next(), expected.next());
}

TEST(AttributeMap, Changes) {
    using Changes = AttributeChanges;
    // Only the first number of each pair is compared. Key 1 vanished and counts as -10, key 2 went
    // from 5 to 7, key 3 is new with 4, and key 4 is left out because only its second number
    // differs.
    EXPECT_EQ(calcAttrChange({{1, {10, 0}}, {2, {5, 0}}, {4, {1, 1}}}, {{2, {7, 0}}, {3, {4, 0}}, {4, {1, 9}}}),
              (Changes{{1, -10}, {2, 2}, {3, 4}}));
    EXPECT_EQ(calcAttrAdd({{1, {10, 0}}}), (Changes{{1, 10}}));
    EXPECT_EQ(calcAttrSub({{1, {10, 0}}}), (Changes{{1, -10}}));
}

}  // namespace
}  // namespace qd
