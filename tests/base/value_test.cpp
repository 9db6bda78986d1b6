/*
 * Pins down the lenient helpers that data and texts pass through: conversions of Value, filling of
 * format marks, the XML reader and the random generator. Input that doesn't fit gives a neutral
 * result or stays as it was, except in the XML reader, which reports broken markup by returning
 * false. Spelled turns the reader's callbacks into one string, so that their order can be compared
 * as well as their content.
 */
#include "base/value.h"

#include <gmock/gmock.h>

#include "base/clock.h"
#include "base/text.h"

using namespace base;
using testing::ElementsAre;

TEST(Value, ConvertsLeniently) {
    struct Case {
        Value value;
        bool asBool;
        int64_t asInt64;
        std::string asText;
    };
    // Numbers lose their fraction on the way to an integer, so 0.5 is true as a bool but 0 as an
    // int64. The long id is above 2^53 and would lose its last digit if it passed through a
    // double. 1e300 is held at INT64_MAX instead of overflowing.
    for (const Case& c :
         std::vector<Case>{{{}, false, 0, ""},
                           {true, true, 1, "true"},
                           {"12", true, 12, "12"},
                           {"3.9", true, 3, "3.9"},
                           {0.5, true, 0, "0.5"},
                           {int64_t{0x6900010000000001}, true, 0x6900010000000001, "7566048473494061057"},
                           {1e300, true, INT64_MAX, "1e+300"}}) {
        EXPECT_EQ(c.value.asBool(), c.asBool) << c.asText;
        EXPECT_EQ(c.value.asInt64(), c.asInt64) << c.asText;
        EXPECT_EQ(c.value.asText(), c.asText);
    }
    // A missing key gives a null value, and looking into null gives null again, so chains of
    // lookups need no checks in between.
    EXPECT_TRUE(Value(ValueMap{{"a", 1}})["b"]["c"].isNull());
    EXPECT_FALSE(Value(false).isNull());
}

TEST(Text, FillsOnlyMarksThatFit) {
    const std::vector<Value> arguments{3, "coins", 2.345};
    EXPECT_EQ(format("%d %s cost %.1f%%", arguments), "3 coins cost 2.3%");
    // "coins" is no number and %n is not supported, so both marks stay as written. Together they
    // use up just one argument, which leaves 2.345 for the last %s.
    EXPECT_EQ(format("%s %d %n %s", arguments), "3 %d %n 2.345");
    EXPECT_EQ(format("%d %d", {1}), "1 %d");
    EXPECT_EQ(format("%02d:00", {5}), "05:00");
    EXPECT_EQ(format("100%", {}), "100%");
    // Dividing by zero counts as 0, and a share above the whole is held at 100 rather than 150.
    EXPECT_EQ(ratio(1, 0), 0);
    EXPECT_EQ(percentOf(3, 2), 100);
}

struct Spelled : XmlHandler {
    std::string all;
    void startElement(const char* name, const char** attributes) override {
        all += std::string("<") + name;
        // Attributes come as name, value, name, value and end with a null pointer, hence the steps
        // of two.
        for (; *attributes; attributes += 2) all += std::string(" ") + attributes[0] + "=" + attributes[1];
        all += ">";
    }
    void endElement(const char* name) override { all += std::string("</") + name + ">"; }
    // The length is handed over with the text, so the end must not be looked for as a closing
    // zero.
    void textHandler(const char* text, int length) override { all += "[" + std::string(text, length) + "]"; }
};

TEST(Xml, ReadsInOrderAndKeepsBlanks) {
    // Markup may have text and several elements at its top level, and the single blank between two
    // elements is reported too. The declaration and the comment cause no callback, entities arrive
    // decoded, and an element closed by "/>" gives both a start and an end.
    const std::vector<std::pair<std::string, std::string>> cases = {
        {"a <font>b</font> <font>c</font>", "[a ]<font>[b]</font>[ ]<font>[c]</font>"},
        {"<?xml?><!-- no --><a b='1' c=\"&lt;&#x4E2D;\"/>", "<a b=1 c=<\u4E2D></a>"},
        {"", ""}};
    for (const auto& [markup, expected] : cases) {
        Spelled spelled;
        EXPECT_TRUE(parseXml(markup, spelled)) << markup;
        EXPECT_EQ(spelled.all, expected);
    }
    for (const char* broken : {"<a>", "<a></b>", "</a>", "<a b>", "<a b='1>", "<", "<!-- "}) {
        Spelled spelled;
        EXPECT_FALSE(parseXml(broken, spelled)) << broken;
    }
}

TEST(Random, TheSameSeedGivesTheSameNumbers) {
    Random random(1);
    // The braces evaluate the calls from left to right, so the numbers are compared in the order
    // drawn. A change of the generator would change every run that is repeated from a seed.
    EXPECT_THAT((std::vector<uint32_t>{random.next(), random.next(), random.next()}),
                ElementsAre(89400484u, 976015093u, 1792756325u));
    for (int i = 0; i < 1000; ++i) {
        const float unit = random.unit();
        EXPECT_TRUE(unit >= 0 && unit < 1);
    }
}
