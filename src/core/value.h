#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/DataPool.h"
#include "core/RefObject.h"

namespace qd {

// What a value cell holds. Data files and saved checks use the numbers.
enum class value_t : uint8_t {
    None = 0,
    Bool = 1,
    Int = 2,
    Long = 3,
    Float = 4,
    Double = 5,
    String = 6,
    BoolAttribute = 11,
    IntAttribute = 12,
    FloatAttribute = 13,
    NumericAttribute = 14,
    FloorAttribute = 15,
    CeilAttribute = 16,
    RoundAttribute = 17,
    RandomRangeAttribute = 18,
    Array = 19,
    Dict = 20,
    Pointer = 21,
};

// The head of every value cell. Cells are made by the factories below and given back with DestroyValue().
struct BaseValue {
    value_t kind;
    bool changed = false;  // overwritten in place since it was adopted
    bool shared = false;   // the content lives in a counted holder
    bool owned = false;    // adopted by an AnyValue or an attribute record

    explicit BaseValue(value_t kind, bool shared = false) : kind(kind), shared(shared) {}
};

BaseValue* CloneValue(const BaseValue* cell);  // a copied text, array or dictionary shares its holder
void DestroyValue(BaseValue* cell);
uint32_t HashingValue(const BaseValue* cell);
bool IsEqualValue(const BaseValue* a, const BaseValue* b);  // floats within 1e-5; arrays and dictionaries by identity

// A pooled cell with a plain value in it.
template <class T, value_t Kind>
struct PrimitiveValueTmpl : BaseValue {
    using Content = T;
    static constexpr value_t kindOfCell = Kind;

    T value{};

    static PrimitiveValueTmpl* createValue(T value) {
        auto* cell = DataPool<PrimitiveValueTmpl>::getInstance()->acquire();
        cell->value = value;
        cell->changed = cell->owned = false;
        return cell;
    }

    static PrimitiveValueTmpl* create() { return new PrimitiveValueTmpl; }
    static void destroy(PrimitiveValueTmpl* cell) { delete cell; }

 private:
    PrimitiveValueTmpl() : BaseValue(Kind) {}
};

using BoolCell = PrimitiveValueTmpl<bool, value_t::Bool>;
using IntCell = PrimitiveValueTmpl<int, value_t::Int>;
using LongCell = PrimitiveValueTmpl<long long, value_t::Long>;
using FloatCell = PrimitiveValueTmpl<float, value_t::Float>;
using DoubleCell = PrimitiveValueTmpl<double, value_t::Double>;
using PointerCell = PrimitiveValueTmpl<void*, value_t::Pointer>;

class AnyValue;

// A cell whose content lives in a holder that all copies share.
template <class T, value_t Kind>
struct SharedValueTmpl : BaseValue {
    static constexpr value_t kindOfCell = Kind;

    struct ValueHolder : RefObject {
        T content;
        explicit ValueHolder(T content) : content(std::move(content)) {}
    };

    Ref<ValueHolder> holder;

    explicit SharedValueTmpl(T content)
        : BaseValue(Kind, true), holder(Ref<ValueHolder>::adopt(new ValueHolder(std::move(content)))) {}
};

// A text that never changes.
struct PriStringValue : SharedValueTmpl<std::string, value_t::String> {
    uint32_t hash;

    static PriStringValue* createValue(std::string text = {});
    static AnyValue create(std::string text = {});
    PriStringValue* clone() const { return new PriStringValue(*this); }
    static void destroyValue(PriStringValue* cell) { delete cell; }

 private:
    explicit PriStringValue(std::string text);
};

using AnyVector = std::vector<AnyValue>;
using AnyMap = std::unordered_map<std::string, AnyValue>;

struct PriAnyArray : SharedValueTmpl<AnyVector, value_t::Array> {
    static PriAnyArray* createValue();
    static PriAnyArray* createValue(const AnyVector& items);
    static AnyValue create();
    static AnyValue create(const AnyVector& items);
    PriAnyArray* clone() const;
    static void destroyValue(PriAnyArray* cell);

    void insert(unsigned position, const AnyValue& value);
    void insert(unsigned position, const AnyVector& values);
    void erase(unsigned first, unsigned last);  // both included
    unsigned erase(const AnyValue& value);      // every equal element; gives their number
    void forEach(const std::function<bool(unsigned, const AnyValue&)>& visit) const;  // until it answers true

 private:
    using SharedValueTmpl::SharedValueTmpl;
};

struct PriAnyDict : SharedValueTmpl<AnyMap, value_t::Dict> {
    static PriAnyDict* createValue();
    static PriAnyDict* createValue(const AnyMap& entries);
    static AnyValue create();
    static AnyValue create(const AnyMap& entries);
    PriAnyDict* clone() const;
    static void destroyValue(PriAnyDict* cell);

    const AnyValue& at(const std::string& key) const;  // AnyValue::Null when missing
    const AnyValue& operator[](const std::string& key) const { return at(key); }
    AnyValue& insert(const std::string& key, const AnyValue& value);
    unsigned erase(const std::string& key);
    unsigned erase(const AnyValue& value);
    void forEach(const std::function<bool(const std::string&, const AnyValue&)>& visit) const;  // until it answers true

 private:
    using SharedValueTmpl::SharedValueTmpl;
};

}  // namespace qd
