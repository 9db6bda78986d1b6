/*
 * Holds one value of changing type in a cell that it reaches by pointer. Copies go through
 * CloneValue; a new cell enters by adopt, or by replace where an old one has to go. The getters
 * choose by the cell's type and give 0, an empty text or an empty container when it does not
 * match. The array and dictionary calls pass to the cell or work on its contents.
 */
#include "core/AnyValue.h"

#include <limits>

namespace qd {
namespace {

// What lies outside the whole number's range gives its nearest end, and no number gives 0.
template <class Whole>
Whole wholeNumber(double x) {
    if (x != x) return 0;
    // As a double, the largest long long rounds up to 2 to the 63rd, so the test must include
    // equality: casting that number would be undefined.
    if (x >= static_cast<double>(std::numeric_limits<Whole>::max())) return std::numeric_limits<Whole>::max();
    if (x <= static_cast<double>(std::numeric_limits<Whole>::min())) return std::numeric_limits<Whole>::min();
    return static_cast<Whole>(x);
}

}  // namespace

AnyValue::AnyValue(BaseValue* cell) {
    if (isTracing()) TraceLog("AnyValue::AnyValue(): this=%p, value=%p", this, cell);
    adopt(cell);
}

AnyValue::AnyValue(const AnyValue& other) {
    if (isTracing()) TraceLog("AnyValue copy ctor: this=%p, vh=%p", this, &other);
    adopt(CloneValue(other.held));
}

AnyValue& AnyValue::operator=(const AnyValue& rhs) {
    if (isTracing()) TraceLog("AnyValue::operator=(): this=%p, rhs=%p", this, &rhs);
    // Cloned before the old cell goes, as rhs may be an element of this value's own array.
    if (this != &rhs) replace(CloneValue(rhs.held));
    return *this;
}

// Null is taken too, with nothing to mark. A shared cell has its changed mark cleared but is not
// marked as owned.
void AnyValue::adopt(BaseValue* cell) {
    held = cell;
    if (!cell) return;
    cell->changed = false;
    if (!cell->shared) cell->owned = true;
}

void AnyValue::replace(BaseValue* cell) {
    BaseValue* old = held;
    // In place before the old cell is destroyed, so held does not point to a dying one. The cell
    // passed in must not be the one held, or DestroyValue would get a cell still in use.
    adopt(cell);
    DestroyValue(old);
}

int AnyValue::getIntValue() const {
    switch (valueType()) {
        case value_t::Int:
            return as<IntCell>().value;
        case value_t::Long:
            return static_cast<int>(as<LongCell>().value);
        default:
            // Reals lose their fraction, 2.9 to 2. A text gives 0, even "12", as getDoubleValue
            // does not parse.
            return wholeNumber<int>(getDoubleValue());
    }
}

long long AnyValue::getLongValue() const {
    switch (valueType()) {
        case value_t::Int:
            return as<IntCell>().value;
        case value_t::Long:
            // Taken directly, as beyond 2 to the 53rd a double cannot hold every whole number.
            return as<LongCell>().value;
        default:
            return wholeNumber<long long>(getDoubleValue());
    }
}

double AnyValue::getDoubleValue() const {
    switch (valueType()) {
        case value_t::Int:
            return as<IntCell>().value;
        case value_t::Long:
            return static_cast<double>(as<LongCell>().value);
        case value_t::Float:
            return as<FloatCell>().value;
        case value_t::Double:
            return as<DoubleCell>().value;
        default:
            return 0;
    }
}

const std::string& AnyValue::getStringValue() const {
    static const std::string none;
    return valueType() == value_t::String ? as<PriStringValue>().holder->content : none;
}

AnyVector& AnyValue::items() const {
    if (valueType() == value_t::Array) return as<PriAnyArray>().holder->content;
    // Shared by the values that are no array, and emptied at each such call: what is added to it
    // is lost, and a reference to it should not be kept.
    static AnyVector none;
    none.clear();
    return none;
}

AnyMap& AnyValue::entries() const {
    if (valueType() == value_t::Dict) return as<PriAnyDict>().holder->content;
    static AnyMap none;
    none.clear();
    return none;
}

// A value is an array or a dictionary, not both, so at least one of the two sizes is 0.
unsigned AnyValue::size() const { return static_cast<unsigned>(items().size() + entries().size()); }

void AnyValue::pushBack(const AnyValue& value) { items().push_back(value); }

void AnyValue::popBack() {
    if (!items().empty()) items().pop_back();
}

void AnyValue::insert(unsigned position, const AnyValue& value) {
    if (valueType() == value_t::Array) as<PriAnyArray>().insert(position, value);
}

void AnyValue::insert(unsigned position, const AnyVector& values) {
    if (valueType() == value_t::Array) as<PriAnyArray>().insert(position, values);
}

void AnyValue::erase(unsigned first, unsigned last) {
    if (valueType() == value_t::Array) as<PriAnyArray>().erase(first, last);
}

void AnyValue::forEach(std::function<bool(unsigned, const AnyValue&)> visit) const {
    if (valueType() == value_t::Array) as<PriAnyArray>().forEach(visit);
}

const AnyValue& AnyValue::at(const std::string& key) const {
    return valueType() == value_t::Dict ? as<PriAnyDict>().at(key) : Null;
}

// On a value that is no dictionary this gives an entry of the scratch map, gone with the next such
// call; assigning to it does not turn the value into a dictionary.
AnyValue& AnyValue::operator[](const std::string& key) { return entries()[key]; }

AnyValue& AnyValue::insert(const std::string& key, const AnyValue& value) { return entries()[key] = value; }

unsigned AnyValue::erase(const std::string& key) { return static_cast<unsigned>(entries().erase(key)); }

void AnyValue::forEach(std::function<bool(const std::string&, const AnyValue&)> visit) const {
    if (valueType() == value_t::Dict) as<PriAnyDict>().forEach(visit);
}

unsigned AnyValue::erase(const AnyValue& value) {
    if (valueType() == value_t::Array) return as<PriAnyArray>().erase(value);
    if (valueType() == value_t::Dict) return as<PriAnyDict>().erase(value);
    return 0;
}

}  // namespace qd
