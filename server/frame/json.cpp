#include "frame/json.h"

#include "base/files.h"

Json server::readServerFile(const std::string& name) {
    const std::string text = base::Files::get().readText("server/" + name);
    return text.empty() ? Json::object() : Json::parse(text);
}
