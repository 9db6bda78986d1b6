/*
 * Works out the hit points of the bosses in a guild raid's stage and the pay for one battle there.
 * The bosses aren't listed in the stage itself, so they are gathered from the scene file that its
 * template points to. The rules come from the chapter's config and scale the hit points; the
 * caller hands them to the pay.
 */
#include "account/terms/raids.h"

#include <algorithm>

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

const GuildStageConfigTemplate& raidRules(const GuildChapterTemplate& chapter) {
    // Lives until the program ends, so the reference stays valid, and all chapters without rules
    // share it.
    static const GuildStageConfigTemplate none;
    const auto* rules = getTemplate<GuildStageConfigTemplate>(chapter.configTmplId);
    return rules ? *rules : none;
}

std::map<uint32_t, double> raidBosses(const GuildChapterTemplate& chapter, const GuildStageTemplate& stage) {
    constexpr int boss = 3;
    std::map<uint32_t, double> bosses;
    const auto* place = getTemplate<StageTemplate>(stage.stageId);
    if (!place) return bosses;
    const auto count = [&](Row row) {
        const unsigned id = row.id("monsterTmplId").value_or(0);
        const auto* monster = getTemplate<MonsterTemplate>(id);
        if (!monster || monster->type != boss) return;
        const auto* level = MonsterDict::getDictContent(monster->levelDictId, place->monsterDictLevel);
        // Each appearance adds to the boss's entry. With hpMax 1000 and ratios of 2, 1.5 and 1,
        // one appearance gives 3000 and two give 6000. A boss without a row for this dictionary
        // level gets no entry.
        if (level)
            bosses[id] += float(level->hpMax) * monster->hpMaxRatio * chapter.hpDifficultRatio *
                          float(raidRules(chapter).bossBloodRatio);
    };
    // The table of scenes belongs to the battle that runs.
    DataFile scene("template/tpl_scenes/" + std::to_string(place->generalInstanceTmplId) + ".json");
    // Monsters stand three levels deep: sections, their heartbeat events, and the sequence in
    // each. Monsters placed elsewhere in the scene aren't counted.
    Row(scene.object(), scene).each("sections", [&](Row section) {
        section.each("heartbeatEvents", [&](Row event) { event.each("monsterSequence", count); });
    });
    return bosses;
}

// The cap by level holds only for the share that hurt earns. With a base of 100, a ratio of 0.5,
// hurt of 1000, a cap of 300 and 50 for the last blow, the pay is 100 + 300 + 50 = 450. Without
// the cap's dictionary the 500 count in full.
int64_t raidPay(const GuildStageConfigTemplate& rules, int level, double hurt, bool isLastBlow) {
    const auto* most = getTemplate<CommonDictTemplate>(rules.hurtRewardDictId);
    const auto forHurt = int64_t(hurt * rules.hurtRewardMoneyRatio);
    return rules.rewardMoney + std::min<int64_t>(forHurt, most ? most->getValue(level).getIntValue() : forHurt) +
           (isLastBlow ? rules.endAttackRewardMoney : 0);
}

}  // namespace qd
