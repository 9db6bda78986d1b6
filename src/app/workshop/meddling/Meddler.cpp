#include "app/workshop/meddling/Meddler.h"

#include <algorithm>
#include <cstdio>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/MonsterSequence.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "app/workshop/ScriptedPlayer.h"
#include "app/workshop/meddling/Fray.h"
#include "app/workshop/stage_trials.h"
#include "base/log.h"
#include "world/GameWorld.h"
#include "world/avatar/GameWeapon.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/GameSection.h"
#include "world/partner/GamePartner.h"

namespace {

template <class Record>
std::vector<const Record*> recordsWhere(bool (*isWanted)(const Record&) = [](const Record&) { return true; }) {
    std::vector<const Record*> found;
    for (const auto& [id, record] : *qd::TemplateManager<Record>::getInstance())
        if (isWanted(*record)) found.push_back(&*record);
    return found;
}

class Round {
 public:
    Round(ManualFrames& frames, uint32_t seed, std::string shots)
        : frames(frames), fray(frames, seed), seed(seed), shots(std::move(shots)) {}

    // One in four is a whole fight; with stages, all are.
    bool play(const std::vector<uint32_t>& stages) {
        takeErrors();
        const bool isWhole = fray.below(4) == 0 || !stages.empty();
        const int which = fray.below(1000);
        if (!isWhole) return playOnStreet() && hasNoErrors();
        if (!stages.empty()) return playStage(stages[which % stages.size()]) && hasNoErrors();
        constexpr unsigned guidesFirstFight = 100, street = 102;
        const auto all = recordsWhere<qd::StageTemplate>(
            [](const auto& stage) { return stage.tmplId != guidesFirstFight && stage.tmplId != street; });
        return playStage(all[which % all.size()]->tmplId) && hasNoErrors();
    }

 private:
    // --- On the empty street, where each question can be asked in peace ---

    bool playOnStreet() {
        if (!fray.meet(drawTeam()) || !drawCreature()) return complain("it doesn't begin");
        for (int time = 0; time < 3; ++time) {
            letThingsHappen();
            if (!fray.goesOn()) fray.pass(5);  // one hero gets up again
            if (!areWell(&Question::isAskedOften)) return false;
        }
        if (!areWell([](const Question&) { return true; })) return false;
        if (fray.goesOn()) finish();
        return comesToAnEnd(fray) || complain("it doesn't come to its end");
    }

    bool drawCreature() {
        const auto monsters = recordsWhere<qd::MonsterTemplate>(
            [](const auto& one) { return one.race < qd::RACE_OBSTACLE && !one.isNoSufferEffect; });
        const auto& monster = *fray.anyOf(monsters);
        story += " against " + monster.name + " (" + std::to_string(monster.tmplId) + ")";
        base::Random::get().seed(seed);
        fray.listenToAll();
        fray.creature = fray.spawn(monster.tmplId, 300 + float(fray.below(300)));
        if (!fray.creature) return false;
        for (const auto& dummy : fray.dummies) dummy->positionLocked = false;
        fray.eachFrame = [this] {
            healFoes();
            isLit |= fray.scene().standstill().hasKing();
        };
        if (fray.below(4) > 0) fray.tap('Q');
        fray.pass(6);
        fray.marks[fray.hero().getId()] = marksOf(fray.heroView(), fray.hero());
        for (const auto& view : fray.scene().views().partnersInBattle())
            fray.marks[view->getGamePartner()->getId()] = marksOf(*view, *view->getGamePartner());
        return true;
    }

    template <class Wanted>
    bool areWell(Wanted isWanted) {
        for (const Question& question : questions())
            if (std::invoke(isWanted, question) && !isWell(question))
                return complain(question.complaint + (fray.detail.empty() ? "" : ": " + fray.detail));
        return true;
    }

    // A partner's light may hold her up meanwhile: then it is asked again.
    bool isWell(const Question& question) {
        do {
            isLit = false;
            fray.detail.clear();
            if (!fray.goesOn() || question.isWell(fray) || !fray.goesOn()) return true;
        } while (isLit);
        return false;
    }

    // What happens may fell them, her crew may not.
    void healFoes() {
        const auto heal = [](qd::GameMonster& foe) {
            if (foe.isActive() && foe.getHp() > 0) foe.setHp(foe.getMaxHp(), false);
        };
        for (const auto& dummy : fray.dummies) heal(*dummy);
        heal(*fray.creature);
    }

    // By a win, or by her fall amid all the rest.
    void finish() {
        if (fray.below(2) == 0) return void(fray.scene().getGameInstance()->finish(qd::INSTANCE_WON));
        letThingsHappen();
        story += "\n    she falls";
        if (fray.goesOn()) sheFalls(fray);
    }

    // --- A stage, from its beginning to its end ---

    bool playStage(uint32_t id) {
        ScriptedPlayer hand(fray.below(2) == 0 ? "auto" : "decent");
        qd::Lineup team = drawTeam();
        team.level = 0;
        chosenStage = " --stage " + std::to_string(id);
        story += " in stage " + std::to_string(id) + (hand.isAutomatic() ? ", on automatic" : "");
        frames.alignClock();
        if (!stage.emplace().begin({id, team, seed, hand.isAutomatic()})) return complain("it doesn't begin");
        float seconds = 0, next = 5;
        const auto meddleNowAndThen = [&] {
            hand.frame(frames.frameSeconds);
            seconds += frames.frameSeconds;
            if (seconds < next || !fray.goesOn()) return true;
            story += "\n  after " + std::to_string(int(seconds)) + " s";
            letThingsHappen();
            if (fray.goesOn() && fray.below(3) > 0) fray.hero().setHp(fray.hero().getMaxHp(), false);
            next = seconds + 3 + float(fray.below(8));
            return true;
        };
        if (!playUntilDecided(frames, *stage, meddleNowAndThen)) return complain("it isn't decided");
        return comesToAnEnd(fray) || complain("it doesn't come to its end");
    }

    // --- Both ---

    qd::Lineup drawTeam() {
        const auto heroes = recordsWhere<qd::AvatarTemplate>();
        const auto partners = recordsWhere<qd::PartnerTemplate>();
        const auto guns =
            recordsWhere<qd::WeaponTemplate>([](const auto& gun) { return !gun.isPrivate && !gun.isTemporary; });
        const auto& hero = *fray.anyOf(heroes);
        const auto& gun = *fray.anyOf(guns);
        qd::Lineup team{.avatar = hero.tmplId, .secondWeapon = gun.tmplId, .level = 30};
        story = hero.name + " (" + gun.name + ")";
        for (int i = fray.below(int(partners.size())); team.partners.size() < 4; ++i) {
            const auto& partner = *partners[i % partners.size()];
            team.partners.push_back(partner.tmplId);
            story += ", " + partner.name;
        }
        return team;
    }

    void letThingsHappen() {
        story += "\n  then";
        const int count = 2 + fray.below(3);
        for (int i = 0; i < count && fray.goesOn(); ++i) letOneHappen();
        fray.letGo();
    }

    // A round has a few of all that may happen, and those again and again: so they meet in each order. Neighbours in
    // the table have most to do with each other.
    std::vector<const Happening*> drawHappenings() {
        const std::vector<Happening>& all = happenings();
        std::vector<const Happening*> drawn{&all.front()};  // that is always possible
        for (const int first : {fray.below(int(all.size())), fray.below(int(all.size()))})
            for (int i = first; i < first + 3; ++i) drawn.push_back(&all[i % all.size()]);
        return drawn;
    }

    void letOneHappen() {
        const Happening* next = nullptr;
        while (!next || !next->isPossible(fray)) next = fray.anyOf(mayHappen);
        const int frames = fray.below(3) > 0 ? fray.below(20) : 0;
        story += std::string("\n    ") + next->name + ", and " + std::to_string(frames) + " frames later";
        next->happen(fray);
        fray.pass(float(frames) / 60);
    }

    bool hasNoErrors() {
        const std::vector<std::string> errors = takeErrors();
        return errors.empty() || complain(errors.front());
    }

    bool complain(const std::string& what) {
        std::printf("%s\n    %s\n    %s\n    This repeats it: game --meddle 1 --seed %u%s\n", what.c_str(),
                    story.c_str(), BattleWatch::describeField().c_str(), seed, chosenStage.c_str());
        std::fflush(stdout);
        if (!shots.empty()) Director::get().saveFrame(shots + "/" + std::to_string(seed) + ".png");
        return false;
    }

    ManualFrames& frames;
    std::optional<PracticeBattle> stage;  // goes after the scene
    Fray fray;
    const std::vector<const Happening*> mayHappen = drawHappenings();
    const uint32_t seed;
    const std::string shots;  // a folder for pictures
    std::string story;
    std::string chosenStage;  // on the command line
    bool isLit = false;
};

}  // namespace

bool meddle(ManualFrames& frames, const CommandLine& line) {
    PracticeBattle();  // the tables are read
    int flawed = 0;
    for (int round = 0; round < line.rounds; ++round) {
        std::fprintf(stderr, "%u\r", uint32_t(line.seed + round));  // in case it crashes
        flawed += !Round(frames, uint32_t(line.seed + round), line.shots).play(line.stages);
    }
    std::printf("%d rounds, %d flawed\n", line.rounds, flawed);
    return flawed == 0;
}
