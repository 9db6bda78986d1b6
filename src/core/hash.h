#pragma once
#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>

namespace qd {

// Hashes of values. They place keys in tables and are never stored or sent.

constexpr uint32_t hashCombine(uint32_t seed, uint32_t hash) {
    return seed ^ (hash + 0x9E3779B9u + (seed << 6) + (seed >> 2));
}

uint32_t hashBytes(const void* bytes, size_t size);  // MurmurHash2

template <class T>
uint32_t hashOf(T value) {
    if constexpr (std::is_same_v<T, std::string_view>) {
        return hashBytes(value.data(), value.size());
    } else if constexpr (std::is_floating_point_v<T>) {
        return value == 0 ? 0 : hashBytes(&value, sizeof value);  // 0 and -0 are equal
    } else if constexpr (std::is_pointer_v<T>) {
        return static_cast<uint32_t>(reinterpret_cast<uintptr_t>(value));
    } else {
        return static_cast<uint32_t>(value);
    }
}

}  // namespace qd
