/*
 * Hashes a run of bytes, four at a time, then the rest, then a final mixing.
 */
#include "core/hash.h"

namespace qd {

uint32_t hashBytes(const void* bytes, size_t size) {
    constexpr uint32_t multiplier = 0x5BD1E995;
    const auto* data = static_cast<const unsigned char*>(bytes);
    uint32_t hash = 0xC70F6907u ^ static_cast<uint32_t>(size);
    for (; size >= 4; data += 4, size -= 4) {
        uint32_t part;
        // Copied, because data may not be aligned for a uint32_t.
        std::memcpy(&part, data, 4);
        part *= multiplier;
        part ^= part >> 24;
        part *= multiplier;
        hash = hash * multiplier ^ part;
    }
    // The last one to three bytes go in with the lowest first.
    for (size_t i = 0; i < size; ++i) hash ^= uint32_t{data[i]} << (8 * i);
    if (size) hash *= multiplier;
    hash ^= hash >> 13;
    hash *= multiplier;
    return hash ^ hash >> 15;
}

}  // namespace qd
