#pragma once
#include <string>
#include <string_view>

namespace base {

// The MD5 digest as 32 lower-case hexadecimal digits. Only for peers and files that ask for it: it protects nothing.
std::string md5(std::string_view text);

}  // namespace base
