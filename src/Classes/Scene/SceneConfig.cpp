#include "Classes/Scene/SceneConfig.h"

#include <algorithm>

#include "Classes/Template/Row.h"

using qd::Row;

namespace qd {

void read(Row row, SceneLayerImage& image) {
    row.nums("x", image.x, "y", image.y, "scale", image.scale);
    row.ints("zIndex", image.zIndex);
    row.texts("path", image.path);
}

void read(Row row, SceneLayerEffect& effect) {
    row.nums("x", effect.x, "y", effect.y, "scale", effect.scale, "speed", effect.speed);
    row.ints("zIndex", effect.zIndex, "orient", effect.orientation, "spineId", effect.skeletonId);
    row.texts("animationName", effect.animationName);
}

void readPasserBy(Row row, SceneLayerEffect& effect) {
    read(row, effect);
    row.ints("minInterval", effect.minInterval, "maxInterval", effect.maxInterval);
    row.plain("specialAnimation", effect.specialAnimations);
}

void read(Row row, SceneFunctionEnter& entrance) {
    row.texts("Tag", entrance.tag, "Name", entrance.name);
    row.nums("PosX", entrance.x, "PosY", entrance.y, "NameX", entrance.nameX, "NameY", entrance.nameY);
    row.ints("labelSpineId", entrance.labelSkeletonId, "spineId", entrance.skeletonId);
    row.texts("labelAnimation", entrance.labelAnimation, "Standby", entrance.standby, "Idle", entrance.idle, "Special",
              entrance.special, "Click", entrance.click, "ClickSound", entrance.clickSound);
    row.nums("Interval", entrance.interval, "Scale", entrance.scale, "labelScale", entrance.labelScale, "Speed",
             entrance.speed);
    row.texts("specialEventHappen", entrance.specialEventHappen, "specialEventDisappear",
              entrance.specialEventDisappear);
    row.nums("noticeX", entrance.noticeX, "noticeY", entrance.noticeY);
    row.texts("noticeEvent", entrance.noticeEvent);
}

void read(Row row, SceneArea& area) {
    row.ints("id", area.id, "type", area.type);
    row.nums("x", area.x, "y", area.y);
    if (area.type == SceneArea::rectangle) row.nums("width", area.width, "height", area.height);
    if (area.type == SceneArea::circle) row.nums("r", area.radius);
}

// What both kinds of file say about a layer.
void read(Row row, SceneLayer& layer) {
    row.ints("zIndex", layer.zIndex, "tag", layer.tag);
    row.nums("width", layer.width, "height", layer.height);
    row.flags("isGroundLayer", layer.isGroundLayer, "isLogicLayer", layer.isLogicLayer);
    row.rows("imageList", layer.images);
    row.rows("particleList", layer.particles);
}

}  // namespace qd

namespace {

// Calls back with the file's "entity".
template <class Read>
bool readEntity(const std::string& path, Read readMore) {
    qd::DataFile file(path);
    const qd::Json& content = file.object();
    const auto entity = content.FindMember("entity");
    if (entity == content.MemberEnd() || !file.enter(entity->value)) return false;
    readMore(Row(content, file), Row(entity->value, file));
    return true;
}

void readSizes(Row entity, SceneConfig& scene) {
    entity.nums("scale", scene.scale, "width", scene.width, "height", scene.height);
    entity.nums("groundDownY", scene.groundDownY, "groundUpY", scene.groundUpY);
}

}  // namespace

bool SceneConfig::readTown(const std::string& path, std::string& music) {
    return readEntity(path, [&](Row file, Row entity) {
        file.texts("BGM", music);
        readSizes(entity, *this);
        entity.each("layerList", [&](Row row) {
            SceneLayer& layer = layers.emplace_back();
            read(row, layer);
            row.each("effectList", [&](Row effect) { readPasserBy(effect, layer.effects.emplace_back()); });
            row.rows("mainsceneList", layer.functionEnters);
            if (row.has("initPosX") && row.has("initPosY")) row.nums("initPosX", initPosX, "initPosY", initPosY);
        });
    });
}

bool SceneConfig::readStageMap(const std::string& path) {
    return readEntity(path, [&](Row, Row entity) {
        readSizes(entity, *this);
        entity.nums("camera_scale", cameraScale);
        entity.ints("cellx", cellX, "celly", cellY);
        entity.flags("infinite", infinite);
        entity.rows("area", areas);
        entity.object("shader").texts("vsh", vertexShader, "fsh", fragmentShader);
        minLayerWidth = width;
        minLayerHeight = height;
        entity.each("layerList", [&](Row row) {
            SceneLayer& layer = layers.emplace_back();
            read(row, layer);
            row.rows("effectList", layer.effects);
            minLayerWidth = std::min(minLayerWidth, layer.width);
            minLayerHeight = std::min(minLayerHeight, layer.height);
        });
    });
}
