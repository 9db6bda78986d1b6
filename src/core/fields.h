// Fields that are called like their keys are named once: row.FIELDS(goods.tmplId, goods.name).
#pragma once

#include <algorithm>
#include <string_view>

#define FIELDS(...) fields(#__VA_ARGS__, __VA_ARGS__)

namespace qd {

// Takes the first of "goods.tmplId, goods.name" off, and answers "tmplId".
inline std::string_view nextFieldName(std::string_view& names) {
    const std::string_view first = names.substr(0, names.find(','));
    names.remove_prefix(std::min(names.size(), first.size() + 1));
    return first.substr(first.find_last_of(" .") + 1);
}

}  // namespace qd
