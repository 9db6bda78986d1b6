#include "wire/packing.h"

#include <zlib.h>

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>

#include "base/log.h"

namespace {

constexpr size_t mostGrowth = 30;  // of a text over its packed form

uint64_t packingKey = 0;  // its bytes in the order of the letters

// Mixes each byte with the key's letter of the same place; done twice, it is undone.
void mix(const char* from, char* to, size_t size) {
    size_t i = 0;
    for (; i + 8 <= size; i += 8) {
        uint64_t eight;
        std::memcpy(&eight, from + i, 8);
        eight ^= packingKey;
        std::memcpy(to + i, &eight, 8);
    }
    char key[8];
    std::memcpy(key, &packingKey, 8);
    for (; i < size; ++i) to[i] = char(from[i] ^ key[i & 7]);
}

std::string header(size_t length) {
    char digits[32];
    std::snprintf(digits, sizeof digits, "%08ld", long(length));
    return digits;
}

}  // namespace

bool setPackingKey(std::string_view key) {
    const bool isKey = key.size() == 8 && std::ranges::all_of(key, [](char c) { return c >= 'A' && c <= 'Z'; });
    if (isKey)
        std::memcpy(&packingKey, key.data(), 8);
    else
        base::logError("the packing key must be eight capital letters");
    return isKey;
}

int zr7kencrypt(const char* source, int sourceLength, char* destination, unsigned long* destinationLength) {
    if (!source || !destination) return -1;
    auto* packed = reinterpret_cast<Bytef*>(destination);
    if (compress(packed, destinationLength, reinterpret_cast<const Bytef*>(source), sourceLength) != Z_OK) return -1;
    mix(destination, destination, *destinationLength);
    return 0;
}

int zr7kdecrypt(const char* source, int sourceLength, char* destination, unsigned long* destinationLength) {
    if (!source || !destination || sourceLength < 0) return -1;
    const auto stream = std::make_unique_for_overwrite<char[]>(sourceLength);
    mix(source, stream.get(), sourceLength);
    const int result = uncompress(reinterpret_cast<Bytef*>(destination), destinationLength,
                                  reinterpret_cast<const Bytef*>(stream.get()), sourceLength);
    return result == Z_OK ? 0 : -1;
}

std::string packText(std::string_view text) {
    unsigned long length = std::min<unsigned long>(10 * text.size(), compressBound(text.size()));
    if (length == 0) return {};
    std::string body(packedHeaderSize + length, '\0');
    if (zr7kencrypt(text.data(), int(text.size()), body.data() + packedHeaderSize, &length)) return {};
    body.resize(packedHeaderSize + length);
    body.replace(0, packedHeaderSize, header(length));
    return body;
}

std::string packTextLoosely(std::string_view text) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, MAX_WBITS, MAX_MEM_LEVEL, Z_HUFFMAN_ONLY) != Z_OK)
        return {};
    std::string packed(deflateBound(&stream, text.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    stream.avail_in = text.size();
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = packed.size();
    const bool isWhole = deflate(&stream, Z_FINISH) == Z_STREAM_END;
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    mix(packed.data(), packed.data(), packed.size());
    return isWhole ? header(packed.size()) + packed : "";
}

std::string frameText(std::string_view text) { return header(text.size()).append(text); }

long readPackedLength(std::string_view header) {
    return std::strtol(std::string(header.substr(0, packedHeaderSize)).c_str(), nullptr, 10);
}

bool unpackText(std::string_view packed, std::string& text) {
    unsigned long length = mostGrowth * packed.size();
    const auto buffer = std::make_unique_for_overwrite<char[]>(length);
    if (zr7kdecrypt(packed.data(), int(packed.size()), buffer.get(), &length)) return false;
    text.assign(buffer.get(), length);
    return true;
}
