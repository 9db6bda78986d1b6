/*
 * Small helpers that trim and split texts and read colors from them.
 */
#include "core/text.h"

#include <cstdio>
#include <cstdlib>

namespace qd {

std::string& trim(std::string& text) {
    // With nothing but blanks, npos + 1 is 0 and everything goes.
    text.erase(text.find_last_not_of(' ') + 1);
    text.erase(0, text.find_first_not_of(' '));
    return text;
}

void split(const std::string& text, const std::string& separator, std::vector<std::string>& pieces) {
    size_t start = 0;
    for (size_t end; (end = text.find(separator, start)) != std::string::npos; start = end + 1)
        pieces.push_back(text.substr(start, end - start));
    // The rest after the last separator; an empty text adds one empty piece.
    pieces.push_back(text.substr(start));
}

int transformColorForInt(const std::string& text) {
    if (text.size() != 7) std::puts("error");
    return text.empty() ? 0 : static_cast<int>(std::strtoul(text.c_str() + 1, nullptr, 16));
}

}  // namespace qd
