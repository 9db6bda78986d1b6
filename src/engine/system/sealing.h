// Encrypted texts, for the layer itself.
#pragma once

#include <string>

namespace engine {

// Random letters to seal with; "" when the system has no randomness.
std::string newSealingKey();

// Hexadecimal digits that only this key opens, and only on this computer. "" when it can't be done.
std::string seal(const std::string& key, const std::string& text);
// "" with another key, on another computer, or when a digit was changed.
std::string unseal(const std::string& key, const std::string& sealed);

}  // namespace engine
