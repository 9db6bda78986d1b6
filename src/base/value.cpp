/*
 * Converts a Value from the kind it holds to the kind asked for, without reporting failure: what
 * cannot be converted gives 0, false, "" or an empty container. The kind is the index within the
 * variant, so the enum and the variant's types must keep the same order. Texts, lists and maps lie
 * behind shared pointers to const, so references to them last as long as some Value shares the
 * contents.
 */
#include "base/value.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace base {
namespace {

int64_t toInteger(double value) {
    if (std::isnan(value)) return 0;
    // The constant is 2 to the 63rd, one more than the type can hold; a cast from there on would
    // be undefined. Within the range the cast drops the fraction, -2.7 to -2.
    if (value >= 9.2233720368547758e18) return std::numeric_limits<int64_t>::max();
    if (value <= -9.2233720368547758e18) return std::numeric_limits<int64_t>::min();
    return static_cast<int64_t>(value);
}

std::string shortest(double value) {
    char digits[64];
    // The fewest digits that read back as the same number, such as 0.1, whatever the locale.
    const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    return std::string(digits, end);
}

}  // namespace

Value::Value(Str value) : data(std::make_shared<const std::string>(value)) {}
Value::Value(ValueList value) : data(std::make_shared<const ValueList>(std::move(value))) {}
Value::Value(ValueMap value) : data(std::make_shared<const ValueMap>(std::move(value))) {}

bool Value::asBool() const {
    switch (kind()) {
        case boolean:
            return std::get<bool>(data);
        case integer:
            return std::get<int64_t>(data) != 0;
        case real:
            return std::get<double>(data) != 0;
        case text: {
            const std::string& word = *std::get<std::shared_ptr<const std::string>>(data);
            // Just these spellings are false; "0.0" and "False" count as true.
            return !word.empty() && word != "0" && word != "false";
        }
        default:
            return false;
    }
}

int Value::asInt() const {
    return static_cast<int>(
        std::clamp<int64_t>(asInt64(), std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

int64_t Value::asInt64() const {
    switch (kind()) {
        case boolean:
            return std::get<bool>(data);
        case integer:
            return std::get<int64_t>(data);
        case real:
            return toInteger(std::get<double>(data));
        case text: {
            const std::string& word = *std::get<std::shared_ptr<const std::string>>(data);
            int64_t whole = 0;
            // A text that is a whole number throughout stays exact, even where a double would
            // round it. The rest goes through asDouble: "12.7" and "12px" give 12, and a whole
            // number too large for 64 bits ends at the limit.
            const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), whole);
            const bool fraction = error == std::errc() && end != word.data() + word.size();
            return error == std::errc() && !fraction ? whole : toInteger(asDouble());
        }
        default:
            return 0;
    }
}

double Value::asDouble() const {
    switch (kind()) {
        case boolean:
            return std::get<bool>(data);
        case integer:
            return static_cast<double>(std::get<int64_t>(data));
        case real:
            return std::get<double>(data);
        case text: {
            const std::string& word = *std::get<std::shared_ptr<const std::string>>(data);
            double value = 0;  // as from_chars reads it, in every locale
            // Leaves the 0 in place when nothing can be read, as with a leading blank or plus
            // sign.
            std::from_chars(word.data(), word.data() + word.size(), value);
            return value;
        }
        default:
            return 0;
    }
}

std::string Value::asText() const {
    switch (kind()) {
        case boolean:
            return std::get<bool>(data) ? "true" : "false";
        case integer:
            return std::to_string(std::get<int64_t>(data));
        case real:
            return shortest(std::get<double>(data));
        case text:
            return *std::get<std::shared_ptr<const std::string>>(data);
        default:
            return "";
    }
}

const ValueList& Value::asList() const {
    static const ValueList none;
    return kind() == list ? *std::get<std::shared_ptr<const ValueList>>(data) : none;
}

const ValueMap& Value::asMap() const {
    static const ValueMap none;
    return kind() == map ? *std::get<std::shared_ptr<const ValueMap>>(data) : none;
}

const Value& Value::operator[](std::string_view key) const {
    // Null, so lookups can be chained: in value["a"]["b"] a missing "a" gives null, whose map is
    // empty.
    static const Value absent;
    const ValueMap& entries = asMap();
    const auto found = entries.find(key);
    return found == entries.end() ? absent : found->second;
}

}  // namespace base
