#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string_view>
#include <variant>
#include <vector>

#include "base/object.h"

namespace base {

class Value;
using ValueList = std::vector<Value>;
using ValueMap = std::map<std::string, Value, std::less<>>;

// A piece of data from a file or a script. Converts leniently between number, text and bool;
// null gives 0, false and "". Copying is cheap: contents are shared and never change.
class Value {
 public:
    enum Kind { null, boolean, integer, real, text, list, map };

    Value() = default;
    Value(bool value) : data(value) {}
    Value(int value) : data(int64_t{value}) {}
    Value(int64_t value) : data(value) {}
    Value(double value) : data(value) {}
    Value(const char* value) : Value(std::string(value)) {}
    Value(Str value);
    Value(ValueList value);
    Value(ValueMap value);

    Kind kind() const { return static_cast<Kind>(data.index()); }
    bool isNull() const { return kind() == null; }
    bool asBool() const;
    int asInt() const;  // beyond its range: the nearest
    int64_t asInt64() const;
    float asFloat() const { return static_cast<float>(asDouble()); }
    double asDouble() const;
    std::string asText() const;
    const ValueList& asList() const;                      // empty when it is none
    const ValueMap& asMap() const;                        // empty when it is none
    const Value& operator[](std::string_view key) const;  // null when absent

 private:
    std::variant<std::monostate, bool, int64_t, double, std::shared_ptr<const std::string>,
                 std::shared_ptr<const ValueList>, std::shared_ptr<const ValueMap>>
        data;
};

struct XmlHandler : Interface {
    virtual void startElement(const char* name, const char** attributes) = 0;  // name, value, …, null
    virtual void endElement(const char* name) = 0;
    virtual void textHandler(const char* text, int length) = 0;
};

// Reads mark-up in order. Text outside elements counts too, and blanks are kept.
bool parseXml(std::string_view markup, XmlHandler& handler);  // false: not well formed

}  // namespace base
