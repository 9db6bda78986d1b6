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
    for (const qd::Json& element : file.records()) {
        if (!file.enter(element)) continue;
        qd::Row row(element, file);
        if (!row.has("strId") || !row.has("strContent")) continue;
        file.rows += texts.try_emplace(row.text("strId"), row.text("strContent")).second;
    }
}
