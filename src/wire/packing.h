// How texts travel to and from the game server: eight digits tell the length of what follows, which is the text's zlib
// stream, mixed with a key that both sides have from their settings.
#pragma once

#include <string>
#include <string_view>

inline constexpr size_t packedHeaderSize = 8;

// Exactly eight letters; anything else is refused with a line in the log.
bool setPackingKey(std::string_view key);

// Both return 0, or -1 when zlib refuses. The last argument is the destination's room, then what was used of it.
extern "C" int zr7kencrypt(const char* source, int sourceLength, char* destination, unsigned long* destinationLength);
extern "C" int zr7kdecrypt(const char* source, int sourceLength, char* destination, unsigned long* destinationLength);

// The body with its header; empty when it could not be packed.
std::string packText(std::string_view text);
// The same, larger: receivers refuse texts that shrank to less than a thirtieth.
std::string packTextLoosely(std::string_view text);
// The text alone behind its length.
std::string frameText(std::string_view text);

// The number in a header; below 0 when it is negative.
long readPackedLength(std::string_view header);
// Unpacks what follows a header, up to 30 times its size. False when it is damaged or larger.
bool unpackText(std::string_view packed, std::string& text);
