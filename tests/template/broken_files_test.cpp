// Whatever a data file holds: its sound records are kept, one line in the log names the fault, the start goes on.
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/loaders.h"
#include "template/data_folder.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

std::string repeat(const std::string& text, int times) {
    std::string all;
    for (int i = 0; i < times; ++i) all += text;
    return all;
}

class BrokenFiles : public DataFolder {
 protected:
    const auto& items(const std::string& text) {
        return load<qd::ItemTemplate>(LoadAllItemTemplate, "template/tpl_item.json", text);
    }
};

TEST_F(BrokenFiles, KeepWhatIsSound) {
    const std::string sound = "{'tmplId': 1, 'name': 'Lamp oil'}";
    const struct {
        const char* what;
        std::string text;
        size_t records;
        std::vector<std::string> words;  // of the line in the log; none: no line
    } cases[] = {
        {"sound", "[" + sound + "]", 1, {}},
        {"missing keys and nulls", "[" + sound + ", {'tmplId': 2, 'name': null}]", 2, {}},
        {"empty file", "", 0, {"tpl_item.json", "empty"}},
        {"cut off", "[" + sound + ", {'tmplId': 2, 'na", 0, {"tpl_item.json"}},
        {"not a list", sound, 0, {"tpl_item.json", "list"}},
        {"one element is no record", "[" + sound + ", 7, {'tmplId': 3}]", 1, {"number 2", "not an object"}},
        {"mistyped",
         "[" + sound + ", {'tmplId': 2, 'price': 'dear', 'level': 3}]",
         2,
         {"record 2", "price", "whole number"}},
        {"mistyped in a list", "[{'tmplId': 2, 'stageList': [101]}]", 1, {"record 2", "stageList", "an object"}},
        {"much mistyped", "[" + repeat("{'tmplId': 2, 'name': 5},", 99) + sound + "]", 2, {"name", "98 more"}},
        {"nested without end", repeat("[", 2'000'000), 0, {"tpl_item.json"}},
        {"nested deeply", "[" + sound + "," + repeat("[", 2'000'000) + repeat("]", 2'000'000) + "]", 1, {"number 2"}},
    };
    for (const auto& [what, text, records, words] : cases) {
        SCOPED_TRACE(what);
        log.all.clear();
        EXPECT_EQ(items(text).size(), records);
        ASSERT_EQ(log.all.size(), words.empty() ? 0 : 1);
        for (const auto& word : words) EXPECT_THAT(log.all[0], HasSubstr(word));
    }
}

TEST_F(BrokenFiles, AMistypedKeyLeavesTheOthers) {
    const auto* item = items("[{'tmplId': 2, 'price': 'dear', 'iconShowType': [], 'level': 3}]").getTemplate(2);
    EXPECT_EQ(item->price, 0);
    EXPECT_EQ(item->iconShowType, 1);
    EXPECT_EQ(item->level, 3);
}

TEST_F(BrokenFiles, AHugeFileIsRead) {
    std::string text = "[";
    for (int id = 1; id < 200'000; ++id) text += "{'tmplId': " + std::to_string(id) + ", 'name': 'Lamp oil'},";
    EXPECT_EQ(items(text + "{'tmplId': 200000}]").size(), 200'000);
    EXPECT_THAT(log.all, IsEmpty());
}

TEST_F(BrokenFiles, EventsInsideEventsEndSomewhere) {
    const int depth = 100'000;
    put("template/tpl_scenes/5.json", "{'sections': [{'enterEvents': " + repeat("[{'killedFinishEvents': ", depth) +
                                          "[]" + repeat("}]", depth) + "}]}");
    LoadSceneTemplates(5);
    EXPECT_EQ(qd::getTemplate<qd::SceneTemplate>(5)->sections.size(), 1);
    EXPECT_THAT(log.all, ElementsAre(HasSubstr("nested too deeply")));
    ClearSceneTemplates(5);
}

TEST_F(BrokenFiles, AMissingStageStillHasARecord) {
    LoadInstanceTemplates(9);
    const auto* instance = qd::getTemplate<qd::InstanceTemplate>(9);
    ASSERT_TRUE(instance);
    EXPECT_THAT(instance->scenes, IsEmpty());
    EXPECT_EQ(instance->fails.size(), 2);
    EXPECT_THAT(log.all, ElementsAre(HasSubstr("tpl_instance/9.json failed: The file is missing")));
    ClearInstanceTemplates(9);
}

TEST_F(BrokenFiles, EndTheChainOfTheirShop) {
    put("template/tpl_goods.json", "[{'tmplId': 1}]");
    put("template/tpl_trader.json", "[");
    load<qd::GoodsTemplate>(LoadAllShopTemplates, "template/tpl_shopping_center.json", "[{'tmplId': 1}]");
    EXPECT_TRUE(qd::getTemplate<qd::GoodsTemplate>(1));
    EXPECT_FALSE(qd::getTemplate<qd::MallShelfTemplate>(1));
    EXPECT_EQ(log.all.size(), 1);
}

TEST_F(BrokenFiles, WithoutAnyFileTheStartGoesOn) {
    loadAllTemplates();
    loadTexts();
    EXPECT_GT(log.all.size(), 50);
}

}  // namespace
