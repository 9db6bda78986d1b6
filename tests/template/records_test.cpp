// How the loaders read values, where that is not plain.
#include <set>

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/BarrageConfig.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/GuildTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MapTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/TemplateReader.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/Template/drop_packs.h"
#include "base/event.h"
#include "template/data_folder.h"

namespace qd {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using testing::SizeIs;

using Records = DataFolder;

TEST_F(Records, NumbersKeepWhatFitsTheField) {
    const auto& items =
        load<ItemTemplate>(LoadAllItemTemplate, "template/tpl_item.json",
                           "[{'tmplId': 1, 'quality': 300, 'price': 4000000000}, {'tmplId': 1, 'quality': 2}]");
    EXPECT_EQ(items.getTemplate(1)->quality, 44);  // and the first record of an id counts
    EXPECT_EQ(items.getTemplate(1)->price, 0);

    const auto& attributes = load<AttributeTemplate>(LoadAllAttributeTemplates, "template/tpl_attribute.json",
                                                     "[{'tmplId': 1, 'baseWorth': 2.5, 'powerCoefficient': 2}]");
    EXPECT_EQ(attributes.getTemplate(1)->baseWorth, 2.5f);
    EXPECT_EQ(attributes.getTemplate(1)->powerCoefficient, 2) << "a whole number will do for a fraction";
}

TEST_F(Records, DefaultsOfAbsentKeys) {
    const auto& monsters =
        load<MonsterTemplate>(LoadAllMonsterTemplates, "template/tpl_monster.json", "[{'tmplId': 1}]");
    EXPECT_EQ(monsters.getTemplate(1)->monsterLogicType, "DefaultMonsterLogic");
    EXPECT_EQ(monsters.getTemplate(1)->hateRange, -1);

    const auto& stages =
        load<StageTemplate>(LoadAllStageTemplates, "template/tpl_stage.json",
                            "[{'tmplId': 1, 'stageLevel': 7}, {'tmplId': 2, 'stageLevel': 7, 'monsterDictLevel': 9}]");
    EXPECT_EQ(stages.getTemplate(1)->monsterDictLevel, 7);
    EXPECT_EQ(stages.getTemplate(2)->monsterDictLevel, 9);

    put("template/tpl_adventureDifficulty.json", "[]");
    const auto& adventures =
        load<AdventureTemplate>(LoadAllAdventureTemplates, "template/tpl_adventure.json",
                                "[{'tmplId': 1, 'level': 7}, {'tmplId': 2, 'level': 7, 'avatarLevel': 9}]");
    EXPECT_EQ(adventures.getTemplate(1)->avatarLevel, 7);
    EXPECT_EQ(adventures.getTemplate(2)->avatarLevel, 9);
}

TEST_F(Records, KindsAreCountedFromOneInTheFiles) {
    const auto& contests = load<ActivityTemplate>(LoadAllActivityTemplates, "template/tpl_scoreact.json",
                                                  "[{'tmplId': 1, 'type': 1}, {'tmplId': 2, 'type': 2}]");
    EXPECT_TRUE(contests.getTemplate(1)->isDaily());
    EXPECT_FALSE(contests.getTemplate(2)->isDaily());

    for (const auto& [written, mask] : {std::pair(1, 2), {2, 4}, {3, 8}, {0, 1}, {4, 1}, {-1, 1}}) {
        const auto& spells = load<SpellTemplate>(LoadAllSpellTemplates, "template/tpl_spell.json",
                                                 "[{'tmplId': 1, 'spellTargetType': " + std::to_string(written) + "}]");
        EXPECT_EQ(spells.getTemplate(1)->spellTargetType, mask) << written;
    }
}

TEST_F(Records, AGunsPricesAreThoseOfItsRankAndLevel) {
    const auto& weapons =
        load<WeaponTemplate>(LoadAllWeaponTemplates, "template/tpl_weapon.json",
                             "[{'tmplId': 1, 'rankInfoMap': [{'rank': 2, 'moneyType': 1, 'moneyConsume': 500,"
                             "'itemsConsume': [{'type': 2001, 'num': 3}], 'itemsDecom': [{'type': 2002, 'num': 4}]}],"
                             "'levelUpItemConsume': [{'level': 7, 'items': [{'tmplId': 2003, 'num': 5}]}]}]");
    const auto price = [](const std::vector<WeaponItemInfo>& list) {
        return list.size() == 1 ? std::pair(list[0].id, list[0].count) : std::pair(0, 0);
    };
    const WeaponRankInfo& rank = weapons.getTemplate(1)->rankInfoMap.at(2);
    EXPECT_THAT(price(rank.moneyCost), Pair(1, 500));
    EXPECT_THAT(price(rank.itemCost), Pair(2001, 3));
    EXPECT_THAT(price(rank.decomposition), Pair(2002, 4));
    EXPECT_THAT(price(weapons.getTemplate(1)->levelUpItemConsume.at(7)), Pair(2003, 5));
}

TEST_F(Records, SkillsAndGiftsKeepTheirOrder) {
    const auto& heroes = load<AvatarTemplate>(LoadAllAvatarTemplates, "template/tpl_avatar.json",
                                              "[{'tmplId': 1, 'spells': [{'spellTmplId': 30}, {'spellTmplId': 10}]}]");
    EXPECT_EQ(heroes.getTemplate(1)->spells.at(30)._index, 0);
    EXPECT_EQ(heroes.getTemplate(1)->spells.at(10)._index, 1);

    const auto& months =
        load<SignInTemplate>(LoadAllSignInTemplates, "template/tpl_dailySign.json",
                             "[{'tmplId': 1, 'rewardList': [{'signCount': 2, 'itemId': 7}, {'signCount': 1}]}]");
    EXPECT_EQ(months.getTemplate(1)->rewardList.at(2).itemId, 7);
    EXPECT_EQ(months.getTemplate(1)->rewardList.at(1).itemId, 0);

    put("template/tpl_groupStageConfig.json", "[]");
    const auto& raids = load<GuildChapterTemplate>(
        LoadAllGuildChapterTemplates, "template/tpl_groupStageChapter.json",
        "[{'tmplId': 1, 'stageList': [{'rewardList': [{'stagePlan': 100, 'rewardId': 9}, {'stagePlan': 50}]}]}]");
    EXPECT_EQ(raids.getTemplate(1)->stageList.at(0).rewardList.back().rewardId, 9) << "for all of the way";
}

TEST_F(Records, AStarRaisesTheAttributesOfItsLastList) {
    const auto& weapons = load<WeaponTemplate>(LoadAllWeaponTemplates, "template/tpl_weapon.json",
                                               "[{'tmplId': 1, 'starAttrList': ["
                                               "{'star': 1, 'attrList': [{'attrId': 3}, {'attrId': 5}]},"
                                               "{'star': 2, 'attrList': [{'attrId': 3}]},"
                                               "{'star': 2, 'attrList': [{'attrId': 7}]}]}]");
    EXPECT_THAT(weapons.getTemplate(1)->starAttrList, ElementsAre(Pair(1, ElementsAre(3, 5)), Pair(2, ElementsAre(7))));
}

TEST_F(Records, GainsAreThoseOfTheWrittenNumbers) {
    load<AttributeTemplate>(LoadAllAttributeTemplates, "template/tpl_attribute.json",
                            "[{'tmplId': 1, 'showType': 'int'}, {'tmplId': 2, 'showType': 'float'}]");
    const auto gains = [](uint16_t id, float before, float after) {
        return writtenChanges({{id, {before, before}}}, {{id, {after, after}}});
    };
    EXPECT_EQ(gains(1, 271.9f, 283.1f), (AttributeChanges{{1, 12}}));
    EXPECT_EQ(gains(1, 10.2f, 10.99999f), (AttributeChanges{{1, 1}}));
    EXPECT_EQ(gains(1, 10.2f, 10.7f), AttributeChanges{});
    EXPECT_EQ(gains(2, 0.25f, 0.75f), (AttributeChanges{{2, 0.5f}}));
}

TEST_F(Records, AttributeBundlesByLevel) {
    const auto bundle = [](int key) {
        return "{'key': " + std::to_string(key) + ", 'attrs': [{'attrId': 3, 'value1': 5}]}";
    };
    const auto& dicts =
        load<AttrGroupDictTemplate>(LoadAllAttrGroupDictTemplates, "template/tpl_effectattrs.json",
                                    "[{'tmplId': 1, 'dict': [" + bundle(1) + "," + bundle(0) + "," + bundle(4) +
                                        "]}, {'tmplId': 2, 'dict': [" + bundle(0) + "," + bundle(900) + "]}]");
    EXPECT_THAT(dicts.getTemplate(1)->getAttrList(4), ElementsAre(Pair(3, Pair(5, 5))));
    EXPECT_THAT(dicts.getTemplate(1)->getAttrList(0), IsEmpty()) << "keys count from 1";
    EXPECT_THAT(dicts.getTemplate(2)->getAttrList(0), SizeIs(1)) << "but with large gaps any key will do";
}

TEST_F(Records, ConstantsOutsideTheirTable) {
    load<CommonDictTemplate>(LoadAllCommonDicts, "template/tpl_common.json",
                             "[{'tmplId': 8, 'keyType': 'int', 'valueType': 'int',"
                             " 'contents': [{'key': 1, 'value': 10}, {'key': 3, 'value': 30}]}]");
    EXPECT_EQ(getCommonDictValue(8, 3), 30);
    EXPECT_EQ(getCommonDictValue(8, 2), 0);
    EXPECT_EQ(getCommonDictValue(9, 1), 0);
    EXPECT_EQ(getCommonDictValueUtil(8, 99, true).getIntValue(), 30);
}

TEST_F(Records, MonstersGrowByLevel) {
    load<MonsterDict>(LoadAllMonsterDicts, "template/tpl_mob_dict.json",
                      "[{'tmplId': 1, 'dicts': [{'level': 1, 'hpMax': 50}, {'level': 2, 'hpMax': 70}]}]");
    EXPECT_EQ(MonsterDict::getDictContent(1, 1)->hpMax, 50);
    EXPECT_EQ(MonsterDict::getDictContent(1, 2)->hpMax, 70);
    EXPECT_FALSE(MonsterDict::getDictContent(1, 0));
    EXPECT_FALSE(MonsterDict::getDictContent(1, 3));
    EXPECT_FALSE(MonsterDict::getDictContent(2, 1));
}

TEST_F(Records, TextsAndErrors) {
    put("template/tpl_uistring.json", "[{'strId': 'quay', 'strContent': 'The Long Quay'}]");
    put("template/tpl_error.json", "[{'errorId': 12, 'error': 'Not enough coins'}]");
    LoadAllStringTemplates();
    LoadAllErrorTemplates();
    EXPECT_EQ(getUIString("quay"), "The Long Quay");
    EXPECT_EQ(getUIString("no such key"), "no such key");
    EXPECT_EQ(getErrorString(-12), "Not enough coins");
    EXPECT_EQ(getErrorString(987654), "error code : 987654");

    put("template/tpl_uistring.json", "[{'strId': 'quay', 'strContent': 'The Short Quay'}]");
    LoadAllStringTemplates();
    EXPECT_EQ(getUIString("quay"), "The Short Quay") << "an update has changed it";
}

TEST_F(Records, BrokenTextsAndErrorsAreLeftOut) {
    put("template/tpl_uistring.json",
        "[{'strId': 'pier', 'strContent': 5}, 7, {'strId': 'lamp', 'strContent': 'Lamp'}]");
    put("template/tpl_error.json", "[{'errorId': 13, 'error': []}, {'errorId': '14', 'error': 'No room'}]");
    LoadAllStringTemplates();
    LoadAllErrorTemplates();
    EXPECT_EQ(getUIString("pier"), "pier");
    EXPECT_EQ(getUIString("lamp"), "Lamp");
    EXPECT_EQ(getErrorString(13), "error code : 13");
    EXPECT_THAT(log.all, ElementsAre(HasSubstr("record pier"), HasSubstr("record 13")));
}

TEST_F(Records, APartOfAnotherTypeCountsAsAbsent) {
    const auto& lent =
        load<PartnerTemporaryTemplate>(LoadAllPartnerTemporaryTemplates, "template/tpl_partnerTemporary.json",
                                       "[{'tmplId': 1, 'weapon': {}, 'equip': 3}]");
    EXPECT_EQ(lent.getTemplate(1)->weapon->rank, 1);
    EXPECT_FALSE(lent.getTemplate(1)->equip);

    const auto& partners = load<PartnerTemplate>(LoadAllPartnerTemplates, "template/tpl_partner.json",
                                                 "[{'tmplId': 1, 'selectSpellListForBuff': {'spellList': 4},"
                                                 " 'selectSpellListForSkill': {'spellList': []}}]");
    EXPECT_THAT(partners.getTemplate(1)->spellGroups, ElementsAre(testing::Key(3)));

    put("template/tpl_scenes/1.json", "{'sectionList': 2, 'sections': [{}]}");
    LoadSceneTemplates(1);
    EXPECT_THAT(getTemplate<SceneTemplate>(1)->sections, SizeIs(1));
    ClearSceneTemplates(1);
}

TEST_F(Records, AnItemOfAnUnknownQualityHasNoFrame) {
    load<QualityTemplate>(LoadAllQualityTemplate, "template/tpl_quality.json",
                          "[{'tmplId': 1, 'itemFrame': 'whole', 'fragmentFrame': 'shard'}]");
    EXPECT_EQ((ItemTemplate{.quality = 1}.getFrame()), "whole");
    EXPECT_EQ((ItemTemplate{.iconShowType = 2, .quality = 1}.getFrame()), "shard");
    EXPECT_EQ((ItemTemplate{.quality = 9}.getFrame()), "");
}

TEST_F(Records, AnItemTellsWhereItComesFrom) {
    load<RecipeTemplate>(LoadAllRecipeTemplate, "template/tpl_compoundRecipe.json", "[{'tmplId': 4}]");
    EXPECT_TRUE((ItemTemplate{.stageList = {101}}.isHaveSource()));
    EXPECT_TRUE((ItemTemplate{.recipeTmplId = 4}.isHaveSource()));
    EXPECT_TRUE((ItemTemplate{.sourceDescription = "the voucher stall"}.isHaveSource()));
    EXPECT_FALSE((ItemTemplate{.recipeTmplId = 5}.isHaveSource()));
}

TEST_F(Records, ABoxInAPackIsOpenedOrGivenAsWell) {
    load<ItemTemplate>(LoadAllItemTemplate, "template/tpl_item.json",
                       "[{'tmplId': 1, 'type': 4}, {'tmplId': 2, 'type': 5}, {'tmplId': 3}, {'tmplId': 4},"
                       "{'tmplId': 5, 'type': 5}]");
    load<DropListTempLate>(LoadAllDropListTempLate, "template/tpl_droplist.json",
                           "[{'tmplId': 1, 'dropItemList': ["
                           "{'itemTmplId': 2, 'minDropNumber': 1, 'maxDropNumber': 1}, {'itemTmplId': 9},"
                           "{'itemTmplId': 4, 'minDropNumber': 2, 'maxDropNumber': 5}]},"
                           "{'tmplId': 2, 'dropItemList': ["
                           "{'itemTmplId': 4, 'weight': 0}, {'itemTmplId': 3, 'weight': 10, 'maxDropNumber': 3}]},"
                           "{'tmplId': 5, 'dropItemList': [{'itemTmplId': 5, 'weight': 1}]}]");
    using Gifts = std::vector<std::pair<unsigned, int>>;
    const auto open = [](BoxInside boxInside, unsigned pack = 1) {
        Gifts gifts;
        const auto most = [](int, int to) { return to; };
        openPack(pack, most, [&](unsigned item, int count) { gifts.emplace_back(item, count); }, boxInside);
        return gifts;
    };
    EXPECT_EQ(open(BoxInside::replaced), (Gifts{{3, 3}, {4, 5}})) << "an unknown item is passed over";
    EXPECT_EQ(open(BoxInside::beside), (Gifts{{3, 3}, {2, 1}})) << "an unknown item ends the list";
    EXPECT_EQ(open(BoxInside::replaced, 5), Gifts()) << "it lies in itself";
}

TEST_F(Records, CommentsAlwaysHaveColours) {
    put("template/tpl_barrageConfig.json", "{'colors': [], 'contents': [{'content': 'Ahoy', 'colorSide': '#FF8000'}]}");
    LoadBarrageTemplateConfig();
    EXPECT_EQ(barrageConfig()->contents.at(0).color, 0xFFFFFF);
    EXPECT_EQ(barrageConfig()->contents.at(0).colorSide, 0xFF8000);
}

TEST_F(Records, PlacesAreGivenInGameSpace) {
    put("scene/maps.json", "['scene/json/quay.json']");
    const auto& maps = load<MapTemplate>(LoadAllMapTemplates, "scene/json/quay.json",
                                         "{'entity': {'tmplId': 1, 'cordWidth': 20, 'cordHeight': 20}}");
    EXPECT_EQ(maps.getTemplate(1)->cordHeight, 58);

    put("template/tpl_instance/1.json", "{'startY': 342}");
    LoadInstanceTemplates(1);
    EXPECT_EQ(getTemplate<InstanceTemplate>(1)->startY, 999);
    ClearInstanceTemplates(1);
}

TEST_F(Records, ScenesDrawTheirSections) {
    load<SectionGroupTemplate>(LoadAllSectionGroupTemplates, "template/tpl_sectionGroup.json",
                               "[{'sectionId': 1}, {'sectionId': 2}, {'sectionId': 3}]");
    std::set<int> all;
    const auto drawn = [&](int amount) {
        put("template/tpl_scenes/1.json",
            "{'sectionList': [1, 2, 3], 'initSectionNum': " + std::to_string(amount) + "}");
        LoadSceneTemplates(1);
        std::set<int> ids;
        for (const auto& section : getTemplate<SceneTemplate>(1)->sections) ids.insert(section->sectionId);
        ClearSceneTemplates(1);
        all.insert(ids.begin(), ids.end());
        return ids.size();
    };
    for (int i = 0; i < 20; ++i) EXPECT_EQ(drawn(2), 2);
    EXPECT_THAT(all, SizeIs(3)) << "other ones each time";
    EXPECT_EQ(drawn(3), 3);
    EXPECT_EQ(drawn(4), 0) << "more than there are";
    TemplateManager<SectionGroupTemplate>::getInstance()->removeTemplate(2);
    EXPECT_EQ(drawn(3), 2) << "a missing group is passed over";
    EXPECT_THAT(log.all, ElementsAre(HasSubstr("section group 2")));
}

TEST_F(Records, StagesComeAndGoByEvent) {
    put("template/tpl_instance/1.json", "{'scenes': [7]}");
    const TemplateReader reader;
    unsigned id = 1;
    base::Events::get().dispatch("loadingInstanceTemplate", &id);
    ASSERT_TRUE(getTemplate<InstanceTemplate>(1));
    EXPECT_THAT(getTemplate<InstanceTemplate>(1)->scenes, ElementsAre(7));
    base::Events::get().dispatch("clearInstanceTemplate", &id);
    EXPECT_FALSE(getTemplate<InstanceTemplate>(1));
}

}  // namespace
}  // namespace qd
