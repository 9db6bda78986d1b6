#include "base/names.h"

#include <utf8proc.h>

#include <cstdlib>
#include <memory>

namespace base {

std::string foldName(const std::string& name) {
    constexpr const char* blanks = " \t\r\n";
    const std::unique_ptr<utf8proc_uint8_t, void (*)(void*)> letters(
        utf8proc_NFKC_Casefold(reinterpret_cast<const utf8proc_uint8_t*>(name.c_str())), std::free);
    const std::string folded = letters ? reinterpret_cast<const char*>(letters.get()) : name;  // null: not UTF-8
    const size_t begin = folded.find_first_not_of(blanks);
    return begin == folded.npos ? "" : folded.substr(begin, folded.find_last_not_of(blanks) + 1 - begin);
}

}  // namespace base
