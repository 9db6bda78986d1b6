#pragma once
#include <cmath>
#include <string>

#include "core/hash.h"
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
    SimpleAttribute(T value = {}) : current(value) {}

    static constexpr const char* type() {
        if (std::is_same_v<T, bool>) return "BoolSimpleAttribute";
        return std::is_same_v<T, int> ? "IntSimpleAttribute" : "FloatSimpleAttribute";
    }

    T value() const { return current; }
    T oldValue() const { return old_value; }
    void setValue(T value) { current = value; }
    void reset() { *this = SimpleAttribute(T{}, current); }
    bool isChanged() const { return has_old && !isSame(old_value, current); }
    bool isEqualTo(const SimpleAttribute& other) const { return isSame(current, other.current); }
    uint32_t hash() const { return hashCombine(0, hashOf(current)); }

 private:
    SimpleAttribute(T value, T old) : current(value), has_old(true), old_value(old) {}
    static bool isSame(T a, T b) {
        if constexpr (std::is_same_v<T, float>) return isNearlyEqual(a, b);
        return a == b;
    }

    T current;
    bool has_old = false;
    T old_value{};
};

// A stretch of numbers from which every read draws anew.
struct RandomRange {
    float low = 0;
    float high = 0;
    float last = 0;  // drawn most recently

    float getValue();
    RandomRange operator+(const RandomRange& r) const { return {low + r.low, high + r.high, last + r.last}; }
    RandomRange operator+(float x) const { return {low + x, high + x, last + x}; }
    RandomRange operator*(float x) const { return {low * x, high * x, last * x}; }
    std::string toString() const;  // "[10, 20 | 13.5]"
};
inline bool isNearlyEqual(const RandomRange& a, const RandomRange& b) {
    return isNearlyEqual(a.low, b.low) && isNearlyEqual(a.high, b.high);
}

// value = (((base + base_add) × (1 + base_per) + base_delta) × (1 + per) + delta) × final_percent
template <class Number>
struct NumericAttributeData {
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
    bool isEqualTo(const NumericAttributeData& other) const;
    uint32_t hash() const;
    std::string toString() const;  // "base=100, base_add=0, …"
};

enum class AttributePart { Base, BaseAdd, BasePer, BaseDelta, Per, Delta, FinalPercent };

struct BaseTag {
    static constexpr const char* type = "NumericAttribute";
    static float round(float x) { return x; }
};
struct FloorTag {
    static constexpr const char* type = "FloorAttribute";
    static float round(float x) { return std::floor(x); }
};
struct CeilTag {
    static constexpr const char* type = "CeilAttribute";
    static float round(float x) { return std::ceil(x); }
};
struct RoundTag {
    static constexpr const char* type = "RoundAttribute";
    static float round(float x) { return std::round(x); }  // halves away from zero
};

// A number that equipment, genes and effects modify. The parts may be written directly; then set `dirty`.
template <class Tag, class Number>
class NumericAttributeTmpl : public NumericAttributeData<Number> {
 public:
    using Parts = NumericAttributeData<Number>;
    static constexpr bool isRange = std::is_same_v<Number, RandomRange>;

    bool dirty = false;  // a part was written since the value was computed

    NumericAttributeTmpl(Number value = {}) : Parts{.base = value}, cache(value) {}

    static constexpr const char* type() { return isRange ? "RandomRangeAttribute" : Tag::type; }

    // A random range draws at every read.
    float value() {
        refresh();
        if constexpr (isRange)
            return cache.getValue();
        else
            return Tag::round(cache);
    }
    // What value() rounds, or draws from.
    const Number& current() {
        refresh();
        return cache;
    }
    // From before the last reset.
    Number oldValue() const {
        if constexpr (isRange)
            return old_value;
        else
            return Tag::round(old_value);
    }

    void setBaseValue(Number value) {
        this->base = value;
        dirty = true;
    }
    void addBaseValue(Number amount) {  // adds to base_add
        this->base_add = this->base_add + amount;
        dirty = true;
    }
    // Where the part is a range, both ends are changed.
    void add(AttributePart part, float amount) {
        change(part, [amount](auto& number) { number = number + amount; });
    }
    void set(AttributePart part, float value) {
        change(part, [value]<class T>(T& number) { number = T{} + value; });
    }

    void reset() {
        value();
        old_value = cache;
        has_old = true;
        static_cast<Parts&>(*this) = {};
        dirty = true;
    }
    bool isChanged() {
        if (!has_old) return false;
        value();
        return !isNearlyEqual(old_value, cache);
    }

    std::string dumpString() const { return std::string("<") + type() + ": " + this->toString() + ">"; }

 private:
    void refresh() {
        if (!dirty) return;
        dirty = false;
        cache = this->compute();
    }

    void change(AttributePart part, auto change) {
        switch (part) {
            case AttributePart::Base:
                change(this->base);
                break;
            case AttributePart::BaseAdd:
                change(this->base_add);
                break;
            case AttributePart::BasePer:
                change(this->base_per);
                break;
            case AttributePart::BaseDelta:
                change(this->base_delta);
                break;
            case AttributePart::Per:
                change(this->per);
                break;
            case AttributePart::Delta:
                change(this->delta);
                break;
            case AttributePart::FinalPercent:
                change(this->final_percent);
                break;
        }
        dirty = true;
    }

    Number cache;
    bool has_old = false;
    Number old_value{};
};

// The cell that holds an attribute: `cell->value()`, `cell->setBaseValue(5)`.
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
    void copyFrom(const A& attribute) { A::operator=(attribute); }  // every field, the old value included
    // Builds on the other's present value; what was added to this one stays.
    void assign(AttrValueTmpl* other)
        requires(Kind == value_t::NumericAttribute)
    {
        this->setBaseValue(other->value());
    }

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
bool attributeFlag(BaseValue* cell);
void setAttributeFlag(BaseValue* cell, bool on);
void addToAttribute(BaseValue* cell, AttributePart part, float amount);  // numeric kinds only
void setAttributePart(BaseValue* cell, AttributePart part, float value);

// Every field, old value included; the cells must be of one kind.
void copyAttribute(BaseValue* to, const BaseValue* from);
void resetAttribute(BaseValue* cell);

}  // namespace qd
