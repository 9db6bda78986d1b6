/*
 * Compares what the templates of heroes, partners and monsters ask of their skeletons with what
 * the skeleton files hold. The cast is brought into one common form first, then each fighter is
 * held against the figure its skeleton id leads to, and a last pass looks for partner spells that
 * nothing casts. Findings from all steps go into one set, so a lack that is met several times
 * gives one line and the result is sorted. The template managers must be filled before the call.
 */
#include "figures.h"

#include <rapidjson/document.h>

#include <algorithm>
#include <map>
#include <set>

#include "Classes/Template/AnimationHandlerTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "base/files.h"
#include "core/GameObject.h"

namespace {

using Json = rapidjson::Value;
using Names = std::set<std::string>;
using HandlerRow = AnimationHandlerTemplate;

// The iterative flag keeps deep nesting off the call stack. Text that can't be parsed leaves the
// document null, which the helpers below read as having no members and no items.
rapidjson::Document parse(const std::string& path) {
    rapidjson::Document document;
    document.Parse<rapidjson::kParseIterativeFlag>(base::Files::get().readText(path).c_str());
    return document;
}

// A missing key, or a parent that is no object, gives a null value instead of an assertion, so
// calls can be nested without a test at each level. The reference points into the document, which
// has to outlive it.
const Json& at(const Json& object, const char* key) {
    static const Json nothing;
    return object.IsObject() && object.HasMember(key) ? object[key] : nothing;
}

std::string textOf(const Json& value) { return value.IsString() ? value.GetString() : ""; }

// Anything but a list counts as an empty one. The result is a view and not a copy, so callers keep
// the parsed document in a variable while they loop.
Json::ConstArray itemsOf(const Json& list) {
    static const Json none(rapidjson::kArrayType);
    return (list.IsArray() ? list : none).GetArray();
}

// No bones means that no usable skeleton was read. An animation without cues still has its entry
// with an empty set, which tells it apart from an animation that doesn't exist.
struct Figure {
    std::string path;
    Names bones;
    std::map<std::string, Names> cuesByAnimation;
};

Figure readFigure(const std::string& built, const std::string& path) {
    Figure figure{path, {}, {}};
    const rapidjson::Document skeleton = parse(built + path + ".json");
    for (const Json& bone : itemsOf(at(skeleton, "bones"))) figure.bones.insert(textOf(at(bone, "name")));
    // GetObject below needs an object. A skeleton without animations is still returned with its
    // bones, so that its gaps are reported one by one.
    if (!at(skeleton, "animations").IsObject()) return figure;
    for (const auto& animation : skeleton["animations"].GetObject()) {
        Names& cues = figure.cuesByAnimation[animation.name.GetString()];
        for (const Json& cue : itemsOf(at(animation.value, "events"))) cues.insert(textOf(at(cue, "name")));
    }
    return figure;
}

struct Fighter {
    uint8_t kind = 0;
    unsigned id = 0;
    std::string name;
    int64_t skeleton = 0;
    std::string groupFile;  // "": its groups are named like their one animation
    std::set<int64_t> spells;
};

// Brings three kinds of templates into one form. The spells are gathered in a set because the same
// one can stand in several lists of a fighter.
std::vector<Fighter> theCast() {
    std::vector<Fighter> cast;
    for (const auto& [id, hero] : *qd::TemplateManager<qd::AvatarTemplate>::getInstance()) {
        cast.push_back(
            {qd::ObjectKind::Avatar, id, hero->name, hero->defaultResourceId, "json/role/avatarAnimations.json", {}});
        for (const auto& [spell, unlock] : hero->spells) cast.back().spells.insert(spell);
    }
    for (const auto& [id, partner] : *qd::TemplateManager<qd::PartnerTemplate>::getInstance()) {
        cast.push_back(
            {qd::ObjectKind::Partner, id, partner->name, partner->animationResourceId, partner->animationConfig, {}});
        for (const auto& [spell, unlock] : partner->spellUnlocks) cast.back().spells.insert(spell);
        for (const auto& [situation, group] : partner->spellGroups) {
            // A spell in a group needn't be among the unlocks, so both are gathered.
            for (const auto& [place, spell] : group.spells) cast.back().spells.insert(spell);
        }
    }
    for (const auto& [id, monster] : *qd::TemplateManager<qd::MonsterTemplate>::getInstance()) {
        std::set<int64_t> spells(monster->spellTmpls.begin(), monster->spellTmpls.end());
        // The ids are taken as they stand. One without a spell template is passed over later, in
        // Audition::run.
        spells.insert(monster->deathSpellTmplId);
        for (const auto& phase : monster->enemyPhase) {
            spells.insert({phase.normal_spell_tmpl_id, phase.trigger_spell_tmpl_id});
            for (const auto& casting : phase.casting_table) spells.insert(casting.spell_tmpl_id);
        }
        cast.push_back({qd::ObjectKind::Monster, id, monster->name, monster->animationResourceId, "", spells});
    }
    return cast;
}

// Checks one fighter against one figure. It keeps references to both and to the faults, so it must
// not outlive them; the caller makes it and runs it in one expression.
class Audition {
 public:
    Audition(const Fighter& fighter, const Figure& figure, Names& faults)
        : fighter(fighter), figure(figure), faults(faults) {
        const auto* manager = AnimationHandlerTemplateManager::getInstance();
        // Without rows of its own the fighter keeps an empty list, and then its spells with a cast
        // animation find no row.
        if (const auto* own = manager->getAnimationHandlerTemplates(fighter.kind, fighter.id)) rows = *own;
    }

    void run() {
        for (const char* bone : {"attachHead", "attachFront", "attachBack", "attachGunpoint"}) {
            if (!figure.bones.contains(bone)) lacks(std::string("the bone ") + bone);
        }
        if (fighter.kind == qd::ObjectKind::Monster) {
            // The cues don't matter here. The call is made because cuesOf reports an animation
            // that is missing.
            for (const char* animation : {"stand", "death"}) cuesOf(animation);
        } else {
            checkGroupFile();
        }
        for (const HandlerRow* row : rows) check(*row);
        for (const int64_t id : fighter.spells) {
            if (const auto* spell = qd::getTemplate<qd::SpellTemplate>(id)) check(*spell);
        }
    }

 private:
    void fault(const std::string& what) {
        faults.insert(fighter.name + " " + std::to_string(fighter.id) + ": " + what);
    }
    void lacks(const std::string& what) { fault(figure.path + " lacks " + what); }

    // Reports a missing animation and goes on with no cues. The result is a copy, so check can
    // merge out of it without emptying the figure.
    Names cuesOf(const std::string& animation) {
        const auto found = figure.cuesByAnimation.find(animation);
        if (found != figure.cuesByAnimation.end()) return found->second;
        lacks("the animation " + animation);
        return {};
    }

    void checkGroupFile() {
        const rapidjson::Document file = parse(fighter.groupFile);
        // A file that can't be parsed ends here too, since it then has no actionList.
        if (itemsOf(at(file, "actionList")).Empty()) fault("no groups in \"" + fighter.groupFile + "\"");
        for (const Json& group : itemsOf(at(file, "actionList"))) {
            for (const Json& animation : itemsOf(at(group, "list"))) cuesOf(textOf(animation));
        }
    }

    void check(const HandlerRow& row) {
        for (const unsigned spell : row.spellTmplId) {
            // Zero is no spell to look up: in a row it stands for any spell, as the test in the
            // other check shows.
            if (spell && !qd::getTemplate<qd::SpellTemplate>(spell))
                fault("handler row " + std::to_string(row.tmplId) + " is for spell " + std::to_string(spell) +
                      ", which doesn't exist");
        }
        // The cues of the row's animations are pooled, so a cue is there if one of them has it.
        // With cue a in the first animation and b in the second, a row that handles both is
        // complete.
        Names cues;
        for (const auto& [animation, handler] : row.animationHandlerNames) cues.merge(cuesOf(animation));
        for (const auto& [cue, handler] : row.eventHandlerNames) {
            if (!cues.contains(cue)) lacks("the cue " + cue + " in the group " + row.groupHandlerName.first);
        }
    }

    // Every view knows the plain blow by itself.
    void check(const qd::SpellTemplate& spell) {
        if (spell.castAnimation.empty()) return;
        // A row serves when its group is named like the cast animation and its list holds this
        // spell or a zero. An empty list serves no spell.
        const auto serves = [&](const HandlerRow* row) {
            return row->groupHandlerName.first == spell.castAnimation &&
                   (std::ranges::count(row->spellTmplId, spell.tmplId) || std::ranges::count(row->spellTmplId, 0u));
        };
        if (std::ranges::any_of(rows, serves)) return;
        // Without a row, "attack" is accepted for partners and monsters, provided that the
        // animation has the cue onAttack. Heroes need a row for it as well.
        if (spell.castAnimation != "attack" || fighter.kind == qd::ObjectKind::Avatar)
            fault("spell " + std::to_string(spell.tmplId) + " has no handler row for " + spell.castAnimation);
        else if (!cuesOf("attack").contains("onAttack"))
            lacks("the cue onAttack in attack");
    }

    const Fighter& fighter;
    const Figure& figure;
    Names& faults;
    std::vector<const HandlerRow*> rows;
};

// Partners cast what one of their lists selects, what their button plays, and what another spell leads to.
void findIdleSpells(Names& faults) {
    constexpr int ofTheButton = 2;
    // Spells that some other spell leads to. They count as cast for every partner, no matter whose
    // spell comes before them.
    std::set<int64_t> followers;
    const rapidjson::Document spells = parse("template/tpl_spell.json");
    for (const Json& spell : itemsOf(spells)) {
        const Json& next = at(at(spell, "paramsObj"), "nextSepll");
        if (next.IsInt()) followers.insert(next.GetInt());
    }
    for (const auto& [id, partner] : *qd::TemplateManager<qd::PartnerTemplate>::getInstance()) {
        std::set<int64_t> cast = followers;
        for (const auto& [situation, group] : partner->spellGroups)
            for (const auto& [place, spell] : group.spells) cast.insert(spell);
        for (const auto& [spell, unlock] : partner->spellUnlocks) {
            const auto* record = qd::getTemplate<qd::SpellTemplate>(spell);
            const bool isActive = record && record->type == 1;
            // Unlocks without a record or of another type are passed over, and so are those played
            // by the button. The rest must be in one of this partner's groups or be a follower.
            if (isActive && unlock.spellType != ofTheButton && !cast.contains(spell))
                faults.insert(partner->name + " " + std::to_string(id) + ": no list selects spell " +
                              std::to_string(spell));
        }
    }
}

}  // namespace

std::vector<std::string> whatFiguresLack(const std::string& built) {
    std::map<int64_t, std::string> paths;
    const rapidjson::Document skeletons = parse("template/tpl_spine.json");
    for (const Json& row : itemsOf(skeletons)) {
        if (at(row, "tmplId").IsInt()) paths[row["tmplId"].GetInt()] = textOf(at(row, "path"));
    }
    std::map<std::string, Figure> figures;
    Names faults;
    for (const Fighter& fighter : theCast()) {
        // An unknown skeleton id gives an empty path here and no exception. Whether there is a
        // figure is decided by its bones below.
        const std::string& path = paths[fighter.skeleton];
        // Fighters can share a skeleton, so each path is read once and kept.
        if (!figures.contains(path)) figures[path] = readFigure(built, path);
        // One line for the whole figure, in place of one for each bone and animation that it can't
        // have.
        if (figures[path].bones.empty())
            faults.insert(fighter.name + ": skeleton " + std::to_string(fighter.skeleton) + " has no figure");
        else
            Audition(fighter, figures[path], faults).run();
    }
    findIdleSpells(faults);
    return {faults.begin(), faults.end()};
}
