// Effects that bring monsters into the battle, wave by wave, or stones down on it.
#include <algorithm>
#include <cmath>

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/SummonMonsterTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "account/GameAccount.h"
#include "core/clock.h"
#include "core/random.h"
#include "rules/effects/effect_rules.h"
#include "rules/fighting/summoning.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

namespace qd {

namespace {

// Walks through the waves of one summoning and counts what lives of them. It belongs to the effect, whose beat drives
// it and whose events tell how far it is.
class SunmonMonster : public RefObject {
 public:
    SunmonMonster(const GeneralGameObject& owner, GameEffect& effect, const SummonMonsterTemplate& record, bool notify,
                  int survivalLevel)
        : effect(&effect), owner(owner.getId()), record(record), notify(notify) {
        if (record.survivalTmplId != -1) survival = getTemplate<SurvivalChallengeTemplate>(record.survivalTmplId);
        if (survival) baseWave = getCommonDictValueUtil(survival->initWaveDictId, survivalLevel, true).getIntValue();
        tell(ev::LimitSunmonMonsterNumEvent, record.amountLimit);
    }

    void update() {
        std::erase_if(summoned, [](Id id) {
            const auto monster = findObject<GameMonster>(id);
            return !monster || !monster->isLive();
        });
        if (waveIndex > 0 && notify) tell(ev::CurSunmonMonsterNumEvent, int(summoned.size()));
        if (waveIndex < waveCount()) playWave(record.spawnWaves[waveIndex]);
        if (waveIndex < waveCount() || !record.isLoop) return;
        ++loopPass;
        waveIndex = 0;
    }

    void once() {
        waveIndex = 0;
        if (record.spawnWaves.empty()) return;
        readLevelFactor(0);
        spawn(record.spawnWaves.front());
    }

    bool checkOnceOver() {
        std::erase_if(summoned, [](Id id) {
            const auto monster = findObject<GameMonster>(id);
            return !monster || !monster->isActive();
        });
        return summoned.empty();
    }

    int endPositionId = -1;

 private:
    enum Phase { announces, waits, spawns, pauses };

    int waveCount() const { return int(record.spawnWaves.size()); }
    int64_t waited() const { return (GetBattleTime() - startTime) / 1000; }  // seconds

    template <class Payload>
    void tell(Ev<Payload> event, Payload data) {
        if (effect) emit(*effect, event, data);
    }

    void playWave(const SpawnsWave& wave) {
        switch (phase) {
            case announces:
                return announce(wave);
            case waits:
                if (waited() > wave.waittingTime) phase = spawns;
                return;
            case spawns:
                return spawnBatch(wave);
            case pauses:
                if (waited() > wave.interval) phase = spawns;
                return;
        }
    }

    void announce(const SpawnsWave& wave) {
        if (!wave.startMessge.empty())
            tell(ev::ShowBeforeSunmonMonsterMessgeEvent, InstanceStartTips{wave.waittingTime, wave.startMessge});
        phase = waits;
        spawnCount = 0;
        if (notify) tell(ev::SunmonMonsterSeqEvent, waveIndex + 1);
        if (effect) emit(*effect, ev::SunmonMonsterPlayAniEvent);
        readLevelFactor(waveIndex + 1);
    }

    void readLevelFactor(int wave) {
        const auto* factors = getTemplate<CommonDictTemplate>(record.monsterWaveDictId);
        const AnyValue& factor = factors ? factors->getValue(unsigned(wave)) : AnyValue::Null;
        if (factor.valueType() == value_t::Double) levelFactor = factor.getFloatValue();
    }

    void spawnBatch(const SpawnsWave& wave) {
        constexpr int forEver = -1;
        if (wave.spawnEndmode == 0 && !summoned.empty()) return;
        if (record.amountLimit != -1 && int(summoned.size()) >= record.amountLimit) return;
        const auto isDone = [&] { return wave.loopTimes != forEver && spawnCount >= wave.loopTimes; };
        if (isDone()) return;
        spawn(wave);
        phase = pauses;
        startTime = GetBattleTime();
        if (remaining != 0) return;
        ++spawnCount;
        if (!isDone()) return;
        ++waveIndex;
        if (notify) tell(ev::SunmonMonsterSeqOverEvent, waveIndex);
        phase = announces;
    }

    // As many of the batch as there is room for; the rest comes with the next spawn.
    std::vector<MonsterSequence> chooseMonsters(const SpawnsWave& wave) {
        const int entries = int(wave.monsterSequence.size());
        if (entries == 0) return {};
        const int room = record.amountLimit == -1 ? INT32_MAX : record.amountLimit - int(summoned.size());
        if (remaining < 1) {
            remaining = wave.amount;
            randomEntry = random_between(0, entries - 1);
            orderedEntry = orderedCount = 0;
        }
        const int count = std::max(0, std::min(remaining, room));
        remaining -= count;
        std::vector<MonsterSequence> chosen;
        constexpr int oneKind = 0;
        for (int i = 0; i < count; ++i)
            chosen.push_back(wave.spawnMonsterMode == oneKind ? wave.monsterSequence[randomEntry] : nextInOrder(wave));
        return chosen;
    }

    MonsterSequence nextInOrder(const SpawnsWave& wave) {
        if (orderedCount >= wave.monsterSequence[orderedEntry].amount) {
            orderedEntry = (orderedEntry + 1) % int(wave.monsterSequence.size());
            orderedCount = 0;
        }
        ++orderedCount;
        MonsterSequence row = wave.monsterSequence[orderedEntry];
        row.monsterLogic.clear();
        return row;
    }

    void spawn(const SpawnsWave& wave) {
        const auto summoner = findObject<GameMonster>(owner);
        GameScene* scene = summoner ? summoner->getScene() : nullptr;
        GameSection* section = scene ? scene->getGameSection(summoner->sectionId) : nullptr;
        if (!section || isOver(*summoner)) return;
        const auto monsters = chooseMonsters(wave);
        const auto points = drawPoints(wave.positionListId, monsters.size());
        for (size_t i = 0; i < points.size(); ++i)
            createOneEnemy(*section, wave, monsters[i], referencePoint(points[i], wave.referenceType, *summoner));
    }

    // Nobody comes any more, though the summoner may live on beyond the edge of the screen.
    static bool isOver(const GameMonster& summoner) {
        const GameInstance* instance = instanceOf(summoner);
        return instance && instance->isOver();
    }

    void createOneEnemy(GameSection& section, const SpawnsWave& wave, MonsterSequence row, const Point2D& at) {
        row.amount = 1;
        if (row.monsterLogic.empty()) row.monsterLogic = wave.monsterLogic;
        float growth = 1;
        int level = -1, dictLevel = -1;
        if (survival) {
            announceSurvivalWave();
            growth = std::pow(survival->additionRatio, float(waveIndex));
            level = getCommonDictValueUtil(survival->monsterWaveLevelDictId, baseWave, true).getIntValue();
            dictLevel = getCommonDictValueUtil(survival->monsterWaveDataLevelDictId, baseWave, true).getIntValue();
        }
        const Id id = GameWorld::getInstance()->newId(ObjectKind::Monster);
        const Ref<GameMonster> monster(
            section.spawnMonster(id, row, at, 0, row.monsterLogic, levelFactor, dictLevel, level, growth));
        if (!monster) return;
        summoned.push_back(id);
        monster->endPositionId = endPositionId;
        if (!effect) return;
        emit(*effect, ev::CreateSunmonMonster, {effect->getId(), &summoned});
        const AnyValue& life = effect->getVariable("delayDeathTime");
        if (life.valueType() == value_t::Int) monster->timingSetMonsterDeath(life.getIntValue());
        if (auto* instance = instanceOf(*monster)) emit(*instance, ev::spawnMonster, *monster);
    }

    void announceSurvivalWave() {
        const int wave = baseWave + waveIndex + waveCount() * loopPass;
        if (std::exchange(lastAnnouncedWave, wave) != wave)
            tell(ev::SunmonMonsterSurvivalCurWaverEvent, WaveNumber{baseWave, wave - baseWave});
    }

    const Weak<GameEffect> effect;
    const Id owner;
    const SummonMonsterTemplate& record;
    const SurvivalChallengeTemplate* survival = nullptr;
    const bool notify;
    std::vector<Id> summoned;
    int64_t startTime = GetBattleTime();
    int waveIndex = 0, loopPass = 0;
    Phase phase = announces;
    int spawnCount = 0, remaining = 0;
    int randomEntry = 0, orderedEntry = 0, orderedCount = 0;
    float levelFactor = 0;
    int baseWave = 0, lastAnnouncedWave = -1;
};

Ref<SunmonMonster> startSummoning(GeneralGameObject& host, GameEffect& effect, bool notify, int survivalLevel) {
    const auto* record = getTemplate<SummonMonsterTemplate>(strictWhole(effect, "sunmonMonsterTmplId"));
    if (!record) return {};
    const auto summoning = Ref<SunmonMonster>::adopt(new SunmonMonster(host, effect, *record, notify, survivalLevel));
    effect.memory = summoning;
    return summoning;
}

SunmonMonster* summoningOf(const GameEffect& effect) { return static_cast<SunmonMonster*>(effect.memory.get()); }

struct SunmonMonsterEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        const auto* record = getTemplate<SummonMonsterTemplate>(strictWhole(*effect, "sunmonMonsterTmplId"));
        if (!record) return;
        const bool isDefence = flag(*effect, "showDefence");
        if (isDefence) emit(*effect, ev::SunmonMonsterSeqNumEvent, int(record->spawnWaves.size()));
        const auto* account = getCurrentGameAccount();
        const auto* match = account->getGameSurvivalChallengeByTmplId(GameAccount::getCurSurvivalTmplId());
        const int survivalLevel = match ? std::min(match->opponentLevel, account->getLevel()) : -1;
        const auto summoning = startSummoning(*host, *effect, isDefence, survivalLevel);
        summoning->endPositionId = roadOf(*host);
        if (record->monsterSummonAniStr.empty()) return;
        listen(*effect, *host, ev::SunmonMonsterPlayAniEvent, [record](GeneralGameObject& host, GameEffect&) {
            if (auto* view = viewOf(host)) view->queue(record->monsterSummonAniStr);
        });
    }
    void heartbeat(GeneralGameObject*, GameEffect* effect) const override {
        if (const Ref<SunmonMonster> summoning{summoningOf(*effect)}) summoning->update();
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override { effect->memory = nullptr; }

 private:
    // The end that the run's data give the summoner's kind.
    static int roadOf(const GeneralGameObject& host) {
        const auto* monster = dynamic_cast<const GameMonster*>(&host);
        const GameInstance* instance = monster ? instanceOf(host) : nullptr;
        if (!instance) return -1;
        for (const auto& [id, end] : instance->getTemplate()->ends)
            if (uint32_t(end.barracksMonsterId) == monster->getTmplId()) return int(id);
        return -1;
    }
};

// When a boss changes into its first phase, monsters come at once; their death ends what protected it.
struct SunmonEssenceMonsterEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        listen(*effect, *host, ev::BossChangPhase, [](GeneralGameObject& host, GameEffect& effect, int& phase) {
            if (phase != 0) return;
            if (const auto summoning = startSummoning(host, effect, false, -1)) summoning->once();
        });
        listen(*effect, *host, ev::MonsterDie, [](GeneralGameObject& host, GameEffect& effect, GameMonster&) {
            if (summoningOf(effect) && summoningOf(effect)->checkOnceOver())
                endEffects(host, strictWhole(effect, "cancelEffectTmplId"));
        });
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override {
        effect->memory = nullptr;
        DebugLog("SunmonEssenceMonsterEffectLogic-unwatchTarget: MonsterDie");
    }
};

// Stones, a second apart. Each carries a step of its own, which outlives the effect.
struct RandomRegionalAttackEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const auto spell = named<GameSpell>(*effect, "spellId");
        const auto* record =
            getTemplate<RandomRegionalAttackTemplate>(strictWhole(*effect, "randomRegionalAttackTmplId"));
        if (!spell || !record || !host->getCurrentTarget()) return;
        VariableContainer tuning;
        copyVariables(*effect, tuning, {"effectRatio", "breakTarget", "damageAttrType", "isWarning", "loopCount"});
        RandomRegionalAttackHelper places(*host, *record);
        constexpr int apart = 1000;
        for (unsigned i = 0; i < record->amount; ++i)
            GameWorld::getInstance()->callLater(i * apart, [=, spellId = spell->getId(), at = places.getPos()] {
                dropStone(spellId, *record, at, tuning);
            });
    }

 private:
    static void dropStone(Id spellId, const RandomRegionalAttackTemplate& record, const GamePosition& at,
                          const VariableContainer& tuning) {
        const auto spell = findObject<GameSpell>(spellId);
        if (!spell || !BattleView::running()) return;
        const auto step = newStep(*spell);
        copyVariables(tuning, *step, {"effectRatio", "breakTarget", "damageAttrType", "isWarning", "loopCount"});
        step->setVariable("randomStoneAttackRadius", record.attackRadius);
        step->setVariable("stoneX", double(at.x));
        step->setVariable("stoneZ", double(at.z));
        SpellObjectShow stone;
        stone.what = SpellObjectShow::randomStone;
        stone.resId = record.animationResourceId;
        stone.loop = record.animation;
        stone.actionId = step->getId();
        stone.at = at;
        stone.radius = record.attackRadius;
        stone.scale = 0.7f;
        BattleView::running()->throwSpellObject(stone);
    }
};

// Burning drops round the host.
struct FireRainEffectLogic : EffectLogic {
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const auto* record = getTemplate<RandomRegionalAttackTemplate>(strictWhole(*effect, "randomRegionTmpId"));
        const auto spell = named<GameSpell>(*effect, "spellId");
        if (!record || !spell || !BattleView::running()) return;
        RandomRegionalAttackHelper places(*host, *record);
        for (unsigned i = 0; i < record->amount; ++i) {
            SpellObjectShow drop;
            drop.what = SpellObjectShow::fireRain;
            drop.resId = strictWhole(*effect, "resourceId");
            drop.warningResId = strictWhole(*effect, "warningResourceId");
            drop.warning = text(*effect, "warningAnimation");
            drop.loop = text(*effect, "flyAnimation");
            drop.end = text(*effect, "explodeAnimation");
            drop.actionId = newStep(*spell)->getId();
            drop.at = places.getPos();
            drop.height = strictReal(*effect, "height");
            drop.angle = strictReal(*effect, "angle");
            drop.speed = strictReal(*effect, "speed");
            drop.radius = strictReal(*effect, "radius");
            const double marked = strictReal(*effect, "warningRadius");
            drop.warningScale = marked > 0 ? drop.radius / marked : 1;
            BattleView::running()->throwSpellObject(drop);
        }
    }
    void onUnloaded(GeneralGameObject*, GameEffect* effect) const override {
        GameWorld::getInstance()->removeGameObject(effect->getVariable("gameActionId").getLongValue());
    }
};

// Gathers life, and rises again from its death with what it has gathered.
struct RecoverAndSpawnMonsterEffectLogic : EffectLogic {
    void onLoaded(GeneralGameObject* host, GameEffect* effect) const override {
        if (auto* monster = dynamic_cast<GameMonster*>(host)) {
            monster->setExternGrooveType(1);
            monster->setExternGroovePercent(strictReal(*effect, "minHp"));
        }
        listen(*effect, *host, ev::MonsterDieBegin,
               [](GeneralGameObject& host, GameEffect& effect, GameMonster& dying) {
                   if (&dying == &host) riseAgain(dying, effect);
               });
    }
    void heartbeat(GeneralGameObject* host, GameEffect* effect) const override {
        const double hp = strictReal(*effect, "hp") + effect->getInterval() / 1000. * strictReal(*effect, "hpRatio");
        effect->setVariable("hp", hp);
        if (hp > strictReal(*effect, "minHp")) emit(*host, ev::MonsterExternGrooveChanged, {host->getId(), float(hp)});
    }

 private:
    static void riseAgain(GameMonster& dying, GameEffect& effect) {
        GameSection* section = dying.getScene() ? dying.getScene()->getGameSection(dying.sectionId) : nullptr;
        if (!section) return;
        MonsterSequence row;
        row.monsterTmplId = strictWhole(effect, "monsterTmpId");
        row.amount = 1;
        row.emergeMode = text(effect, "emergeMode");
        row.camp = dying.camp;
        row.hpRatio =
            std::max(strictReal(effect, "minHp"), std::min(strictReal(effect, "hp"), strictReal(effect, "maxHp")));
        const GamePosition& at = dying.getGamePosition();
        section->spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {at.x, at.z},
                              dying.sequenceIndex);
    }
};

}  // namespace

void registerSummonEffects() {
    auto& effects = Strategies<EffectLogic>::getInstance();
    effects.add<SunmonMonsterEffectLogic>("SunmonMonsterEffectLogic");
    effects.add<SunmonEssenceMonsterEffectLogic>("SunmonEssenceMonsterEffectLogic");
    effects.add<RandomRegionalAttackEffectLogic>("RandomRegionalAttackEffectLogic");
    effects.add<FireRainEffectLogic>("FireRainEffectLogic");
    effects.add<RecoverAndSpawnMonsterEffectLogic>("RecoverAndSpawnMonsterEffectLogic");
}

}  // namespace qd
