// The game's own data, seen through the command that checks it.
#include <gmock/gmock.h>
#include <rapidjson/pointer.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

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
    FILE* pipe = popen(("'" BUILD_DIR "/bin/tables' " + arguments + " 2>&1").c_str(), "r");
    Answer answer;
    for (int byte; (byte = fgetc(pipe)) != EOF;) answer.text += static_cast<char>(byte);
    answer.status = WEXITSTATUS(pclose(pipe));
    return answer;
}

TEST(Content, IsSound) {
    const auto [status, text] = tables("--content '" SOURCE_DIR "/content'");
    EXPECT_EQ(status, 0);
    EXPECT_THAT(text, AllOf(HasSubstr("tpl_item.json"), Not(HasSubstr("Faults")), Not(HasSubstr("lead nowhere"))));
    EXPECT_THAT(text, AllOf(Not(HasSubstr("cannot be played")), Not(HasSubstr("Things that"))));
}

TEST(Content, OneRecordCanBeSeen) {
    EXPECT_THAT(tables("item 15202").text, HasSubstr("\"tmplId\": 15202"));
    EXPECT_EQ(tables("--content '" SOURCE_DIR "/content' item 999999999").status, 1);
}

std::filesystem::path copyOfContent() {
    const auto copy = std::filesystem::path(testing::TempDir()) / ("content" + std::to_string(getpid()));
    std::filesystem::remove_all(copy);
    std::filesystem::create_directory(copy);
    for (const char* part : {"template", "scene", "stageList", "server"})
        std::filesystem::copy(std::filesystem::path(SOURCE_DIR "/content") / part, copy / part,
                              std::filesystem::copy_options::recursive);
    return copy;
}

struct FaultyFile {
    const char* file;
    const char* text;
    std::vector<const char*> told;
};

const FaultyFile faultyFiles[] = {
    {"template/tpl_goods.json",
     R"([{"tmplId": 1, "itemId": 888888, "name": 3, "moneyTipe": 1}])",
     {"record 1: \"name\" is not a text", "record 1: \"moneyTipe\" is read by nobody", "names ItemTemplate 888888"}},
    {"template/tpl_animation_handler.json",
     R"([{"tmplId": 1, "ownerType": 201, "ownerTmplId": 1, "spellTmplId": 0, "groupHandlerName": {"name": "waltz"},
          "eventHandlerNames": {"onAttack": "any"}, "animationHandlerNames": [{"name": "stand"}, {"name": "twirl"}]}])",
     {"spine/nipper lacks the animation twirl", "lacks the cue onAttack in the group waltz", "has no handler row"}},
    {"template/tpl_guide.json",
     R"([{"tmplId": 7, "contents": [{"_index": 1, "contents": [{"_index": 2, "contentLogicParam":
          {"eventName": "EventNowhere", "widgetName": "btnNobody", "stageId": 99}}]}]}])",
     {"eventName EventNowhere", "widgetName btnNobody", "stageId 99"}},
    {"template/tpl_instance/101.json", R"({"tmplId": 5555})", {"is not the number in the file's name"}},
};

TEST(Content, FaultsAreReported) {
    const auto copy = copyOfContent();
    for (const FaultyFile& faulty : faultyFiles) std::ofstream(copy / faulty.file) << faulty.text;
    const auto [status, text] = tables("--content " + copy.string());
    EXPECT_EQ(status, 1);
    for (const FaultyFile& faulty : faultyFiles)
        for (const char* words : faulty.told) EXPECT_THAT(text, HasSubstr(words));
    std::filesystem::remove_all(copy);
}

TEST(Content, AFileThatCannotBeReadIsNamed) {
    const auto copy = copyOfContent();
    std::ofstream(copy / "template/tpl_goods.json")
        << R"([{"tmplId": 1, "name": )" << std::string(500'000, '[') << std::string(500'000, ']') << "}]";
    EXPECT_THAT(tables("--content " + copy.string() + " goods 1").text, HasSubstr("nested too deeply"));

    std::ofstream(copy / "template/tpl_goods.json") << "[";
    const Answer broken = tables("--content " + copy.string());
    EXPECT_EQ(broken.status, 1);
    EXPECT_THAT(broken.text, HasSubstr("does not parse"));
    std::filesystem::remove_all(copy);
}

// Takes something out of a table, or writes another value there.
struct Hole {
    const char* file;
    int record;         // 0: the file is one record
    const char* place;  // a JSON pointer
    const char* value;  // null: nothing is left there
    const char* told;
};

void tear(const std::filesystem::path& content, const Hole& hole) {
    rapidjson::Document file;
    std::stringstream text;
    text << std::ifstream(content / hole.file).rdbuf();
    file.Parse(text.str().c_str());
    rapidjson::Value* record = &file;
    for (size_t i = 0; hole.record && i < file.Size(); ++i)
        if (file[i]["tmplId"].GetInt() == hole.record) record = &file[i];
    const rapidjson::Pointer place(hole.place);
    ASSERT_TRUE(place.Get(*record)) << hole.file << " " << hole.record << hole.place;
    if (hole.value)
        place.Set(*record, rapidjson::Document(&file.GetAllocator()).Parse(hole.value), file.GetAllocator());
    else
        place.Erase(*record);
    rapidjson::StringBuffer written;
    rapidjson::Writer writer(written);
    file.Accept(writer);
    std::ofstream(content / hole.file) << written.GetString();
}

// One of each kind, all in one copy.
constexpr Hole holes[] = {
    {"template/tpl_growUpStar.json", 1, "/starGrowths/7", nullptr, "Mara lacks a price or growth for star 7"},
    {"template/tpl_common.json", 128, "/contents/5", nullptr, "Number nine wrench lacks a price or growth for star 6"},
    {"template/tpl_common.json", 181, "/contents/17", nullptr, "Patron 8 lacks a price for energy 18"},
    {"template/tpl_effectattrs.json", 1405, "/dict/65", nullptr,
     "lacks a bonus in bundle 1405 for outfit levels up to 66"},
    {"template/tpl_mob_dict.json", 1, "/dicts/15/minBaseDamage", "500.0", "creatures of level 16 are no stronger"},
    {"template/tpl_item.json", 7001, "/type", "1", "Nipper 1's drop list 7001 has no item of type 4 or 5"},
    {"template/tpl_droplist.json", 7005, "/dropItemList/0/itemTmplId", "2001", "Lamp oil 2001, which never gets home"},
    {"template/tpl_goods.json", 7, "/itemId", "5013", "whistle 5013 is used where it lies, but comes into the bag"},
    {"template/tpl_reward.json", 223, "/dropList", nullptr, "Wreck salvage 6006 has no source"},
    {"template/tpl_item.json", 5015, "/logicType", "\"\"", "Ginger tea 5015 has no use"},
    {"template/tpl_item.json", 4001, "/stageList/0/stageId", "104", "Salt charm 4001 isn't found in stage 104"},
    {"template/tpl_item.json", 4002, "/sourceDescription", "\"the voucher stall\"",
     "Rope knot 4002 doesn't say that it is sold by Marta's shop"},
    {"template/tpl_scoreact.json", 9, "/stageList/0/stageId", "902", "nothing leads to the stage 910, Target practice"},
    {"server/traders.json", 0, "/1/wares/12", nullptr, "nobody sells the goods 221, Fisher's box"},
    {"template/tpl_stage.json", 1108, "/limitKill/0/count", "9", "asks for 9 of monster 2, but"},
    {"template/tpl_instance/908.json", 0, "/ends", "[]", "monster 36 sends walkers, and \"ends\" doesn't say where to"},
    {"template/tpl_monster.json", 31, "/monsterLogicType", "\"WalkMonsterLogic\"",
     "brings walkers, which only a summoner can send anywhere"},
    {"template/tpl_pos.json", 12, "/positionList/2/y", "900",
     "monster 37 has a place outside the ground, at 3200, 900"},
    {"template/tpl_gunInstanceConfig.json", 1, "/partnerPos2Y", "880.0", "a partner stands outside the ground"},
    {"template/tpl_effect.json", 15, "/type", "1", "the effect Dizzy 15 wears the ring of another kind"},
    {"template/tpl_effectInfo.json", 142, "/paramsObj/perLevel", nullptr, "Pearl pays for levels of spell 113"},
    {"template/tpl_reward.json", 33, "/financeList/0/value", "900", "trials: reward 33 pays less than"},
    {"template/tpl_adventure.json", 1, "/dropTableList/1/tmplId", "1018", "The old canal promises item 1018"},
    {"template/tpl_scenes/952.json", 0, "/sections/0/heartbeatEvents/4/monsterSequence/0/isRandom", "0",
     "has a row for the guest 43"},
    {"template/tpl_scenes/103.json", 0, "/sections/0/heartbeatEvents/4/killedFinishEvents", "[]",
     "section 1 waits for event 90, which doesn't move the progress bar"},
    {"template/tpl_monster.json", 54, "/gameBoxSizeZ", "60", "shots from 240 fly through monster 54 at 310"},
    {"template/tpl_dailySign.json", 1, "/rewardList/6/itemId", "5001", "day 7 of the watch book pays its item only"},
    {"template/tpl_face.json", 10, "/paramsObj", "{}", "there is no portrait of Sloe"},
    {"template/tpl_scoreact.json", 3, "/bonusList/0/param1", "60", "The big gun 3 pays for 60 seconds"},
    {"template/tpl_item.json", 5031, "/logicType", "\"ScoreExchnage\"",
     "item 5031, Paper lantern, names the rule \"ScoreExchnage\""},
    {"template/tpl_spell.json", 356, "/logicType", "\"GeneralScofLogic\"", "names the rule \"GeneralScofLogic\""},
    {"template/tpl_effect.json", 307, "/logicType", "\"StunLogik\"", "names the rule \"StunLogik\""},
    {"template/tpl_animation_handler.json", 348, "/groupHandlerName/handler", "\"EnemyAnimationGroup_atack3\"",
     "handler row 348 names the handler \"EnemyAnimationGroup_atack3\""},
    {"template/tpl_item.json", 5021, "/icon", "\"ui/item/hunters-hron.png\"",
     "tpl_item.json shows the picture \"ui/item/hunters-hron.png\""},
    {"template/tpl_monster.json", 222, "/enemyPhase/0/casting_table/0", nullptr,
     "no casting_table of monster 222, The Fog Conductor, has its spell 428"},
};

TEST(Content, EveryKindOfHoleIsNamed) {
    const auto copy = copyOfContent();
    for (const Hole& hole : holes) tear(copy, hole);
    const std::string all = tables("--content " + copy.string()).text, text = all.substr(all.find("\nall "));
    for (const Hole& hole : holes) EXPECT_THAT(text, HasSubstr(hole.told));
    std::filesystem::remove_all(copy);
}

}  // namespace
