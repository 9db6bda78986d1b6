#include "Classes/Template/StringTemplate.h"

#include "Classes/Template/Row.h"
#include "base/files.h"
#include "base/log.h"

namespace {

using Texts = std::unordered_map<std::string, std::string>;

Texts uiTexts;

bool looksLikeKey(const std::string& text) {
    return (text.starts_with("STR_") || text.starts_with("UI_")) && text.find(' ') == std::string::npos;
}

void readTexts(const std::string& path, Texts& texts) {
    qd::DataFile file(path, {nullptr});
    if (!file.isParsed())
        base::checkFailed("Classes/Template/StringTemplate", path.c_str(), __LINE__, "the texts parse");
    for (const qd::Json& element : file.records()) {
        if (!file.enter(element, "it is left out")) continue;
        qd::Row row(element, file);
        if (!row.hasText("strId") || !row.hasText("strContent")) continue;
        if (texts.try_emplace(row.text("strId"), row.text("strContent")).second)
            ++file.rows;
        else
            row.note("strId", "is the key of an earlier text: " + row.text("strId"));
    }
}

}  // namespace

const std::string& getUIString(const std::string& key) {
    const auto found = uiTexts.find(key);
    if (found != uiTexts.end()) return found->second;
    if (!uiTexts.empty() && looksLikeKey(key)) base::logOnce("text " + key, "no text has the key %s", key.c_str());
    return key;
}

void LoadAllStringTemplates() {
    Texts read;
    readTexts("template/tpl_uistring.json", read);
    for (const std::string& feature : base::Files::get().list("template/uistring")) readTexts(feature, read);
    for (auto& [key, text] : read)
        uiTexts[key] = std::move(text);  // an update may have changed them since the last call
}
