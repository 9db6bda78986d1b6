#include "account/terms/raids.h"

#include <algorithm>

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

const GuildStageConfigTemplate& raidRules(const GuildChapterTemplate& chapter) {
    static const GuildStageConfigTemplate none;
    const auto* rules = getTemplate<GuildStageConfigTemplate>(chapter.configTmplId);
    return rules ? *rules : none;
}

std::map<uint32_t, double> raidBosses(const GuildChapterTemplate& chapter, const GuildStageTemplate& stage) {
    constexpr int boss = 3;
    std::map<uint32_t, double> bosses;
    const auto* place = getTemplate<StageTemplate>(stage.stageId);
    if (!place) return bosses;
    const auto id = unsigned(place->generalInstanceTmplId);
    if (!getTemplate<SceneTemplate>(id)) LoadSceneTemplates(id);  // and kept: a battle there may have begun meanwhile
    const auto* scene = getTemplate<SceneTemplate>(id);
    if (!scene) return bosses;
    for (const auto& section : scene->sections)
        for (const SectionEvent& event : section->heartbeatEvents)
            for (const MonsterSequence& row : event.monsterSequence) {
                const auto* monster = getTemplate<MonsterTemplate>(row.monsterTmplId);
                if (!monster || monster->type != boss) continue;
                const auto* level = MonsterDict::getDictContent(monster->levelDictId, place->monsterDictLevel);
                if (level)
                    bosses[row.monsterTmplId] += float(level->hpMax) * monster->hpMaxRatio * chapter.hpDifficultRatio *
                                                 float(raidRules(chapter).bossBloodRatio);
            }
    return bosses;
}

int64_t raidPay(const GuildStageConfigTemplate& rules, int level, double hurt, bool isLastBlow) {
    const auto* most = getTemplate<CommonDictTemplate>(rules.hurtRewardDictId);
    const auto forHurt = int64_t(hurt * rules.hurtRewardMoneyRatio);
    return rules.rewardMoney + std::min<int64_t>(forHurt, most ? most->getValue(level).getIntValue() : forHurt) +
           (isLastBlow ? rules.endAttackRewardMoney : 0);
}

}  // namespace qd
