#pragma once
#include <concepts>
#include <type_traits>

#include "core/log.h"
#include "core/value.h"

namespace qd {

// The core's variant value: a flag, a number, a text, an array, a dictionary, an untyped pointer, a copied
// attribute, or nothing. Copies are independent, but a copied array or dictionary is the same array or dictionary.
//
//     AnyValue count = 3;
//     effect->setVariable("ratio", 0.5);
//     if (param.valueType() == value_t::Double) heal(param.getDoubleValue());
class AnyValue {
 public:
    static const AnyValue Null;  // what a lookup answers when it finds nothing

    constexpr AnyValue() {
        if (!std::is_constant_evaluated() && isTracing()) TraceLog("AnyValue default ctor: this=%p", this);
    }
    AnyValue(BaseValue* cell);  // takes the cell over
    AnyValue(const AnyValue& other);
    AnyValue& operator=(const AnyValue& other);
    ~AnyValue() {
        if (isTracing()) TraceLog("AnyValue::~AnyValue(): this=%p", this);
        if (held) DestroyValue(held);
    }

    AnyValue(std::integral auto value) : AnyValue(createInteger(value)) {}
    AnyValue(float value) : AnyValue(FloatCell::createValue(value)) {}
    AnyValue(double value) : AnyValue(DoubleCell::createValue(value)) {}
    AnyValue(const char* text) : AnyValue(PriStringValue::createValue(text)) {}
    AnyValue(std::string text) : AnyValue(PriStringValue::createValue(std::move(text))) {}
    static AnyValue pointer(void* value) { return PointerCell::createValue(value); }  // owns nothing

    value_t valueType() const { return held ? held->kind : value_t::None; }
    bool isNull() const { return !held; }
    BaseValue* cell() const { return held; }

    // Numbers convert into each other; a value of any other kind reads as 0, false or the empty text.
    bool getBoolValue() const { return valueType() == value_t::Bool && as<BoolCell>().value; }
    int getIntValue() const;
    long long getLongValue() const;
    float getFloatValue() const { return static_cast<float>(getDoubleValue()); }
    double getDoubleValue() const;
    const std::string& getStringValue() const;

    void setIntValue(int value) { set<IntCell>(value); }
    void setDoubleValue(double value) { set<DoubleCell>(value); }

    uint32_t hash() const { return HashingValue(held); }
    bool isEqualTo(const AnyValue& other) const { return IsEqualValue(held, other.held); }

    unsigned size() const;  // of an array or dictionary, else 0

    // Arrays. On any other kind reading finds nothing and writing changes nothing.
    const AnyValue& at(unsigned index) const { return items().at(index); }
    AnyValue& at(unsigned index) { return items().at(index); }
    const AnyValue& operator[](std::integral auto index) const { return at(index); }
    AnyValue& operator[](std::integral auto index) { return at(index); }
    const AnyValue& front() const { return at(0); }
    AnyValue& front() { return at(0); }
    const AnyValue& back() const { return at(size() - 1); }
    AnyValue& back() { return at(size() - 1); }
    void pushBack(const AnyValue& value);
    void popBack();
    void insert(unsigned position, const AnyValue& value);
    void insert(unsigned position, const AnyVector& values);
    void erase(unsigned first, unsigned last);  // both included
    void forEach(std::function<bool(unsigned, const AnyValue&)> visit) const;

    // Dictionaries, likewise.
    const AnyValue& at(const std::string& key) const;  // Null when missing
    const AnyValue& operator[](const std::string& key) const { return at(key); }
    AnyValue& operator[](const std::string& key);  // an empty value is entered when missing
    const AnyValue& operator[](const char* key) const { return at(std::string(key)); }
    AnyValue& operator[](const char* key) { return (*this)[std::string(key)]; }
    AnyValue& insert(const std::string& key, const AnyValue& value);
    unsigned erase(const std::string& key);
    unsigned erase(const char* key) { return erase(std::string(key)); }
    void forEach(std::function<bool(const std::string&, const AnyValue&)> visit) const;

    // Either of the two: every element equal to the value; gives their number.
    unsigned erase(const AnyValue& value);

    // --- Kept for other callers ---
    void* getPtrValue() const { return valueType() == value_t::Pointer ? as<PointerCell>().value : nullptr; }
    void setBoolValue(bool value) { set<BoolCell>(value); }
    void setLongValue(long long value) { set<LongCell>(value); }
    void setFloatValue(float value) { set<FloatCell>(value); }

 protected:
    template <class Cell>
    Cell& as() const {
        return *static_cast<Cell*>(held);
    }

    template <class Cell>
    void set(typename Cell::Content value) {
        if (valueType() == Cell::kindOfCell) {
            as<Cell>().value = value;
            held->changed = true;
        } else {
            replace(Cell::createValue(value));
        }
    }

 private:
    // A bool stays one; up to 32 bits become an int, wider ones (object ids) a 64-bit integer.
    template <std::integral T>
    static BaseValue* createInteger(T value) {
        if constexpr (std::same_as<T, bool>) {
            return BoolCell::createValue(value);
        } else if constexpr (sizeof(T) <= sizeof(int)) {
            return IntCell::createValue(static_cast<int>(value));
        } else {
            return LongCell::createValue(static_cast<long long>(value));
        }
    }

    void adopt(BaseValue* cell);
    void replace(BaseValue* cell);
    AnyVector& items() const;
    AnyMap& entries() const;

    BaseValue* held = nullptr;
};

inline constinit const AnyValue AnyValue::Null{};

// A value that is an array: new and empty, or the one that another value holds.
class AnyArray : public AnyValue {
 public:
    AnyArray() : AnyValue(PriAnyArray::createValue()) {}
    explicit AnyArray(const AnyValue& value) : AnyValue(value) {}
};

// A value that is a dictionary: new and empty, or the one that another value holds.
class AnyDict : public AnyValue {
 public:
    AnyDict() : AnyValue(PriAnyDict::createValue()) {}
    explicit AnyDict(const AnyValue& value) : AnyValue(value) {}
};

// A value that is one number or flag.
template <class Cell>
class PrimitiveValueWrapper : public AnyValue {
 public:
    using Content = typename Cell::Content;

    PrimitiveValueWrapper(Content value = {}) : AnyValue(Cell::createValue(value)) {}
    explicit PrimitiveValueWrapper(const AnyValue& value) : AnyValue(value) {}

    bool isValid() const { return valueType() == Cell::kindOfCell; }
    Content getValue() const { return isValid() ? as<Cell>().value : Content{}; }
    void setValue(Content value) { set<Cell>(value); }
};

using BoolValue = PrimitiveValueWrapper<BoolCell>;
using IntValue = PrimitiveValueWrapper<IntCell>;
using LongValue = PrimitiveValueWrapper<LongCell>;
using FloatValue = PrimitiveValueWrapper<FloatCell>;
using DoubleValue = PrimitiveValueWrapper<DoubleCell>;

// A value that is a text.
class StringValue : public AnyValue {
 public:
    explicit StringValue(const char* text) : AnyValue(text) {}
    explicit StringValue(const AnyValue& value) : AnyValue(value) {}

    bool isValid() const { return valueType() == value_t::String; }
    const std::string& getValue() const { return getStringValue(); }
};

}  // namespace qd
