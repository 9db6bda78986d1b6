/*
 * Fills the marks of a text with arguments, and holds small helpers for hex digits and ratios.
 * format goes through the text once: readMark recognises a mark at a percent sign, fits checks the
 * kind of the next argument, and filled writes it. What is no known mark is copied as it stands.
 */
#include "base/text.h"

#include <algorithm>
#include <cstdio>
#include <string_view>

namespace base {
namespace {

struct Mark {
    size_t length = 0;  // 0: not a mark we know
    char kind = 0;      // d, s, f or %
    int places = 6;     // of a fraction
    int digits = 0;     // at least
};

Mark readMark(std::string_view text) {
    for (const std::string_view whole : {"%d", "%i", "%u", "%lld", "%llu"}) {
        if (text.starts_with(whole)) return {whole.size(), 'd'};
    }
    // The width of two pads with a zero, 7 to "07"; the marks above have a width of 0, which pads
    // nothing.
    if (text.starts_with("%02d")) return {4, 'd', 0, 2};
    if (text.starts_with("%s")) return {2, 's'};
    if (text.starts_with("%%")) return {2, '%'};
    if (text.starts_with("%f")) return {2, 'f'};
    // One digit of places, so "%.2f" is a mark and "%.12f" stays text.
    if (text.size() >= 4 && text[1] == '.' && text[2] >= '0' && text[2] <= '9' && text[3] == 'f') {
        return {4, 'f', text[2] - '0'};
    }
    if (text.size() >= 5 && text.starts_with("%0.") && text[3] >= '0' && text[3] <= '9' && text[4] == 'f') {
        return {5, 'f', text[3] - '0'};
    }
    return {};
}

bool isNumber(const Value& value) { return value.kind() == Value::integer || value.kind() == Value::real; }

bool fits(char kind, const Value& value) {
    // Text fits %s alone: "5" is refused for %d, though it could be converted.
    if (kind == 's') return isNumber(value) || value.kind() == Value::text || value.kind() == Value::boolean;
    return isNumber(value);
}

std::string filled(const Mark& mark, const Value& value) {
    if (mark.kind == 's') return value.asText();
    // Room for the longest case: the largest double has 309 digits before the point, and sign,
    // point and nine places bring it to 320.
    char digits[400];
    if (mark.kind == 'd') {
        std::snprintf(digits, sizeof digits, "%0*lld", mark.digits, static_cast<long long>(value.asInt64()));
        return digits;
    }
    const double number = value.asDouble();
    std::snprintf(digits, sizeof digits, "%.*f", mark.places, number);
    return digits;
}

}  // namespace

std::string format(Str text, const std::vector<Value>& arguments) {
    std::string result;
    result.reserve(text.size() + 16);
    size_t next = 0;
    for (size_t i = 0; i < text.size();) {
        const Mark mark = text[i] == '%' ? readMark(std::string_view(text).substr(i)) : Mark{};
        if (mark.length == 0) {
            result += text[i++];
            continue;
        }
        if (mark.kind == '%') {
            result += '%';
        } else if (next < arguments.size() && fits(mark.kind, arguments[next])) {
            result += filled(mark, arguments[next++]);
        } else {
            result.append(text, i, mark.length);
            // Counted although unused, so later marks keep their arguments: "%d %s" with "x" and
            // "y" gives "%d y".
            ++next;
        }
        i += mark.length;
    }
    return result;
}

std::string inHex(std::span<const unsigned char> bytes) {
    std::string text;
    for (const unsigned char byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
    return text;
}

double ratio(double a, double b) { return b > 0 ? a / b : 0; }

double percentOf(double a, double b) { return std::clamp(ratio(a, b) * 100, 0.0, 100.0); }

}  // namespace base
