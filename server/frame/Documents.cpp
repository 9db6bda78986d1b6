#include "frame/Documents.h"

#include "frame/Refused.h"

namespace server {

bool Documents::exists(const char* kind, const std::string& id) {
    const Open* open = seek(opened, {kind, id});
    if (!open) return !store.read(kind, id).empty();
    return open->isStored || open->text() != open->saved;
}

void Documents::erase(const char* kind, const std::string& id) {
    if (auto open = opened.extract({kind, id})) erased.push_back(std::move(open.mapped()));
    store.erase(kind, id);
}

void Documents::save() {
    for (const auto& [key, open] : opened) {
        std::string text = open->text();
        if (text == open->saved) continue;
        store.write(key.first, key.second, text);
        open->saved = std::move(text);
        open->isStored = true;
    }
}

}  // namespace server
