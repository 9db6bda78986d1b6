#include "Classes/Template/MapTemplate.h"

#include "Classes/Template/Row.h"
#include "core/geometry.h"

namespace qd {

void read(Row row, MapArea& area) {
    row.ints("id", area.id, "type", area.type);
    row.nums("x", area.x, "y", area.y, "width", area.width, "height", area.height, "r", area.r);
    const Point2D place = ConvertFromWorldSpaceToGameSpace({area.x, area.y});
    const Point2D size = ConvertFromWorldSpaceToGameSpace({area.width, area.height});
    area.x = place.x;
    area.y = place.y;
    area.width = size.x;
    area.height = size.y;
}

void read(Row row, MapTemplate& map) {
    row.ints("tmplId", map.tmplId, "cordWidth", map.cordWidth, "cordHeight", map.cordHeight);
    row.flags("areaIsBlock", map.areaIsBlock);
    row.nums("width", map.width, "height", map.height, "groundUpY", map.groundUpY, "groundDownY", map.groundDownY);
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
