#include "frame/Ask.h"

#include <algorithm>
#include <cctype>

#include "base/names.h"

namespace server {
namespace {

constexpr size_t longestId = 48;

size_t lettersOf(const std::string& text) {
    return std::ranges::count_if(text, [](unsigned char c) { return (c & 0xC0) != 0x80; });
}

int64_t checkedNumber(const Json& value, int64_t least, int64_t most) {
    require(value.is_number_integer(), Refused::nonsense);
    require(!value.is_number_unsigned() || value.get<uint64_t>() <= INT64_MAX, Refused::nonsense);
    const auto number = value.get<int64_t>();
    require(number >= least && number <= most, Refused::nonsense);
    return number;
}

std::string checkedText(const Json& value, size_t mostLetters) {
    require(value.is_string(), Refused::nonsense);
    const auto& text = value.get_ref<const std::string&>();
    require(lettersOf(text) <= mostLetters, Refused::nonsense);
    require(std::ranges::none_of(text, [](unsigned char c) { return std::iscntrl(c); }), Refused::nonsense);
    return text;
}

Ask checkedObject(const Json& value) {
    require(value.is_object(), Refused::nonsense);
    return Ask(value);
}

}  // namespace

const Json& Ask::at(const char* key) const {
    require(has(key), Refused::nonsense);
    return keys->at(key);
}

const Json& Ask::list(const char* key, size_t mostEntries) const {
    require(at(key).is_array() && at(key).size() <= mostEntries, Refused::nonsense);
    return at(key);
}

int64_t Ask::bigNumber(const char* key, int64_t least, int64_t most) const {
    return checkedNumber(at(key), least, most);
}

int Ask::numberOr(const char* key, int least, int most, int missing) const {
    return has(key) ? number(key, least, most) : missing;
}

bool Ask::flag(const char* key) const {
    require(at(key).is_boolean(), Refused::nonsense);
    return at(key);
}

std::string Ask::text(const char* key, size_t mostLetters) const { return checkedText(at(key), mostLetters); }
std::string Ask::id(const char* key) const { return text(key, longestId); }
Ask Ask::object(const char* key) const { return checkedObject(at(key)); }

std::vector<Ask> Ask::objects(const char* key, size_t mostEntries) const {
    std::vector<Ask> all;
    for (const Json& entry : list(key, mostEntries)) all.push_back(checkedObject(entry));
    return all;
}

std::vector<std::string> Ask::ids(const char* key, size_t mostEntries) const {
    std::vector<std::string> all;
    for (const Json& entry : list(key, mostEntries)) all.push_back(checkedText(entry, longestId));
    return all;
}

std::vector<int> Ask::numbers(const char* key, size_t mostEntries, int least, int most) const {
    std::vector<int> all;
    for (const Json& entry : list(key, mostEntries)) all.push_back(int(checkedNumber(entry, least, most)));
    return all;
}

std::string checkedName(const std::string& typed, int mostLetters) {
    const std::string line = checkedText(typed, typed.size());
    require(!base::foldName(line).empty(), Refused::noName);
    const size_t first = line.find_first_not_of(' ');
    const std::string name = line.substr(first, line.find_last_not_of(' ') + 1 - first);
    require(int(lettersOf(name)) <= mostLetters, Refused::nameTooLong);
    return name;
}

}  // namespace server
