#include "Classes/Scene/Battle/Field/ShakeScreenTemplateManager.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>

#include <algorithm>

#include "Classes/Utils/UITools.h"

using namespace base;

namespace {

bool parseShakeFile(const std::string& file, rapidjson::Document& document) {
    document.Parse(Files::get().readText(file).c_str());
    if (!document.HasParseError()) return true;
    logError("ShakeScreenTemplateManager::initWithFile load %s failed: %s", file.c_str(),
             rapidjson::GetParseError_En(document.GetParseError()));
    return false;
}

bool hasMember(const rapidjson::Value& element, const char* key, bool (rapidjson::Value::*isOfKind)() const) {
    return element.IsObject() && element.HasMember(key) && (element[key].*isOfKind)();
}

Value sortValueData(const Value& shake) {
    if (shake["contents"].isNull()) {
        logError("sortValueData contents not found");
        return shake;
    }
    ValueList contents = shake["contents"].asList();
    std::ranges::stable_sort(contents, {}, [](const Value& event) { return event["frame"].asInt(); });
    ValueMap sorted = shake.asMap();
    sorted["contents"] = std::move(contents);
    return sorted;
}

}  // namespace

ShakeScreenTemplateManager* ShakeScreenTemplateManager::getInstance() {
    static auto* only = new ShakeScreenTemplateManager;
    return only;
}

void ShakeScreenTemplateManager::init() {
    templates.clear();
    configs.clear();
    initWithFile("shakeTemplate.json");
    loadConfig("shakeConfig.json");
}

void ShakeScreenTemplateManager::initWithFile(const std::string& file) {
    rapidjson::Document document;
    if (!parseShakeFile(file, document) || !document.IsArray()) return;
    for (const auto& shake : document.GetArray()) {
        if (hasMember(shake, "tmpId", &rapidjson::Value::IsInt)) {
            templates.emplace(shake["tmpId"].GetInt(), sortValueData(jsonValueToValue(shake)));
        } else {
            logError("tmpId param error, not tmpId or not int");
        }
    }
}

void ShakeScreenTemplateManager::loadConfig(const std::string& file) {
    rapidjson::Document document;
    if (!parseShakeFile(file, document)) return;
    if (!document.IsArray()) return logError("loadConfig doc is not array");
    for (const auto& row : document.GetArray()) {
        if (!hasMember(row, "handleName", &rapidjson::Value::IsString))
            return logError("handleName param error, not exsist or not string");
        if (!hasMember(row, "tmpId", &rapidjson::Value::IsInt))
            return logError("tmpId param error, not exsist or not int");
        if (!hasMember(row, "isDrop", &rapidjson::Value::IsBool))
            return logError("isDrop param error, not exsist or not bool");
        configs.emplace(row["handleName"].GetString(),
                        ShakeScreenTemplateInfo{row["tmpId"].GetInt(), row["isDrop"].GetBool()});
    }
}

const Value& ShakeScreenTemplateManager::getTemplate(const std::string& handleName) const {
    static const Value none;
    const auto config = configs.find(handleName);
    const auto found = config == configs.end() ? templates.end() : templates.find(config->second.tmpId);
    return found == templates.end() ? none : found->second;
}

bool ShakeScreenTemplateManager::getIsDrop(const std::string& handleName) const {
    const auto config = configs.find(handleName);
    return config != configs.end() && config->second.isDrop;
}
