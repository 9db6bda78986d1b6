#include "Classes/Template/MapTemplate.h"

#include "Classes/Template/Row.h"
#include "core/geometry.h"

namespace qd {

void read(Row row, MapArea& area) {
    row.FIELDS(area.id, area.type, area.x, area.y, area.width, area.height, area.r);
    const Point2D place = ConvertFromWorldSpaceToGameSpace({area.x, area.y});
    const Point2D size = ConvertFromWorldSpaceToGameSpace({area.width, area.height});
    area.x = place.x;
    area.y = place.y;
    area.width = size.x;
    area.height = size.y;
}

void read(Row row, MapTemplate& map) {
    row.FIELDS(map.tmplId, map.cordWidth, map.cordHeight, map.areaIsBlock, map.width, map.height, map.groundUpY,
               map.groundDownY);
    row.leaves({"scale", "camera_scale", "cellx", "celly", "infinite", "shader", "layerList"});  // to whoever draws it
    const auto toGround = [](float y) { return ConvertFromWorldSpaceToGameSpace({0, y}).y; };
    map.groundDownY = toGround(map.groundDownY);
    map.groundUpY = toGround(map.groundUpY);
    map.cordHeight = static_cast<uint8_t>(static_cast<int>(toGround(map.cordHeight)));
    row.rows("area", map.area);
}

}  // namespace qd

static bool loadMap(const char* path) {
    qd::DataFile file(path);
    const qd::Json& content = file.object();
    const auto entity = content.FindMember("entity");
    if (entity == content.MemberEnd()) {
        if (file.root().IsObject()) file.fault("entity", "is missing; later maps are not read");
        return false;
    }
    file.noteRead(entity->value);
    if (!file.enter(entity->value)) return false;
    auto map = std::make_unique<qd::MapTemplate>();
    read(qd::Row(entity->value, file), *map);
    addRecord(file, std::move(map));
    return true;
}

// A list of files, one map each; one that does not hold a map ends it.
void LoadAllMapTemplates() {
    qd::DataFile list("scene/maps.json");
    for (const qd::Json& path : list.records()) {
        if (!path.IsString()) return list.fault("", "holds something that is not a path; the rest is not read");
        if (!loadMap(path.GetString())) return;
    }
}
