#include <gtest/gtest.h>

#include "core/CommonDict.h"
#include "core/VariableContainer.h"

namespace qd {
namespace {

TEST(AnyValue, NumbersConvertAndOtherKindsReadAsNothing) {
    struct Case {
        AnyValue value;
        int asInt;
        long long asLong;
        double asDouble;
        bool asBool;
        std::string asText;
    };
    const Case cases[] = {
        {{}, 0, 0, 0, false, ""},
        {7, 7, 7, 7, false, ""},
        {-7, -7, -7, -7, false, ""},
        {1LL << 40, 0, 1LL << 40, 1099511627776.0, false, ""},
        {2.5f, 2, 2, 2.5, false, ""},
        {3.0, 3, 3, 3, false, ""},
        {1e30, 2147483647, 9223372036854775807LL, 1e30, false, ""},
        {true, 0, 0, 0, true, ""},
        {"text", 0, 0, 0, false, "text"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(static_cast<int>(c.value.valueType()));
        EXPECT_EQ(c.value.getIntValue(), c.asInt);
        EXPECT_EQ(c.value.getLongValue(), c.asLong);
        EXPECT_EQ(c.value.getDoubleValue(), c.asDouble);
        EXPECT_EQ(c.value.getBoolValue(), c.asBool);
        EXPECT_EQ(c.value.getStringValue(), c.asText);
    }
}

TEST(AnyValue, EqualValuesHashAlike) {
    struct Case {
        AnyValue a, b;
        bool equal;
    };
    const AnyArray list;
    const Case cases[] = {
        {{}, AnyValue::Null, true},
        {{}, 0, false},
        {1, 1, true},
        {1, 1LL, false},
        {1, 1.0f, false},
        {0.0f, -0.0f, true},
        {0.1f, 0.10002f, false},
        {"abc", "abc", true},
        {"abc", "abd", false},
        {list, list, true},
        {list, AnyArray(), false},
        {true, 1, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.a.isEqualTo(c.b), c.equal);
        EXPECT_EQ(c.a.hash() == c.b.hash(), c.equal);
    }
    EXPECT_TRUE(AnyValue(0.1f).isEqualTo(0.100001f)) << "near floats are equal, though they hash apart";
}

TEST(AnyValue, CopiesOfNumbersAreApartAndCopiesOfListsAreOne) {
    AnyValue number = 7;
    AnyValue copy = number;
    copy.setIntValue(8);
    EXPECT_EQ(number.getIntValue(), 7);

    AnyArray list;
    AnyValue same = list;
    same.pushBack(1);
    same.pushBack("two");
    EXPECT_EQ(list.size(), 2u);

    AnyValue holder = list;
    list = AnyArray();
    same = {};
    holder = holder[1];  // the list goes, the element stays
    EXPECT_EQ(holder.getStringValue(), "two");
}

TEST(AnyValue, Arrays) {
    AnyArray list;
    for (int i : {2, 1, 2, 3, 4}) list.pushBack(i);
    EXPECT_EQ(list.erase(AnyValue(2)), 2u);
    list.erase(1, 1);
    list.erase(1, 0);
    list.insert(0, AnyVector{10, 20});
    list.insert(list.size(), 30);
    std::string seen;
    list.forEach([&](unsigned i, const AnyValue& item) {
        seen += std::to_string(item.getIntValue()) + " ";
        return i == 3;
    });
    EXPECT_EQ(seen, "10 20 1 4 ");
    EXPECT_EQ(list.back().getIntValue(), 30);
    EXPECT_THROW(list.at(5), std::out_of_range);
}

TEST(AnyValue, Dictionaries) {
    AnyDict dict;
    dict.insert("a", 1);
    dict.insert("b", 2);
    dict.insert("c", 5);
    dict.insert("c", 1);
    EXPECT_TRUE(dict.at("missing").isNull());
    EXPECT_EQ(dict.size(), 3u);
    EXPECT_EQ(dict.erase(AnyValue(1)), 2u);
    EXPECT_EQ(dict.at("b").getIntValue(), 2);
    dict["new"];
    EXPECT_EQ(dict.size(), 2u);
    EXPECT_EQ(dict.erase("new"), 1u);
    EXPECT_EQ(dict.erase("new"), 0u);
}

TEST(AnyValue, WhatAKindDoesNotHoldIsHarmless) {
    AnyValue number = 5;
    number.pushBack(1);
    number.insert("key", 1);
    EXPECT_EQ(number.size(), 0u);
    EXPECT_EQ(number.erase(AnyValue(5)), 0u);
    EXPECT_TRUE(number.at("key").isNull());
    EXPECT_EQ(number.getIntValue(), 5);

    AnyDict dictionary;
    dictionary.insert("key", 1);
    dictionary.popBack();
    EXPECT_EQ(dictionary.size(), 1u);
}

TEST(DataPool, KeepsAThousandAndTwentyFourCells) {
    auto* pool = DataPool<DoubleCell>::getInstance();
    while (pool->freeCount()) DoubleCell::destroy(pool->acquireImpl());
    const int destroyed = pool->destroyedCount();
    {
        AnyVector values(1500);
        for (auto& value : values) value.setDoubleValue(1.5);
    }
    EXPECT_EQ(pool->freeCount(), 1024);
    EXPECT_EQ(pool->destroyedCount() - destroyed, 476);

    const int made = pool->madeCount();
    AnyVector reused(1024);
    for (auto& value : reused) value.setDoubleValue(2.5);
    EXPECT_EQ(pool->madeCount(), made);
}

TEST(VariableContainer, KeepsCopies) {
    VariableContainer variables;
    AnyValue five = 5;
    variables.setVariable("x", five);
    five.setIntValue(6);
    EXPECT_EQ(variables.getVariable("x").getIntValue(), 5);
    variables.setVariable("x", variables.getVariable("x"));
    EXPECT_EQ(variables.getVariable("x").getIntValue(), 5);
    variables.setVariable("x", "six");
    EXPECT_EQ(variables.getVariable("x").getStringValue(), "six");
    EXPECT_TRUE(variables.removeVariable("x"));
    EXPECT_FALSE(variables.removeVariable("x"));
    EXPECT_TRUE(variables.getVariable("x").isNull());
}

TEST(CommonDict, TellsKeysApartByKind) {
    CommonDict dict;
    dict.set(1, "int");
    dict.set(1LL, "long");
    dict.set(1, "again");
    CommonDict copy = dict;
    copy.set(1, "copy");
    copy.remove(1LL);
    EXPECT_EQ(dict.get(1).getStringValue(), "again");
    EXPECT_EQ(dict.get(1LL).getStringValue(), "long");
    EXPECT_FALSE(dict.has(1.0));
    EXPECT_FALSE(copy.has(1LL));
    int visits = 0;
    dict.forEach([&](const AnyValue&, const AnyValue&) { return ++visits == 1; });
    EXPECT_EQ(visits, 1);
}

}  // namespace
}  // namespace qd
