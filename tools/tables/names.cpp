/*
 * Compares names in the loaded records with the rules and handlers that the program has
 * registered, then looks for missing pictures and for boss spells that aren't cast. The checks
 * write sentences into one set, which drops repeats and puts them in order. Templates must be
 * loaded and rules registered before; in the report, whatStagesLack does the latter, and it stands
 * earlier in the list, whose elements are evaluated in order.
 */
#include "names.h"

#include <rapidjson/document.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "Classes/Object/Handler/AnimationLogicManager.h"
#include "Classes/Template/AnimationHandlerTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/GunInstanceConfigTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "base/files.h"
#include "world/monster/MonsterLogic.h"
#include "world/partner/PartnerLogic.h"
#include "world/strategies.h"

namespace {

using namespace qd;

// The SpellTemplate::type that checkBosses looks at; spells of other types are never reported.
constexpr int activeSpell = 1;

// Made for a single run of check, since drawn and faults only grow.
class Register {
 public:
    explicit Register(const std::string& built) : built(built) {}

    std::vector<std::string> check() {
        rulesOf<ItemTemplate, ItemLogic>("item", &ItemTemplate::logicType);
        rulesOf<SpellTemplate, SpellLogic>("spell", &SpellTemplate::logicType);
        rulesOf<EffectTemplate, EffectLogic>("effect", &EffectTemplate::logicType);
        rulesOf<SpellThrowObjectTemplate, SpellThrowObjectLogic>("thrown object", &SpellThrowObjectTemplate::logicType);
        rulesOf<MonsterTemplate, MonsterLogic>("monster", &MonsterTemplate::monsterLogicType);
        rulesOf<PartnerTemplate, PartnerLogic>("partner", &PartnerTemplate::logicType);
        rulesOf<WeaponTemplate, BulletLogic>("weapon", &WeaponTemplate::bulletLogic);
        // Weapons also name rules in lists inside the record, which rulesOf can't reach through
        // its one pointer to a member.
        for (const auto& [id, weapon] : all<WeaponTemplate>()) {
            const std::string who = "weapon " + std::to_string(id) + ", " + weapon->name + ",";
            for (const auto& [key, ability] : weapon->effects) rule<WeaponFeatureLogic>(who, ability.effectType);
            for (const ShootSection& section : weapon->shootSections) {
                rule<BulletLogic>(who, section.flyLogic);
                rule<BulletMakeLogic>(who, section.makeLogic);
            }
        }
        checkHandlers();
        checkPictures();
        checkBosses();
        return {faults.begin(), faults.end()};
    }

 private:
    template <class Record>
    static TemplateManager<Record>& all() {
        return *TemplateManager<Record>::getInstance();
    }

    // Logic chooses the kind of strategy that is asked for. An empty name means that the record
    // wants no rule, and is no fault.
    template <class Logic>
    void rule(const std::string& who, const std::string& name) {
        if (!name.empty() && !getStrategy<Logic>(name)) faults.insert(who + " names the rule \"" + name + "\"");
    }

    // Works for any record with a name and a string member for the rule. An item 5 called Rope
    // with the unknown rule "pull" gives: item 5, Rope, names the rule "pull".
    template <class Record, class Logic>
    void rulesOf(const char* kind, std::string Record::* name) {
        for (const auto& [id, record] : all<Record>())
            rule<Logic>(std::string(kind) + " " + std::to_string(id) + ", " + record->name + ",", (*record).*name);
    }

    void checkHandlers() {
        for (const auto& [id, row] : *AnimationHandlerTemplateManager::getInstance()) {
            // One set for the whole row, so a handler that serves several animations or cues is
            // looked up once.
            std::set<std::string> names = {row->groupHandlerName.second};
            for (const auto& [animation, handler] : row->animationHandlerNames) names.insert(handler);
            for (const auto& [cue, handler] : row->eventHandlerNames) names.insert(handler);
            for (const auto& [animation, handler] : row->startHandlerNames) names.insert(handler);
            for (const std::string& name : names)
                if (!name.empty() && !AnimationLogicManager::getInstance()->has(name))
                    faults.insert("handler row " + std::to_string(id) + " names the handler \"" + name + "\"");
        }
    }

    // Runs in two steps: first drawn is filled from the built folder, then the tables are
    // searched. The other way round, built pictures would look missing.
    void checkPictures() {
        // With an error code, a folder that can't be opened gives an empty walk instead of an
        // exception. Then only what Files finds counts as drawn.
        std::error_code none;
        for (const auto& file : std::filesystem::recursive_directory_iterator(built, none)) {
            // Kept relative to the built folder, because the tables' strings are compared with it
            // as they stand.
            if (file.path().extension() == ".png") drawn.insert(file.path().lexically_relative(built).string());
            if (file.path().extension() != ".plist") continue;
            // Pictures packed into a sheet are known by their frame's name, without the sheet's
            // path.
            const base::Value sheet = base::Files::get().readPropertyList(file.path().string());
            for (const auto& [name, frame] : sheet["frames"].asMap()) drawn.insert(name);
        }
        for (const std::string& path : base::Files::get().list("template")) {
            if (!path.ends_with(".json")) continue;
            rapidjson::Document document;
            document.Parse<rapidjson::kParseIterativeFlag>(base::Files::get().readText(path).c_str());
            if (!document.HasParseError()) checkPictures(document, path);
        }
    }

    // Goes by the string's ending and not by its key, so a picture is found at any depth and in
    // any table. A name passes if it is in drawn or if Files can find it.
    void checkPictures(const rapidjson::Value& value, const std::string& path) {
        if (value.IsObject())
            for (const auto& [key, member] : value.GetObject()) checkPictures(member, path);
        if (value.IsArray())
            for (const auto& element : value.GetArray()) checkPictures(element, path);
        if (!value.IsString()) return;
        const std::string name = value.GetString();
        if (name.ends_with(".png") && !drawn.contains(name) && !base::Files::get().exists(name))
            faults.insert(path + " shows the picture \"" + name + "\"");
    }

    // Monsters without phases are left out, as they have no casting_table to compare with.
    void checkBosses() {
        for (const auto& [id, monster] : all<MonsterTemplate>()) {
            if (monster->enemyPhase.empty()) continue;
            // The death spell counts as cast from the start, since it belongs to the monster and
            // not to a phase.
            std::set<int64_t> cast = {monster->deathSpellTmplId};
            for (const MonsterPhaseTemplate& phase : monster->enemyPhase) {
                // A phase's normal and trigger spells count too, although they stand outside its
                // casting_table. One phase that casts a spell is enough for the whole monster.
                cast.insert({phase.normal_spell_tmpl_id, phase.trigger_spell_tmpl_id});
                for (const MonsterCasting& casting : phase.casting_table) cast.insert(casting.spell_tmpl_id);
            }
            // This id hides the monster's id from the outer loop, which is why the message takes
            // monster->tmplId.
            for (const unsigned id : monster->spellTmpls) {
                const auto* spell = getTemplate<SpellTemplate>(id);
                const bool isOwnMove = spell && spell->type == activeSpell && spell->isPublic;  // not a part of another
                if (isOwnMove && !cast.contains(id))
                    faults.insert("no casting_table of monster " + std::to_string(monster->tmplId) + ", " +
                                  monster->name + ", has its spell " + std::to_string(id) + ", " + spell->name);
            }
        }
    }

    const std::string built;
    // Holds file paths relative to built and frame names of sheets side by side.
    std::set<std::string> drawn;
    std::set<std::string> faults;
};

}  // namespace

std::vector<std::string> whatNobodyKnows(const std::string& built) { return Register(built).check(); }
