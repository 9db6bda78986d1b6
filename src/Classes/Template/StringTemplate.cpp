#include "Classes/Template/StringTemplate.h"

#include "Classes/Template/Row.h"

static std::unordered_map<std::string, std::string> texts;

const std::string& getUIString(const std::string& key) {
    const auto found = texts.find(key);
    return found == texts.end() ? key : found->second;
}

void LoadAllStringTemplates() {
    qd::DataFile file("template/tpl_uistring.json", {nullptr});
    if (!file.isParsed()) base::checkFailed("Classes/Template/StringTemplate", __func__, __LINE__, "the texts parse");
    std::unordered_map<std::string, std::string> read;
    for (const qd::Json& element : file.records()) {
        if (!file.enter(element, "it is left out")) continue;
        qd::Row row(element, file);
        if (!row.hasText("strId") || !row.hasText("strContent")) continue;
        file.rows += read.try_emplace(row.text("strId"), row.text("strContent")).second;
    }
    for (auto& [key, text] : read) texts[key] = std::move(text);  // an update may have changed them since the last call
}
