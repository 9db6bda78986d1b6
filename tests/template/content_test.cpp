// The game's own data, seen through the command that checks it.
#include <gmock/gmock.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "Classes/Template/AttributeTemplate.h"

namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

struct Answer {
    int status;
    std::string text;
};

Answer tables(const std::string& arguments) {
    FILE* pipe = popen((BUILD_DIR "/bin/tables " + arguments + " 2>&1").c_str(), "r");
    Answer answer;
    for (int byte; (byte = fgetc(pipe)) != EOF;) answer.text += static_cast<char>(byte);
    answer.status = WEXITSTATUS(pclose(pipe));
    return answer;
}

TEST(Content, IsSound) {
    const auto [status, text] = tables("--content " SOURCE_DIR "/content");
    EXPECT_EQ(status, 0);
    EXPECT_THAT(text, AllOf(HasSubstr("tpl_item.json"), Not(HasSubstr("Faults")), Not(HasSubstr("lead nowhere"))));
    EXPECT_THAT(text, AllOf(Not(HasSubstr("cannot be played")), Not(HasSubstr("the guide misses"))));
}

TEST(Content, OneRecordCanBeSeen) {
    EXPECT_THAT(tables("item 15202").text, HasSubstr("\"tmplId\": 15202"));
    EXPECT_EQ(tables("--content " SOURCE_DIR "/content item 999999999").status, 1);
}

TEST(Content, FaultsAreReported) {
    const auto copy = std::filesystem::path(testing::TempDir()) / ("content" + std::to_string(getpid()));
    std::filesystem::remove_all(copy);
    std::filesystem::create_directory(copy);
    for (const char* part : {"template", "scene", "stageList"})
        std::filesystem::copy(std::filesystem::path(SOURCE_DIR "/content") / part, copy / part,
                              std::filesystem::copy_options::recursive);
    std::ofstream(copy / "template/tpl_goods.json") << R"([{"tmplId": 1, "itemId": 888888, "name": 3}])";
    const Answer faulty = tables("--content " + copy.string());
    EXPECT_EQ(faulty.status, 0);
    EXPECT_THAT(faulty.text,
                AllOf(HasSubstr("record 1: \"name\" is not a text"), HasSubstr("names ItemTemplate 888888")));

    std::ofstream(copy / "template/tpl_animation_handler.json") << R"([{"tmplId": 1, "ownerType": 201, "ownerTmplId": 1,
        "spellTmplId": 0, "groupHandlerName": {"name": "waltz"}, "eventHandlerNames": {"onAttack": "any"},
        "animationHandlerNames": [{"name": "stand"}, {"name": "twirl"}]}])";
    EXPECT_THAT(tables("--content " + copy.string()).text,
                AllOf(HasSubstr("spine/nipper lacks the animation twirl"),
                      HasSubstr("lacks the cue onAttack in the group waltz"), HasSubstr("has no handler row")));

    std::ofstream(copy / "template/tpl_guide.json") << R"([{"tmplId": 7, "contents": [{"_index": 1, "contents": [
        {"_index": 2, "contentLogicParam": {"eventName": "EventNowhere", "widgetName": "btnNobody", "stageId": 99}}]}]}])";
    EXPECT_THAT(tables("--content " + copy.string()).text,
                AllOf(HasSubstr("eventName EventNowhere"), HasSubstr("widgetName btnNobody"), HasSubstr("stageId 99")));

    std::ofstream(copy / "template/tpl_instance/101.json") << R"({"tmplId": 5555})";
    EXPECT_THAT(tables("--content " + copy.string()).text, HasSubstr("is not the number in the file's name"));

    std::ofstream(copy / "template/tpl_goods.json")
        << R"([{"tmplId": 1, "name": )" << std::string(500'000, '[') << std::string(500'000, ']') << "}]";
    EXPECT_THAT(tables("--content " + copy.string() + " goods 1").text, HasSubstr("nested too deeply"));

    std::ofstream(copy / "template/tpl_goods.json") << "[";
    const Answer broken = tables("--content " + copy.string());
    EXPECT_EQ(broken.status, 1);
    EXPECT_THAT(broken.text, HasSubstr("does not parse"));
    std::filesystem::remove_all(copy);
}

}  // namespace
