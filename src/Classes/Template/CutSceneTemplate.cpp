#include "Classes/Template/CutSceneTemplate.h"

#include "Classes/Template/Row.h"

namespace qd {

static Params readValues(Row row) {
    Params values;
    row.members([&](const char* name, const Json& value) { values.try_emplace(name, paramValue(value)); });
    return values;
}

static CutSceneStep readStep(Row row) {
    CutSceneStep step{readValues(row)};
    step.values.erase("character");
    step.values.erase("actions");
    row.plain("character", step.character);
    row.each("actions", [&](Row action) { step.actions.push_back(readValues(action)); });
    return step;
}

void read(Row row, CutSceneTemplate& scene) {
    row.FIELDS(scene.id, scene.endTime, scene.pauseLevel, scene.isControl);
    row.each("cutscene", [&](Row entry) { scene.cutscene.push_back(readStep(entry)); });
}

void read(Row row, SkinTemplate& skin) {
    row.FIELDS(skin.showId);
    row.plain("closeSlots", skin.closeSlots);
    row.pairsFirst("slots", "name", "replace", skin.slots);
}

void read(Row row, SoundTemplate& sound) { row.FIELDS(sound.strId, sound.name, sound.url); }

static unsigned keyOf(const CutSceneTemplate& scene) { return scene.id; }
static const std::string& keyOf(const SkinTemplate& skin) { return skin.showId; }
static const std::string& keyOf(const SoundTemplate& sound) { return sound.strId; }

}  // namespace qd

void LoadAllCutSceneTemplates() { qd::loadTable<qd::CutSceneTemplate>("stageList/cutscenes.json"); }
void LoadAllSkins() { qd::loadTable<qd::SkinTemplate>("template/tpl_skin.json", {qd::ErrorLog, "tpl_skin.json"}); }

void LoadAllSoundTemplates() {
    qd::loadTable<qd::SoundTemplate>("template/tpl_sound.json", {qd::ErrorLog, "tpl_sound.json"});
}
