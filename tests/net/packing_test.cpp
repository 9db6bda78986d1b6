#include "wire/packing.h"

#include <gmock/gmock.h>

#include "net/secrets.h"

namespace {

struct PackingTest : testing::Test {
    void SetUp() override { ASSERT_TRUE(setPackingKey("ABCDEFGH")); }
};

}  // namespace

TEST_F(PackingTest, TextsComeBack) {
    const std::string body = packText("abc");
    EXPECT_EQ(body.substr(0, 8), "00000011");
    EXPECT_EQ(body.size(), 8u + 11);
    EXPECT_EQ(body[8], 'x' ^ 'A');  // how each zlib stream begins
    std::string numbers;
    for (int i = 0; i < 50'000; ++i) numbers += std::to_string(i * 7919 % 10007) + "é\n";
    for (const std::string& text : {std::string("a"), std::string("abc"), numbers}) {
        std::string back;
        EXPECT_TRUE(unpackText(packText(text).substr(8), back));
        EXPECT_EQ(back, text);
    }
    EXPECT_EQ(packText(""), "");
    EXPECT_EQ(frameText("abc"), "00000003abc");
}

TEST_F(PackingTest, DamagedOrHugeTextsAreRefused) {
    std::string text;
    const std::string packed = packText("some text, some text").substr(8);
    for (size_t size = 0; size < packed.size(); ++size) EXPECT_FALSE(unpackText(packed.substr(0, size), text));
    EXPECT_FALSE(unpackText(packText(std::string(100'000, 'x')).substr(8), text));  // more than 30 times its size
    EXPECT_FALSE(setPackingKey("short"));
    EXPECT_FALSE(setPackingKey("lowercas"));
}

TEST(SecretsTest, LogsLeaveThemOut) {
    const std::pair<const char*, const char*> cases[] = {
        {"user=Mara&password=p%26w&x=1", "user=Mara&password=&x=1"},
        {"sid=platform-1&list=1", "sid=&list=1"},
        {R"({"op":201,"sid":1,"passport":{"time":5,"key":"AB12"}})",
         R"({"op":201,"sid":,"passport":{"time":5,"key":""}})"},
        {R"({"op":205,"sid":"a\"b","monkey":"business","keys":3})",
         R"({"op":205,"sid":"","monkey":"business","keys":3})"},
        {R"([5000,"{\"httpSid\":\"game-1\",\"a\":2}"])", R"([5000,"{\"httpSid\":\"\",\"a\":2}"])"},
        {R"({"token" : "t"})", R"({"token" : ""})"},
        {"the sid is a key", "the sid is a key"},
        {R"({"password":"never ends)", R"({"password":")"},
    };
    for (const auto& [text, logged] : cases) EXPECT_EQ(withoutSecrets(text), logged);
}
