#include "frame/Documents.h"

#include "frame/Refused.h"

namespace server {

bool Documents::exists(const char* kind, const std::string& id) {
    const auto* open = seek(open_, std::pair<std::string, std::string>(kind, id));
    if (!open || !*open) return !store.read(kind, id).empty();
    return (*open)->isStored || (*open)->text() != (*open)->saved;
}

void Documents::erase(const char* kind, const std::string& id) {
    if (auto open = open_.extract({kind, id})) erased_.push_back(std::move(open.mapped()));
    store.erase(kind, id);
}

void Documents::save() {
    for (const auto& [key, open] : open_) {
        std::string text = open->text();
        if (text == open->saved) continue;
        store.write(key.first, key.second, text);
        open->saved = std::move(text);
        open->isStored = true;
    }
}

}  // namespace server
