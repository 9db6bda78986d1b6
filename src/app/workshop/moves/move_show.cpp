#include "app/workshop/moves/move_show.h"

#include <algorithm>
#include <cstdio>
#include <ranges>

#include "Classes/Object/Handler/handler_census.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/listening.h"
#include "app/workshop/moves/Strip.h"
#include "app/workshop/moves/TestStreet.h"
#include "app/workshop/moves/everyday.h"
#include "core/GameObjectManager.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/strategies.h"

namespace {

using Side = TestStreet::Side;
using Names = std::set<std::string>;

template <class Record, class Key = unsigned>
const auto& all() {
    return *qd::TemplateManager<Record, Key>::getInstance();
}

const std::map<std::string, const char*> whyItNeverRuns{
    {"ChaseAnimationGroup_chaseAttack", "on this street the catch ends the battle first; a chase waits for it"},
    {"ChaseAnimationGroup_stand", "on this street the catch ends the battle first; a chase waits for it"},
    {"EnemyAnimation_onDanceEnd", "the last dancer's fall stuns the boss before it can bow"},
    {"RandomStoneAnimationsAnimationGroup_spawn", "a stone falls by itself, in no group"},
    {"StoneAnimationsAnimationGroup_spawn", "a stone falls by itself, in no group"},
};

constexpr float timeToStepAside = 0.55f;  // seconds: a player needs 0.25 to see it, and 0.3 to leave the place

struct NamedMove : TestStreet::Move {
    std::string title;  // "351 Old Barnacle: Anchor fist"
};

// Each spell once, with the first who has it. One that isn't public is a part of another move.
std::map<uint32_t, NamedMove> allMoves() {
    std::map<uint32_t, NamedMove> moves;
    const auto add = [&](Side side, uint32_t owner, const std::string& name, uint32_t id) {
        const auto* spell = qd::getTemplate<qd::SpellTemplate>(id);
        if (!spell || !spell->isPublic || (spell->type == qd::SPELL_PASSIVE && side != Side::monster)) return;
        const float distance =
            std::max(std::clamp(0.8f * spell->castRangeXMax, 80.f, 600.f), spell->castRangeXMin + 20);
        moves.insert({id, {{side, owner, id, distance}, std::to_string(id) + " " + name + ": " + spell->name}});
    };
    for (const auto& [id, hero] : all<qd::AvatarTemplate>())
        for (const auto& [spell, unlock] : hero->spells) add(Side::hero, id, hero->name, spell);
    for (const auto& [id, partner] : all<qd::PartnerTemplate>())
        for (const auto& unlock : partner->partnerSpellList) add(Side::partner, id, partner->name, unlock.spellTmplId);
    for (const auto& [id, monster] : all<qd::MonsterTemplate>())
        for (const unsigned spell : monster->spellTmpls) add(Side::monster, id, monster->name, spell);
    constexpr int ofHeroes = 1;
    for (const auto& [id, spell] : all<qd::SpellTemplate>())
        if (spell->ownerType == ofHeroes) add(Side::hero, 1, "Any hero", id);
    return moves;
}

std::string listed(const Names& names) {
    std::string text;
    for (const std::string& name : names) text += (text.empty() ? "" : ", ") + name;
    return text;
}

std::string told(const TestStreet& street) {
    using enum TestStreet::Deed;
    static const std::map<TestStreet::Deed, std::string> words{
        {hurts, "hits"},      {holds, "holds"}, {marks, "marks"}, {heals, "heals"}, {strengthens, "strengthens"},
        {summons, "summons"}, {moves, "moves"}, {dies, "kills"}};
    std::string text;
    for (const auto& [deed, names] : street.doneTo) text += words.at(deed) + " " + listed(names) + "; ";
    return text;
}

class MoveShow {
 public:
    MoveShow(ManualFrames& frames, std::string folder) : street(frames), folder(std::move(folder)) {
        street.meet({});  // the tables are read
        for (const auto& [name, rule] : all<qd::SpellLogic, std::string>()) idleSpellRules.insert(name);
        for (const auto& [name, rule] : all<qd::EffectLogic, std::string>()) idleEffectRules.insert(name);
        beginHandlerCensus();
        listen(listeners, qd::ev::CastingSpell, [this](qd::Casting& casting) {
            if (const auto spell = qd::findObject<qd::GameSpell>(casting.spellId))
                idleSpellRules.erase(spell->getTemplate()->logicType);
        });
        listen(listeners, qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) {
            if (const auto* blow = dynamic_cast<qd::SpellAttack*>(&attack); blow && blow->getSpell())
                idleSpellRules.erase(blow->getSpell()->getTemplate()->logicType);
        });
        listen(listeners, qd::ev::GameEffectActivated,
               [this](qd::GameEffect& effect) { idleEffectRules.erase(effect.getTemplate()->logicType); });
    }
    ~MoveShow() { street.leave(); }

    bool play(const NamedMove& move) {
        if (!begin(move)) {
            std::printf("%-50s is not cast by itself\n", move.title.c_str());
            return true;
        }
        idleSpellRules.erase(qd::getTemplate<qd::SpellTemplate>(move.spell)->logicType);
        int frames = 0, blow = 0;
        street.eachFrame = [&] {
            ++frames;
            if (!blow && street.deeds() & TestStreet::hurts) blow = frames;
        };
        street.pass(0.5f);
        street.within(8, [this] { return street.isQuiet(); });
        street.eachFrame = [] {};
        const std::string deeds = told(street);
        const bool endsItself = street.deeds() & TestStreet::dies;  // who struck it knows what comes
        const char* ending = finish();
        std::printf("%-50s %4.1f s  %s%s", move.title.c_str(), frames / 60.0, deeds.c_str(),
                    ending ? ending : "DOES NOT END");
        const bool isAimed = !endsItself && move.side == Side::monster &&
                             qd::getTemplate<qd::SpellTemplate>(move.spell)->type != qd::SPELL_PASSIVE;
        const bool isFair = !blow || !isAimed || blow >= timeToStepAside * 60;
        if (blow && isAimed)
            std::printf("; the first blow falls after %.2f s%s", blow / 60.0, isFair ? "" : ": TOO SOON TO STEP ASIDE");
        std::printf("\n");
        std::fflush(stdout);
        return ending && isFair && (folder.empty() || photograph(move, frames));
    }

    bool play(const EverydayScene& scene) {
        street.leave();
        const bool comesAbout = scene.play(street);
        std::printf("%-50s %s\n", scene.title.c_str(), comesAbout ? "over" : "DOES NOT END");
        std::fflush(stdout);
        return comesAbout;
    }

    // What no battle shows stands with its reason. False when one is missing, or out of date.
    bool printCensus() const {
        bool isExplained = true;
        std::map<std::string, const char*> reasons = whyItNeverRuns;
        for (const auto& [kind, names] : {std::pair{"handlers", handlersThatNeverRan()},
                                          {"spell rules", idleSpellRules},
                                          {"effect rules", idleEffectRules}}) {
            std::printf("\n%zu %s never ran\n", names.size(), kind);
            for (const std::string& name : names) {
                const auto reason = reasons.extract(name);
                std::printf("  %s: %s\n", name.c_str(), reason ? reason.mapped() : "WITHOUT A REASON");
                isExplained &= bool(reason);
            }
        }
        for (const auto& [name, reason] : reasons) std::printf("  %s RAN, though \"%s\"\n", name.c_str(), reason);
        return isExplained && reasons.empty();
    }

 private:
    bool begin(const NamedMove& move) {
        street.leave();
        return street.prepare(move) && street.provoke(move.spell);
    }

    const char* finish() {
        const auto isOver = [this] {
            street.slayHelpers();
            return street.isQuiet();
        };
        if (street.within(30, isOver)) return "over";
        if (street.foe && street.foe->isActive()) street.slay(*street.foe);
        return street.within(15, isOver) ? "over when its caster falls" : nullptr;
    }

    // The move once more, now that its length is known. What it leaves to fade out is not worth many pictures.
    bool photograph(const NamedMove& move, int frames) {
        Strip strip(folder + "/" + std::to_string(move.spell) + ".png");
        if (!begin(move)) return false;
        for (int i = 1; i <= Strip::pictures; ++i) {
            const float share = float(i + 2) / (Strip::pictures * (Strip::pictures + 5) / 2);
            street.pass(share * frames / 60);
            street.scene().hideUILayer();
            strip.takePicture();
        }
        return strip.save();
    }

    TestStreet street;
    std::string folder;
    Names idleSpellRules;
    Names idleEffectRules;
    base::Listeners listeners;
};

}  // namespace

std::vector<TestStreet::Move> everyMove() {
    const auto moves = allMoves();
    return {std::views::values(moves).begin(), std::views::values(moves).end()};
}

bool showMoves(ManualFrames& frames, const CommandLine& line) {
    if (!line.shots.empty()) Files::get().createDirectory(line.shots);
    MoveShow show(frames, line.shots);
    int played = 0;
    int flawed = 0;
    for (const auto& [spell, move] : allMoves()) {
        if (move.title.find(line.only) == std::string::npos) continue;
        ++played;
        flawed += !show.play(move);
    }
    for (const EverydayScene& scene : everydayScenes()) {
        if (scene.title.find(line.only) == std::string::npos) continue;
        ++played;
        flawed += !show.play(scene);
    }
    const bool isComplete = !line.only.empty() || show.printCensus();
    std::printf("%d moves, %d flawed\n", played, flawed);
    return played > 0 && flawed == 0 && isComplete;
}
