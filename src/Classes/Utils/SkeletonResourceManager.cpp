#include "Classes/Utils/SkeletonResourceManager.h"

#include <rapidjson/document.h>

#include "Classes/Utils/OptionManager.h"
#include "base/files.h"
#include "base/log.h"
#include "base/seek.h"
#include "engine/skeletons/skeleton.h"

using namespace engine;

namespace {

constexpr const char* catalogue = "template/tpl_spine.json";

// Nothing but the cache holds it.
bool isUnused(const SkeletonData& data) { return data.refCount() <= 1; }

}  // namespace

SkeletonResourceManager* SkeletonResourceManager::getInstance() {
    static auto* only = new SkeletonResourceManager;
    return only;
}

SkeletonResourceManager::SkeletonResourceManager() { readCatalogue(); }

SkeletonResourceManager::~SkeletonResourceManager() {
    clearAllSkeletonResources();
    for (auto& [id, entry] : entries) entry.data->story = nullptr;
}

void SkeletonResourceManager::readCatalogue() {
    rapidjson::Document rows;
    rows.Parse<rapidjson::kParseIterativeFlag>(Files::get().readText(catalogue).c_str());
    if (rows.HasParseError() || !rows.IsArray()) {
        logError("%s is no list of skeletons", catalogue);
        return;
    }
    templates.clear();
    for (const auto& row : rows.GetArray()) {
        const auto has = [&](const char* key) { return row.IsObject() && row.HasMember(key); };
        if (!has("tmplId") || !row["tmplId"].IsInt() || !has("path") || !row["path"].IsString() || !has("scale") ||
            !row["scale"].IsNumber()) {
            logError("%s: row %td needs tmplId, path and scale", catalogue, &row - rows.Begin());
            continue;
        }
        const std::string path = row["path"].GetString();
        SkeletonTemplate skeleton;
        skeleton.tmplId = row["tmplId"].GetInt();
        if (has("fileType") && row["fileType"].IsInt()) skeleton.fileType = row["fileType"].GetInt();
        skeleton.skeletonPath = path + (skeleton.fileType == 0 ? ".json" : ".skel");
        skeleton.atlasPath = path + ".atlas";
        skeleton.scale = row["scale"].GetFloat();
        if (!templates.emplace(skeleton.tmplId, skeleton).second)
            logError("%s: %d stands there twice; the first one counts", catalogue, skeleton.tmplId);
    }
}

const SkeletonTemplate* SkeletonResourceManager::getSkeletonTemplate(int id) const { return base::seek(templates, id); }

SkeletonData* SkeletonResourceManager::getSkeletonResource(int id) {
    if (const auto found = entries.find(id); found != entries.end()) {
        found->second.isLeaving = false;
        return found->second.data;
    }
    const SkeletonTemplate* skeleton = getSkeletonTemplate(id);
    return skeleton ? load(*skeleton) : nullptr;
}

SkeletonData* SkeletonResourceManager::load(const SkeletonTemplate& skeleton) {
    SkeletonData* data = SkeletonData::create(skeleton.skeletonPath.c_str(), skeleton.atlasPath.c_str(), skeleton.scale,
                                              skeleton.tmplId, this, skeleton.fileType);
    if (!data) return nullptr;
    Entry& entry = entries[skeleton.tmplId];
    if (entry.data) entry.data->story = nullptr;  // nodes may still show it
    entry = {data};
    return data;
}

void SkeletonResourceManager::removeSkeleton(SkeletonData* data) { removeSkeletonResourceByData(data); }

void SkeletonResourceManager::removeSkeletonResourceByData(SkeletonData* data) {
    const auto found = entries.find(data->id);
    const bool isCached = found != entries.end() && found->second.data == data;
    data->release();
    if (isCached && found->second.isLeaving && isUnused(*data)) removeSkeletonResource(data->id);
}

void SkeletonResourceManager::removeSkeletonResource(int id) {
    const auto found = entries.find(id);
    if (found == entries.end()) return;
    if (!isUnused(*found->second.data)) {
        found->second.isLeaving = true;
        return;
    }
    entries.erase(found);
    removePicture(id);
}

void SkeletonResourceManager::removePicture(int id) {
    if (const SkeletonTemplate* skeleton = getSkeletonTemplate(id)) {
        Textures::get().remove(skeletonPicture(skeleton->skeletonPath));
    }
}

void SkeletonResourceManager::removeSkeletonResourceById(int id) {
    const auto found = entries.find(id);
    if (found == entries.end()) return;
    if (isUnused(*found->second.data)) {
        entries.erase(found);
    } else {
        found->second.isLeaving = true;
    }
}

void SkeletonResourceManager::removeUnusedSkeletonResources() {
    std::erase_if(entries, [](const auto& entry) { return isUnused(*entry.second.data); });
}

void SkeletonResourceManager::clearAllSkeletonResources() {
    for (auto next = entries.begin(); next != entries.end();) {
        const int id = (next++)->first;
        removeSkeletonResource(id);
    }
}

void SkeletonResourceManager::loadAllSkeletonResources() {
    for (const auto& [id, skeleton] : templates) load(skeleton);
}

engine::SkeletonNode* createSkeleton(int id) {
    auto* node = engine::SkeletonNode::createWithData(SkeletonResourceManager::getInstance()->getSkeletonResource(id));
    if (node) node->onEvent = [](int, const engine::SkeletonEvent& cue) { playSoundCue(cue); };
    return node;
}

void playSoundCue(const engine::SkeletonEvent& cue) {
    if (cue.name == "onPlaySound" && cue.s) OptionManager::playEffect(cue.s->c_str());
}
