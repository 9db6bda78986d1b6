#include "Classes/Scene/Config.h"

#include <rapidjson/document.h>

#include "base/files.h"

namespace {

using Json = rapidjson::Value;

const Json* find(const Json& object, const char* key) {
    if (!object.IsObject()) return nullptr;
    const auto found = object.FindMember(key);
    return found == object.MemberEnd() ? nullptr : &found->value;
}

template <class Number>
void readNumber(const Json& object, const char* key, Number& field) {
    const Json* value = find(object, key);
    if (!value || !value->IsNumber()) return;
    if constexpr (std::is_floating_point_v<Number>)
        field = static_cast<Number>(value->GetDouble());
    else if (value->IsInt64())
        field = static_cast<Number>(value->GetInt64());
}

void readText(const Json& object, const char* key, std::string& field) {
    if (const Json* value = find(object, key); value && value->IsString()) field = value->GetString();
}

}  // namespace

Config* Config::getInstance() {
    static Config* const only = [] {
        auto* config = new Config;
        config->load();
        return config;
    }();
    return only;
}

void Config::load() {
    const std::string text = base::Files::get().readText("config.json");
    rapidjson::Document file;
    if (file.Parse(text.c_str()).HasParseError()) return;

    if (const Json* version = find(file, "versionInfo")) {
        readNumber(*version, "major", versionMajor);
        readNumber(*version, "minor", versionMinor);
        readNumber(*version, "patch", versionPatch);
        readNumber(*version, "hotfix", versionHotfix);
    }
    readNumber(file, "buildNumber", buildNumber);
    readText(file, "versionDisplay", versionDisplay);
    if (const Json* screen = find(file, "screenSize")) {
        readNumber(*screen, "width", screenWidth);
        readNumber(*screen, "height", screenHeight);
    }
    readNumber(file, "designScale", designScale);
    readText(file, "sdkType", sdkType);
    readText(file, "startPicName", startPicName);
    readText(file, "startHealthPicName", startHealthPicName);
    readText(file, "startVideoName", startVideoName);
    if (const Json* record = find(file, "openGuideIndexRecord")) openGuideIndexRecord = record->IsTrue();
}
