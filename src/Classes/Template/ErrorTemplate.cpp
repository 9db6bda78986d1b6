#include "Classes/Template/ErrorTemplate.h"

#include "Classes/Template/Row.h"

static std::unordered_map<unsigned, std::string> errors;

static unsigned withoutSign(int code) { return code < 0 ? 0u - static_cast<unsigned>(code) : code; }

std::string getErrorString(int code) {
    const auto found = errors.find(withoutSign(code));
    return found == errors.end() ? "error code : " + std::to_string(withoutSign(code)) : found->second;
}

void LoadAllErrorTemplates() {
    qd::DataFile file("template/tpl_error.json", {nullptr});
    if (!file.isParsed()) base::checkFailed("Classes/Template/ErrorTemplate", __func__, __LINE__, "the errors parse");
    for (const qd::Json& element : file.records()) {
        if (!file.enter(element, "it is left out")) continue;
        qd::Row row(element, file);
        const auto code = row.id("errorId");
        if (!code || !row.hasText("error")) continue;
        file.rows += errors.try_emplace(*code, row.text("error")).second;
    }
}
