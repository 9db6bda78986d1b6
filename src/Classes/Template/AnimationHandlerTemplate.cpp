#include "Classes/Template/AnimationHandlerTemplate.h"

#include "Classes/Template/Row.h"
#include "base/seek.h"

using qd::Row;

static std::pair<std::string, std::string> readHandler(Row row) { return {row.text("name"), row.text("handler")}; }

static void readHandlers(Row row, std::map<std::string, std::string>& handlers) {
    row.members([&](const char* name, const qd::Json& handler) {
        if (handler.IsString()) handlers.try_emplace(name, handler.GetString());
    });
}

static void read(Row row, AnimationHandlerTemplate& group) {
    row.FIELDS(group.tmplId, group.ownerType, group.animationTag, group.name);
    group.ownerTmplId = row.ids("ownerTmplId");
    group.spellTmplId = row.ids("spellTmplId");
    group.groupHandlerName = readHandler(row.object("groupHandlerName"));
    row.each("animationHandlerNames", [&](Row entry) { group.animationHandlerNames.push_back(readHandler(entry)); });
    readHandlers(row.object("eventHandlerNames"), group.eventHandlerNames);
    readHandlers(row.object("startHandlerNames"), group.startHandlerNames);
}

AnimationHandlerTemplateManager* AnimationHandlerTemplateManager::getInstance() {
    static auto* manager = new AnimationHandlerTemplateManager;
    return manager;
}

bool AnimationHandlerTemplateManager::addTemplate(unsigned key, std::unique_ptr<AnimationHandlerTemplate> group) {
    const AnimationHandlerTemplate* kept = group.get();
    if (!TemplateManager::addTemplate(key, std::move(group))) return false;
    for (unsigned owner : kept->ownerTmplId) byOwner[{kept->ownerType, owner}].push_back(kept);
    return true;
}

const std::vector<const AnimationHandlerTemplate*>* AnimationHandlerTemplateManager::getAnimationHandlerTemplates(
    uint8_t ownerKind, unsigned ownerTmplId) const {
    return base::seek(byOwner, {ownerKind, ownerTmplId});
}

void LoadAllAnimationHandlerTemplates() {
    qd::DataFile file("template/tpl_animation_handler.json", {qd::FatalLog, "tpl_animation_handler.json"});
    eachRecord(file, [&](Row row) {
        auto group = std::make_unique<AnimationHandlerTemplate>();
        read(row, *group);
        const unsigned key = group->tmplId;
        if (AnimationHandlerTemplateManager::getInstance()->addTemplate(key, std::move(group)))
            ++file.rows;
        else
            file.repeated();
    });
}
