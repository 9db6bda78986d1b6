#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"
#include "frame/Refused.h"
#include "frame/json.h"

namespace server {

// A request, or an object inside one. Whatever is read names its bounds; a key that is missing, mistyped or beyond them
// refuses the request.
class Ask {
 public:
    explicit Ask(const Json& keys) : keys(&keys) {}

    bool has(const char* key) const { return keys->contains(key); }

    int number(const char* key, int least, int most) const { return int(bigNumber(key, least, most)); }
    int numberOr(const char* key, int least, int most, int missing) const;
    int64_t bigNumber(const char* key, int64_t least, int64_t most) const;
    bool flag(const char* key) const;
    std::string text(const char* key, size_t mostLetters) const;  // one line, without control characters
    std::string id(const char* key) const;                        // such as "GameItem-1-7"; may be empty

    // The row of a table that the key names.
    template <class Template>
    const Template& row(const char* key) const {
        return existing(qd::getTemplate<Template>(number(key, 0, INT32_MAX)));
    }

    Ask object(const char* key) const;
    std::vector<Ask> objects(const char* key, size_t mostEntries) const;
    std::vector<std::string> ids(const char* key, size_t mostEntries) const;
    std::vector<int> numbers(const char* key, size_t mostEntries, int least, int most) const;

 private:
    const Json& at(const char* key) const;
    const Json& list(const char* key, size_t mostEntries) const;

    const Json* keys;
};

// Of a player, a guild or a login that is new: one line in which there is something to read. Gives it without the
// spaces around it.
std::string checkedName(const std::string& typed, int mostLetters);

}  // namespace server
