#pragma once
#include <cmath>
#include <string>

#include "core/value.h"

namespace qd {

// One named flag or number of a fighter, weapon, bullet or attack. They live in attribute records
// (AttributeRecord.h), which is also where to look first.
//
// The cycle of a fighter: reset all (the present values become the old ones), set the bases, let equipment and
// effects add to the parts, then read the values.

inline bool isNearlyEqual(float a, float b) { return std::fabs(a - b) < 1e-5f; }

// A flag or counter that remembers its value from before the last reset.
template <class T>
class SimpleAttribute {
 public:
    SimpleAttribute(T value = {}) : value_(value) {}

    static const char* type();
    static value_t valueType();

    T value() const { return value_; }
    T oldValue() const { return old_value; }
    void setValue(T value) { value_ = value; }
    void reset();
    bool isChanged() const { return has_old && !isSame(old_value, value_); }
    bool isEqualTo(const SimpleAttribute& other) const { return isSame(value_, other.value_); }
    uint32_t hash() const;

 private:
    static bool isSame(T a, T b) {
        if constexpr (std::is_same_v<T, float>) return isNearlyEqual(a, b);
        return a == b;
    }

    T value_;
    bool has_old = false;
    T old_value{};
};

// A stretch of numbers from which every read draws anew.
struct RandomRangeTag {};
template <class Tag>
struct RangeValueTmpl {
    float low = 0;
    float high = 0;
    float last = 0;  // drawn most recently

    float getValue();
    RangeValueTmpl operator+(const RangeValueTmpl& r) const { return {low + r.low, high + r.high, last + r.last}; }
    RangeValueTmpl operator+(float x) const { return {low + x, high + x, last + x}; }
    RangeValueTmpl operator*(float x) const { return {low * x, high * x, last * x}; }
    bool isEqualTo(const RangeValueTmpl& r) const { return isNearlyEqual(low, r.low) && isNearlyEqual(high, r.high); }
    std::string toString() const;  // "[10, 20 | 13.5]"
};
using RandomRange = RangeValueTmpl<RandomRangeTag>;

// value = (((base + base_add) × (1 + base_per) + base_delta) × (1 + per) + delta) × final_percent
template <class Number>
struct NumericAttributeParts {
    Number base{};
    Number base_add{};
    float base_per = 0;
    float base_delta = 0;
    float per = 0;
    float delta = 0;
    float final_percent = 1;

    Number compute() const {
        return (((base + base_add) * (base_per + 1) + base_delta) * (per + 1) + delta) * final_percent;
    }
};
using NumericAttributeData = NumericAttributeParts<float>;

enum class AttributePart { Base, BaseAdd, BasePer, BaseDelta, Per, Delta, FinalPercent };

struct BaseTag {
    static float round(float x) { return x; }
};
struct FloorTag {
    static float round(float x) { return std::floor(x); }
};
struct CeilTag {
    static float round(float x) { return std::ceil(x); }
};
struct RoundTag {
    static float round(float x) { return std::round(x); }  // halves away from zero
};

// A number that equipment, genes and effects modify. The parts may be written directly; then set `dirty`.
template <class Tag, class Number>
class NumericAttributeTmpl : public NumericAttributeParts<Number> {
 public:
    using Parts = NumericAttributeParts<Number>;

    bool dirty = false;  // a part was written since the value was computed

    NumericAttributeTmpl(Number value = {}) { init(value); }
    void init(Number value);

    static const char* type();
    static value_t valueType();

    float value();            // a random range draws
    float oldValue() const;   // from before the last reset
    const Number& current();  // unrounded; of a random range, both ends
    void setBaseValue(Number value);
    void addBaseValue(Number amount);            // to base_add
    void add(AttributePart part, float amount);  // to both ends, where the part is a range
    void set(AttributePart part, float value);
    void reset();
    bool isChanged();
    uint32_t hash() const;
    std::string dumpString() const;

    static bool isEqual(const Parts& a, const Parts& b);

 private:
    Number cache{};
    bool has_old = false;
    Number old_value{};
};

// The cell that holds an attribute: `cell->value()`, `cell->base_delta += 5`.
template <class A, value_t Kind>
struct AttrValueTmpl : BaseValue, A {
    using Attribute = A;
    static constexpr value_t kindOfCell = Kind;

    static AttrValueTmpl* createValue(const A& attribute = {}) {
        auto* cell = DataPool<AttrValueTmpl>::getInstance()->acquire();
        cell->copyFrom(attribute);
        cell->changed = cell->owned = false;
        return cell;
    }
    void copyFrom(const A& attribute) { A::operator=(attribute); }
    void assign(AttrValueTmpl* other) { this->setBaseValue(other->value()); }

    static AttrValueTmpl* create() { return new AttrValueTmpl; }
    static void destroy(AttrValueTmpl* cell) { delete cell; }

 private:
    AttrValueTmpl() : BaseValue(Kind) {}
};

// The data tables tell the kind of an attribute by these names.
using BoolAttrValue = AttrValueTmpl<SimpleAttribute<bool>, value_t::BoolAttribute>;
using IntAttrValue = AttrValueTmpl<SimpleAttribute<int>, value_t::IntAttribute>;
using FloatAttrValue = AttrValueTmpl<SimpleAttribute<float>, value_t::FloatAttribute>;
using NumericAttrValue = AttrValueTmpl<NumericAttributeTmpl<BaseTag, float>, value_t::NumericAttribute>;
using FloorAttrValue = AttrValueTmpl<NumericAttributeTmpl<FloorTag, float>, value_t::FloorAttribute>;
using CeilAttrValue = AttrValueTmpl<NumericAttributeTmpl<CeilTag, float>, value_t::CeilAttribute>;
using RoundAttrValue = AttrValueTmpl<NumericAttributeTmpl<RoundTag, float>, value_t::RoundAttribute>;
using RandomRangeAttrValue = AttrValueTmpl<NumericAttributeTmpl<BaseTag, RandomRange>, value_t::RandomRangeAttribute>;

// For cells found by name, as GameObject::get(name) answers them. A null cell reads as 0 and ignores writes.

// The cell itself if it is of that kind, else null: `if (auto* damage = attributeAs<RandomRangeAttrValue>(cell))`.
template <class Cell>
Cell* attributeAs(BaseValue* cell) {
    return cell && cell->kind == Cell::kindOfCell ? static_cast<Cell*>(cell) : nullptr;
}

float attributeNumber(BaseValue* cell);  // the present value; flags give 0 or 1, a random range draws
bool attributeFlag(const BaseValue* cell);
void setAttributeFlag(BaseValue* cell, bool on);
void addToAttribute(BaseValue* cell, AttributePart part, float amount);  // numeric kinds only
void setAttributePart(BaseValue* cell, AttributePart part, float value);

// Every field, old value included; the cells must be of one kind.
void copyAttribute(BaseValue* to, const BaseValue* from);
void resetAttribute(BaseValue* cell);

}  // namespace qd
