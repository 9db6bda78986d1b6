// Reading replies and writing requests. A reader never fails: what is missing or of another kind leaves the field as it
// was, or gives 0 where a message says so, and is noted for the reply's one log line.
#pragma once
#include <rapidjson/fwd.h>

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/event.h"  // Id
#include "core/fields.h"

#define REQUIRED(...) eachRequired(#__VA_ARGS__, __VA_ARGS__)
#define OPTIONAL(...) eachOptional(#__VA_ARGS__, __VA_ARGS__)

namespace qd {

class ServerMessage;

// What a balance became, as a reply told it. One that the reply left out must not be booked.
struct Balance {
    int64_t amount = 0;
    bool isTold = false;
};

// What a reader could not use of one reply.
struct ReplyFaults {
    std::string first;
    int count = 0;
    void add(const char* key, const char* what);
};

// A value of a reply that may be missing.
class In {
 public:
    In() = default;
    explicit In(const rapidjson::Value* value, ReplyFaults* faults = nullptr) : value(value), faults(faults) {}

    explicit operator bool() const { return value != nullptr; }  // the key is there, whatever it holds
    bool isObject() const;
    bool isArray() const;
    bool isNumber() const;
    In at(const char* key) const;

    // The value itself. to() answers false, and leaves the field, when the value is of another kind or doesn't fit.
    bool to(bool& field) const;
    bool to(int32_t& field) const;
    bool to(uint32_t& field) const;
    bool to(int64_t& field) const;
    bool to(uint64_t& field) const;
    bool to(std::string& field) const;
    bool isWhole() const;
    uint64_t whole() const;  // the bits of any whole number, else 0
    template <class T>
    T num() const {  // the low ones of those bits
        return static_cast<T>(whole());
    }
    double real() const;  // any number, else 0
    bool yes() const;     // only the literal true
    std::string text() const;
    Id id() const;  // of an object, from its text form

    // By key, into a field. A missing optional key leaves the field as it was; a missing required one gives 0 and is
    // noted.
    template <class K = int32_t, class T>
    bool optional(const char* key, T& field) const {  // of exactly this kind
        K read{};
        if (!take(key, read)) return false;
        field = static_cast<T>(read);
        return true;
    }
    template <class T>
    void required(const char* key, T& field) const {  // any whole number; the field's width cuts it
        field = static_cast<T>(must(key));
    }
    bool optionalText(const char* key, std::string& field) const { return take(key, field); }
    // The same for fields that are called like their keys: in.REQUIRED(level, reward.exp).
    template <class... T>
    void eachRequired(std::string_view names, T&... field) const {
        (required(std::string(nextFieldName(names)).c_str(), field), ...);
    }
    template <class... T>
    void eachOptional(std::string_view names, T&... field) const {
        (optionalOf(std::string(nextFieldName(names)).c_str(), field), ...);
    }
    void flagOrFalse(const char* key, bool& field) const { field = at(key).yes(); }
    void idOrZero(const char* key, Id& field) const { field = at(key).id(); }
    void optionalBalance(const char* key, Balance& field) const;

    // for (In item : in.items("goodsList")); nothing when it isn't an array.
    class Items;
    Items items() const;
    Items items(const char* key) const;
    // for (auto [name, item] : in.members("genes")), in the order of the text; nothing when it isn't an object.
    class Members;
    Members members() const;
    Members members(const char* key) const;

 private:
    void optionalOf(const char* key, auto& field) const {
        static_assert(!std::is_same_v<decltype(field), bool&>,
                      "a flag is no number: in.optional<bool>(\"flag\", flag)");
        optional(key, field);
    }
    void optionalOf(const char* key, std::string& field) const { take(key, field); }
    bool take(const char* key, auto& field) const {
        const In found = at(key);
        if (found.to(field)) return true;
        found.refuse(key);
        return false;
    }
    uint64_t must(const char* key) const;
    void refuse(const char* key) const;
    unsigned size() const;
    In item(unsigned index) const;
    std::pair<std::string, In> member(unsigned index) const;

    const rapidjson::Value* value = nullptr;
    ReplyFaults* faults = nullptr;
};

class In::Items {
 public:
    explicit Items(In list) : list(list), count(list.size()) {}
    struct Iterator {
        const In* list;
        unsigned index;
        In operator*() const { return list->item(index); }
        void operator++() { ++index; }
        bool operator!=(const Iterator& other) const { return index != other.index; }
    };
    Iterator begin() const { return {&list, 0}; }
    Iterator end() const { return {&list, count}; }
    unsigned size() const { return count; }

 private:
    In list;
    unsigned count;
};

class In::Members {
 public:
    explicit Members(In object) : object(object), count(object.size()) {}
    struct Iterator {
        const In* object;
        unsigned index;
        std::pair<std::string, In> operator*() const { return object->member(index); }
        void operator++() { ++index; }
        bool operator!=(const Iterator& other) const { return index != other.index; }
    };
    Iterator begin() const { return {&object, 0}; }
    Iterator end() const { return {&object, count}; }

 private:
    In object;
    unsigned count;
};

inline In::Items In::items() const { return Items(*this); }
inline In::Members In::members() const { return Members(*this); }

// A parsed text; what root() gives lives as long as this. A text that doesn't parse has an empty root.
class JsonText {
 public:
    explicit JsonText(const char* text);
    ~JsonText();
    In root();
    ReplyFaults faults;

 private:
    std::unique_ptr<rapidjson::Document> document;
};

// Names of members that are numbers; 0 when they don't begin with one.
int32_t leadingInt(const std::string& name);
float leadingReal(const std::string& name);

// One compact JSON object; keys stay in the order written and may repeat.
class Body {
 public:
    Body();
    ~Body();
    std::string text();  // once, at the end

    void put(const char* key, const auto& field) {
        name(key);
        value(field);
    }
    template <class... T>
    void fields(std::string_view names, const T&... field) {  // body.FIELDS(level, reward.exp)
        (put(std::string(nextFieldName(names)).c_str(), field), ...);
    }
    void id(const char* key, Id object);  // in text form; empty for 0
    void list(const char* key, const auto& fields) {
        arr(key, [&] {
            for (const auto& field : fields) value(field);
        });
    }
    void ids(const char* key, const std::vector<Id>& objects);

    void obj(const char* key, auto write) {
        name(key);
        item(write);
    }
    void arr(const char* key, auto write) {
        name(key);
        open('[');
        write();
        close(']');
    }
    void item(auto write) {  // an object inside an array
        open('{');
        write();
        close('}');
    }

    // What every request begins with: op and session; then the object that asks.
    void head(const ServerMessage& message);
    void envelope(const ServerMessage& message);

 private:
    void name(const char* key);
    void open(char bracket);
    void close(char bracket);
    void value(bool field);
    void value(int32_t field);  // 8 and 16 bits come here too
    void value(uint32_t field);
    void value(int64_t field);
    void value(uint64_t field);
    void value(double field);
    void value(const std::string& field);
    void value(const char* field);

    struct Writer;
    std::unique_ptr<Writer> writer;
};

}  // namespace qd
