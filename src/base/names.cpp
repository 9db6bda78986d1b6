/*
 * Brings names into one form for comparing: utf8proc composes letters, folds case and leaves out
 * what is ignorable, then the blanks at both ends go. Text that isn't UTF-8 is only trimmed.
 */
#include "base/names.h"

#include <utf8proc.h>

#include <cstdlib>
#include <memory>

namespace base {
namespace {

// Line ends, marks between texts and what no font has a picture for become something that casefolding leaves out.
utf8proc_int32_t hideUnseen(utf8proc_int32_t letter, void*) {
    constexpr utf8proc_int32_t widthless = 0x200B, emptyBraille = 0x2800;
    const auto category = utf8proc_category(letter);
    // Relies on the order of utf8proc's categories: the ordinary blank comes before ZL, while line
    // ends, control, format and private characters come from there on.
    const bool isSeen = category != UTF8PROC_CATEGORY_CN && category < UTF8PROC_CATEGORY_ZL && letter != emptyBraille;
    return isSeen ? letter : widthless;
}

}  // namespace

std::string foldName(const std::string& name) {
    constexpr auto casefold = utf8proc_option_t(UTF8PROC_NULLTERM | UTF8PROC_STABLE | UTF8PROC_COMPOSE |
                                                UTF8PROC_COMPAT | UTF8PROC_CASEFOLD | UTF8PROC_IGNORE);
    utf8proc_uint8_t* mapped = nullptr;
    // The length 0 is not used: NULLTERM reads up to the first zero byte. hideUnseen() sees each
    // character before the other steps.
    utf8proc_map_custom(reinterpret_cast<const utf8proc_uint8_t*>(name.c_str()), 0, &mapped, casefold, hideUnseen,
                        nullptr);
    const std::unique_ptr<utf8proc_uint8_t, void (*)(void*)> letters(mapped, std::free);
    const std::string folded = letters ? reinterpret_cast<const char*>(letters.get()) : name;  // null: not UTF-8
    const size_t begin = folded.find_first_not_of(' ');
    // Trimmed last, so blanks that stood behind an unseen character go too: "  Ab " becomes "ab",
    // and blanks alone "".
    return begin == folded.npos ? "" : folded.substr(begin, folded.find_last_not_of(' ') + 1 - begin);
}

}  // namespace base
