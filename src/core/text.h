#pragma once
#include <string>
#include <vector>

namespace qd {

// Removes blanks at both ends, in place.
std::string& trim(std::string& text);

// Appends the pieces between the separators; empty pieces stay.
void split(const std::string& text, const std::string& separator, std::vector<std::string>& pieces);

// "#FF8000" gives 0xFF8000.
int transformColorForInt(const std::string& text);

}  // namespace qd
