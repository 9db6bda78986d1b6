#include "player/state.h"

namespace server {

void to_json(Json& json, const Item& item) {
    json["gId"] = item.gId;
    json["itemId"] = item.itemId;
    json["stack"] = item.stack;
    if (!item.baseAttrs.empty()) json["baseAttrs"] = item.baseAttrs;
    if (!item.mainAttrs.empty()) json["mainAttrs"] = item.mainAttrs;
    if (!item.extraAttrs.empty()) json["extraAttrs"] = item.extraAttrs;
    if (item.mainAttrsRandTplId) json["mainAttrsRandTplId"] = item.mainAttrsRandTplId;
}

void from_json(const Json& json, Item& item) {
    readStored(json, "gId", item.gId);
    readStored(json, "itemId", item.itemId);
    readStored(json, "stack", item.stack);
    readStored(json, "baseAttrs", item.baseAttrs);
    readStored(json, "mainAttrs", item.mainAttrs);
    readStored(json, "extraAttrs", item.extraAttrs);
    readStored(json, "mainAttrsRandTplId", item.mainAttrsRandTplId);
}

void to_json(Json& json, const Bag& bag) { json = listOf(bag.items); }

void from_json(const Json& json, Bag& bag) {
    for (const Json& entry : json) {
        Item item = entry;
        bag.items.try_emplace(bag.items.end(), std::string(item.gId), std::move(item));
    }
}

}  // namespace server
