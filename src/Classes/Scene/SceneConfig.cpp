#include "Classes/Scene/SceneConfig.h"

#include <algorithm>

#include "Classes/Template/Row.h"

using qd::Row;

namespace qd {

void read(Row row, SceneLayerImage& image) {
    row.number("x", image.x);
    row.number("y", image.y);
    row.number("scale", image.scale);
    row.integer("zIndex", image.zIndex);
    row.text("path", image.path);
    row.text("leadsTo", image.leadsTo);
}

void read(Row row, SceneLayerEffect& effect) {
    row.number("x", effect.x);
    row.number("y", effect.y);
    row.number("scale", effect.scale);
    row.number("speed", effect.speed);
    row.integer("zIndex", effect.zIndex);
    row.integer("orient", effect.orientation);
    row.integer("spineId", effect.skeletonId);
    row.text("animationName", effect.animationName);
}

void readPasserBy(Row row, SceneLayerEffect& effect) {
    read(row, effect);
    row.integer("minInterval", effect.minInterval);
    row.integer("maxInterval", effect.maxInterval);
    row.plain("specialAnimation", effect.specialAnimations);
    row.integer("afterStage", effect.afterStage);
}

void read(Row row, SceneFunctionEnter& entrance) {
    row.text("Tag", entrance.tag);
    row.text("Name", entrance.name);
    row.number("PosX", entrance.x);
    row.number("PosY", entrance.y);
    row.number("NameX", entrance.nameX);
    row.number("NameY", entrance.nameY);
    row.integer("labelSpineId", entrance.labelSkeletonId);
    row.integer("spineId", entrance.skeletonId);
    row.text("labelAnimation", entrance.labelAnimation);
    row.text("Standby", entrance.standby);
    row.text("Idle", entrance.idle);
    row.text("Special", entrance.special);
    row.text("Click", entrance.click);
    row.text("ClickSound", entrance.clickSound);
    row.number("Interval", entrance.interval);
    row.number("Scale", entrance.scale);
    row.number("labelScale", entrance.labelScale);
    row.number("Speed", entrance.speed);
    row.text("specialEventHappen", entrance.specialEventHappen);
    row.text("specialEventDisappear", entrance.specialEventDisappear);
    row.number("noticeX", entrance.noticeX);
    row.number("noticeY", entrance.noticeY);
    row.text("noticeEvent", entrance.noticeEvent);
}

void read(Row row, SceneArea& area) {
    row.integer("id", area.id);
    row.integer("type", area.type);
    row.number("x", area.x);
    row.number("y", area.y);
    if (area.type == SceneArea::rectangle) {
        row.number("width", area.width);
        row.number("height", area.height);
    }
    if (area.type == SceneArea::circle) row.number("r", area.radius);
}

// What both kinds of file say about a layer.
void read(Row row, SceneLayer& layer) {
    row.integer("zIndex", layer.zIndex);
    row.integer("tag", layer.tag);
    row.number("width", layer.width);
    row.number("height", layer.height);
    row.flag("isGroundLayer", layer.isGroundLayer);
    row.flag("isLogicLayer", layer.isLogicLayer);
    row.rows("imageList", layer.images);
    row.rows("particleList", layer.particles);
}

}  // namespace qd

namespace {

// Calls back with the file's "entity".
bool readEntity(const std::string& path, auto readMore) {
    qd::DataFile file(path);
    const qd::Json& content = file.object();
    const auto entity = content.FindMember("entity");
    if (entity == content.MemberEnd() || !file.enter(entity->value)) return false;
    readMore(Row(content, file), Row(entity->value, file));
    return true;
}

void readSizes(Row entity, SceneConfig& scene) {
    entity.number("scale", scene.scale);
    entity.number("width", scene.width);
    entity.number("height", scene.height);
    entity.number("groundDownY", scene.groundDownY);
    entity.number("groundUpY", scene.groundUpY);
}

}  // namespace

bool SceneConfig::readTown(const std::string& path, std::string& music) {
    return readEntity(path, [&](Row file, Row entity) {
        file.text("BGM", music);
        readSizes(entity, *this);
        entity.each("layerList", [&](Row row) {
            SceneLayer& layer = layers.emplace_back();
            read(row, layer);
            row.each("effectList", [&](Row effect) { readPasserBy(effect, layer.effects.emplace_back()); });
            row.rows("mainsceneList", layer.functionEnters);
            if (row.has("initPosX") && row.has("initPosY")) {
                row.number("initPosX", initPosX);
                row.number("initPosY", initPosY);
            }
        });
    });
}

bool SceneConfig::readStageMap(const std::string& path) {
    return readEntity(path, [&](Row, Row entity) {
        readSizes(entity, *this);
        entity.number("camera_scale", cameraScale);
        entity.integer("cellx", cellX);
        entity.integer("celly", cellY);
        entity.flag("infinite", infinite);
        entity.flag("areaIsBlock", areaIsBlock);
        entity.rows("area", areas);
        entity.object("shader").text("vsh", vertexShader);
        entity.object("shader").text("fsh", fragmentShader);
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
