#include "base/md5.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <cstring>

namespace base {
namespace {

using State = std::array<uint32_t, 4>;

constexpr int rotations[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

const std::array<uint32_t, 64>& sines() {
    static const auto table = [] {
        std::array<uint32_t, 64> values;
        for (int i = 0; i < 64; ++i) values[i] = uint32_t(std::fabs(std::sin(i + 1.0)) * 4294967296.0);
        return values;
    }();
    return table;
}

void addBlock(State& state, const char* block) {
    uint32_t words[16];
    std::memcpy(words, block, sizeof words);  // little-endian, as all our targets are
    auto [a, b, c, d] = state;
    for (int i = 0; i < 64; ++i) {
        uint32_t mixed;
        int word;
        switch (i / 16) {
            case 0:
                mixed = (b & c) | (~b & d), word = i;
                break;
            case 1:
                mixed = (d & b) | (~d & c), word = (5 * i + 1) % 16;
                break;
            case 2:
                mixed = b ^ c ^ d, word = (3 * i + 5) % 16;
                break;
            default:
                mixed = c ^ (b | ~d), word = 7 * i % 16;
        }
        const uint32_t sum = a + mixed + sines()[i] + words[word];
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, rotations[i / 16][i % 4]);
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

}  // namespace

std::string md5(std::string_view text) {
    std::string padded(text);
    padded += char(0x80);
    padded.resize((padded.size() + 8 + 63) / 64 * 64 - 8);
    const uint64_t bits = uint64_t(text.size()) * 8;
    padded.append(reinterpret_cast<const char*>(&bits), sizeof bits);

    State state = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    for (size_t at = 0; at < padded.size(); at += 64) addBlock(state, padded.data() + at);

    std::string digest;
    for (const uint32_t word : state)
        for (int shift = 0; shift < 32; shift += 8) {
            digest += "0123456789abcdef"[word >> (shift + 4) & 15];
            digest += "0123456789abcdef"[word >> shift & 15];
        }
    return digest;
}

}  // namespace base
