#include "Classes/Template/MapTemplate.h"

#include "Classes/Template/Row.h"
#include "core/geometry.h"

namespace qd {

void read(Row row, MapArea& area) {
    row.integer("id", area.id);
    row.integer("type", area.type);
    row.number("x", area.x);
    row.number("y", area.y);
    row.number("width", area.width);
    row.number("height", area.height);
    row.number("r", area.r);
    const Point2D place = ConvertFromWorldSpaceToGameSpace({area.x, area.y});
    const Point2D size = ConvertFromWorldSpaceToGameSpace({area.width, area.height});
    area.x = place.x;
    area.y = place.y;
    area.width = size.x;
    area.height = size.y;
}

void read(Row row, MapTemplate& map) {
    row.integer("tmplId", map.tmplId);
    row.integer("cordWidth", map.cordWidth);
    row.integer("cordHeight", map.cordHeight);
    row.flag("areaIsBlock", map.areaIsBlock);
    row.number("width", map.width);
    row.number("height", map.height);
    row.number("groundUpY", map.groundUpY);
    row.number("groundDownY", map.groundDownY);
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
