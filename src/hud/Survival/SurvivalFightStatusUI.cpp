#include "hud/Survival/SurvivalFightStatusUI.h"

#include <cmath>

#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/MonsterSequence.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/survival/AccountSurvival.h"
#include "account/survival/events.h"
#include "core/GameObjectManager.h"
#include "core/random.h"
#include "net/NetHandler.h"
#include "proto/survival_messages.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/GameSection.h"
#include "world/monster/GameMonster.h"
#include "world/strategies.h"

namespace {

constexpr float secondsBetweenNews = 10;
constexpr float secondsToSettleIn = 2.5f;  // before a result that came while the battle was loading
constexpr int mostEnergy = 1000;
constexpr int noSkill = SurvavalSynchronousData::noSkill;

// Neither scenery nor who sends the others.
bool isCounted(const qd::GameMonster& monster) {
    const int race = monster.getTemplate()->race;
    return race != qd::RACE_OBSTACLE && race != qd::RACE_SCENERY && race != qd::RACE_SUMMONER;
}

qd::GameSurvivalChallenge* challenge() { return account().survival().getChallenge(); }

}  // namespace

void SurvivalFightStatusUI::wire() {
    chageNum(OWN_BASE, 100, false, 100, false, true);
    chageNum(OPPONENT_HP, 100, false, 100, false, true);
    chageNum(OPPONENT_BASE, 100, false, 100, false, true);
    chageNum(OPPONENT_MONSTERS, 0, false, 100, false, false);
    chageNum(OWN_ENERGY, 0, false, 100, false, true);
    rules = challenge() ? challenge()->getTemplate() : nullptr;
    if (!rules) return;

    for (size_t i = 0; i < std::size(skillButtons) && i < rules->externSkillVec.size(); ++i) {
        const qd::SurvivalSpellObj& skill = rules->externSkillVec[i];
        skillButtons[i]->setData(skill.icon, skill.rePowerTime, skill.tmplId);
    }
    const qd::GameInstance* instance = hud::instance();
    for (const qd::SurvivalStage& one : rules->SurvivalStage)
        if (instance && one.tmplId == int(instance->getStageTemplate()->tmplId)) stage = &one;

    schedule("news", [this](float) { sendSurvivalFightSynchronous(noSkill); }, {.interval = secondsBetweenNews});
    hearMonsters();
    hearSkills();
    on(ev::keyBackEvent, [] { SystemMessageUI::showText(getUIString("UI_PIER_NO_PAUSE")); });
}

void SurvivalFightStatusUI::hearMonsters() {
    on(qd::ev::MonsterCreated, [this](qd::MonsterMade& made) {
        if (const auto monster = qd::findObject<qd::GameMonster>(made.monsterId)) onMonsterCreated(*monster);
    });
    on(qd::ev::MonsterDie, [this](qd::GameMonster& dead) { onMonsterDie(dead); });
    on(qd::ev::AttackEnd, [this](qd::BattleAttack& attack) {
        const auto base = qd::findObject<qd::GameMonster>(baseId);
        if (base && attack.getTarget() == base.get()) chageNum(OWN_BASE, base->getHp(), false, -1, false, true);
    });
    on(qd::ev::AttackKilled, [this](qd::BattleAttack& attack) { onKill(attack); });
    on(ev::AvatarDie, [this] { sendSurvivalFightSynchronous(noSkill); });  // at once: who falls first has lost
    on(qd::ev::AvatarDieOverEvent, [this] { sendSurvivalFightSynchronous(noSkill); });
    on(qd::ev::SunmonMonsterSurvivalCurWaverEvent, [this](qd::WaveNumber& wave) {
        waveKey = wave.base;
        waveExponent = wave.wave;
    });
    on(qd::ev::CurSunmonMonsterNumEvent, [this](int& count) { summoned = count; });
    on(qd::ev::LimitSunmonMonsterNumEvent, [this](int& limit) { summonLimit = limit; });
}

void SurvivalFightStatusUI::hearSkills() {
    on(qd::ev::survivalSynchronousEvent, [this](qd::MessageSurvivalSynchronous& news) { onOpponent(news); });
    on(ev::onDeliverSurvivalSpellEvent, [this](int& skillId) { cast(skillId); });
    on(ev::survivalSkillRepowerOverEvent, [this](int& skillId) {
        if (const auto* skill = skillOf(skillId))
            raise(ev::SurvivalCanCastSpell, SurvivalCast{canPay(*skill), skillId});
    });
    on(qd::ev::BaseAddHpPercentEvent, [this](float& share) { healBase(share); });
    on(qd::ev::PromotionEliteLogicEvent, [this] { promoteElite(); });
    on(qd::ev::survivalEndEvent, [this] { unschedule("news"); });
}

void SurvivalFightStatusUI::moveUp(float height) {
    setY(getY() + height);
    for (Node* control : std::initializer_list<Node*>{energyTrack, bars[OWN_ENERGY].bar, bars[OWN_ENERGY].text,
                                                      skillButtons[0], skillButtons[1]})
        control->setY(control->getY() - height);
}

// A match that was over before this battle opened ends a moment after it.
void SurvivalFightStatusUI::onEnter() {
    HudWidget::onEnter();
    if (!challenge() || !challenge()->isEndPending) return;
    runAction(sequence(delay(secondsToSettleIn), call([] {
                           qd::GameSurvivalChallenge* match = challenge();
                           if (!match || !std::exchange(match->isEndPending, false)) return;
                           qd::SurvivalEndData end = match->endData;
                           raise(qd::ev::survivalGameInstanceEndEvent, end.isWin);
                           raise(qd::ev::survivalEndEvent, end);
                       })));
}

void SurvivalFightStatusUI::chageNum(SURVIVAL_LOADINGBAR_E which, float value, bool addValue, float max, bool addMax,
                                     bool asPercent) {
    SurvivalLoadingBar& shown = bars[which];
    if (value != -1) shown.value = value + (addValue ? shown.value : 0);
    if (max != -1) shown.max = max + (addMax ? shown.max : 0);
    if (!asPercent) {
        shown.text->setString(std::to_string(std::lround(shown.value)));
        return shown.bar->setPercent(0);
    }
    const int percent = std::abs(shown.max) < 0.001 ? 0 : int(percentOf(shown.value, shown.max));
    shown.text->setString(std::to_string(percent) + "%");
    shown.bar->setPercent(percent);
}

void SurvivalFightStatusUI::sendSurvivalFightSynchronous(int skillTplId) {
    SurvavalSynchronousData news;
    if (const qd::GameAvatar* avatar = hud::avatar()) {
        news.avatarRemaingHp = avatar->getHp();
        news.avatarAllHp = avatar->getMaxHp();
    }
    if (const auto base = qd::findObject<qd::GameMonster>(baseId)) {
        news.baseRemaingHp = base->getHp();
        news.baseAllHp = base->getMaxHp();
    }
    news.killedMonsterNum = liveMonsters;
    news.skillTplId = skillTplId;
    if (challenge()) news.matchId = challenge()->matchId;
    net().sendPVPFightSynchronous(news);
}

// --- The own field ---

void SurvivalFightStatusUI::onMonsterCreated(qd::GameMonster& monster) {
    if (baseTmplId == 0) return;
    if (monster.getTmplId() == baseTmplId) {
        baseId = monster.getId();
        chageNum(OWN_BASE, monster.getMaxHp(), false, monster.getMaxHp(), false, true);
        return sendSurvivalFightSynchronous(noSkill);
    }
    if (monster.getTemplate()->race == qd::RACE_SUMMONER) summonerId = monster.getId();
    if (!isCounted(monster)) return;
    ++liveMonsters;
    if (stage) monster.timingSetMonsterDeath(stage->survivalTime);
}

void SurvivalFightStatusUI::onMonsterDie(const qd::GameMonster& dead) {
    if (dead.getId() == baseId)
        sendSurvivalFightSynchronous(noSkill);
    else if (isCounted(dead))
        --liveMonsters;
}

void SurvivalFightStatusUI::onKill(const qd::BattleAttack& attack) {
    const auto* dead = dynamic_cast<const qd::GameMonster*>(attack.getTarget());
    if (!dead || !dead->endReached) return;
    const double energy = bars[OWN_ENERGY].value;
    const double gain =
        std::min(double(dead->getTemplate()->killScore) * rules->killMonsterFactor, mostEnergy - energy);
    chageNum(OWN_ENERGY, gain, true, mostEnergy, false, true);
    for (const qd::SurvivalSpellObj& skill : rules->externSkillVec)
        if (canPay(skill)) raise(ev::SurvivalCanCastSpell, SurvivalCast{true, skill.tmplId});
}

void SurvivalFightStatusUI::healBase(float share) {
    const auto base = qd::findObject<qd::GameMonster>(baseId);
    if (!base) return;
    const float hp = std::min(base->getMaxHp(), base->getMaxHp() * share + base->getHp());
    base->setHp(hp, true);
    chageNum(OWN_BASE, hp, false, -1, false, true);
}

// --- Skills, and the other side ---

const qd::SurvivalSpellObj* SurvivalFightStatusUI::skillOf(int skillId) const {
    const auto found = std::ranges::find(rules->externSkillVec, skillId, &qd::SurvivalSpellObj::tmplId);
    return found == rules->externSkillVec.end() ? nullptr : &*found;
}

bool SurvivalFightStatusUI::canPay(const qd::SurvivalSpellObj& skill) const {
    return bars[OWN_ENERGY].value >= skill.cost;
}

static void actOn(const qd::SurvivalSpellObj& skill) {
    if (const auto* rule = qd::findStrategy<qd::SurvivalSpellLogic>(skill.logicType, "survival skill", skill.tmplId))
        rule->actOn(&skill);
}

void SurvivalFightStatusUI::onOpponent(const qd::MessageSurvivalSynchronous& news) {
    chageNum(OPPONENT_HP, news.avatarRemaingHp, false, news.avatarAllHp, false, true);
    chageNum(OPPONENT_BASE, news.baseRemaingHp, false, news.baseAllHp, false, true);
    chageNum(OPPONENT_MONSTERS, news.killedMonsterNum, false, -1, false, false);
    if (news.skillTplId == noSkill) return;  // answered only after a skill, or both would answer for ever
    const qd::SurvivalSpellObj* skill = skillOf(int(news.skillTplId));
    if (!skill) return log("the opponent casts an unknown skill: %d", int(news.skillTplId));
    actOn(*skill);
    sendSurvivalFightSynchronous(noSkill);
}

void SurvivalFightStatusUI::cast(int skillId) {
    const qd::SurvivalSpellObj* skill = skillOf(skillId);
    if (!skill) return;
    chageNum(OWN_ENERGY, -skill->cost, true, -1, false, true);
    if (skill->isLocalSpell) actOn(*skill);
    sendSurvivalFightSynchronous(skill->isLocalSpell ? noSkill : skillId);
    offerSkills();
}

void SurvivalFightStatusUI::offerSkills() {
    for (const qd::SurvivalSpellObj& skill : rules->externSkillVec)
        raise(ev::SurvivalCanCastSpell, SurvivalCast{canPay(skill), skill.tmplId});
}

// --- Elites that the opponent sends ---

void SurvivalFightStatusUI::promoteElite() {
    BattleField* field = BattleField::running;
    const qd::GameScene* scene = field ? field->getCurrentGameScene() : nullptr;
    if (!scene || !hud::avatar()) return;
    if (summonLimit == -1 || summoned < summonLimit) return spawnMonster(nullptr);
    std::vector<qd::Id> ordinary;
    for (const auto& enemy : scene->getBattleObjectListWithType(hud::avatar(), qd::TARGET_ENEMY)) {
        const auto* monster = dynamic_cast<const qd::GameMonster*>(enemy.get());
        if (!monster) continue;
        const uint8_t race = monster->getTemplate()->race;
        if (race != qd::RACE_SCENERY && race != qd::RACE_SUMMONER && monster->getMonsterType() == qd::MONSTER_COMMON)
            ordinary.push_back(monster->getId());
    }
    spawnMonster(ordinary.empty() ? nullptr
                                  : field->views().getEnemy(ordinary[qd::random_between(0, int(ordinary.size()) - 1)]));
}

void SurvivalFightStatusUI::spawnMonster(Enemy* replaced) {
    const auto summoner = qd::findObject<qd::GameMonster>(summonerId);
    const qd::GameScene* scene = summoner ? summoner->getScene() : nullptr;
    if (!scene || !stage || stage->eliteMonsterVec.empty()) return;
    qd::GameSection* section = scene->getGameSection(summoner->sectionId);
    if (!section) return;

    qd::Point2D at{float(qd::frandom_between(BattleField::running->landscape().getSceneLeftX(),
                                             BattleField::running->landscape().getSceneRightX())),
                   float(qd::frandom_between(scene->getGroudDown(), scene->getGroudUp()))};
    if (replaced) at = {replaced->getGamePosition3D().x, replaced->getGamePosition3D().z};
    qd::MonsterSequence elite;
    elite.amount = 1;
    elite.emergeMode = "normal";
    elite.monsterTmplId = stage->eliteMonsterVec[qd::random_between(0, int(stage->eliteMonsterVec.size()) - 1)];
    int level = -1;
    int dataLevel = -1;
    float strength = 1;
    if (waveExponent != -1) {
        level = qd::getCommonDictValueUtil(rules->monsterWaveLevelDictId, waveKey, true).getIntValue();
        dataLevel = qd::getCommonDictValueUtil(rules->monsterWaveDataLevelDictId, waveKey, true).getIntValue();
        strength = std::pow(rules->additionRatio, float(waveExponent));
    }
    section->spawnMonster(qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster), elite, at, 0, "", 0, dataLevel,
                          level, strength);
    if (!replaced) return;
    replaced->removeShadow();
    replaced->setVisible(false);
    replaced->die(0);
}
