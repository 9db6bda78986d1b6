/*
 * Copies, destroys, hashes and compares value cells, changes attributes, and implements the text,
 * array and dictionary cells. withCell() turns the kind of a cell into its real type, and the
 * functions after it choose at compile time between three families: plain cells, which come from a
 * pool; attributes; and cells whose content sits in a counted holder. Copies in the last family
 * point to the same holder, so a change made through one array or dictionary cell shows in its
 * copies.
 */
#include "core/value.h"

#include <algorithm>
#include <cstdlib>
#include <type_traits>

#include "core/AnyValue.h"
#include "core/attribute.h"
#include "core/hash.h"
#include "core/log.h"

namespace qd {
namespace {

// Calls the function with the cell as what it is. The one place that lists all kinds.
decltype(auto) withCell(const BaseValue& cell, auto function) {
    // The kind alone decides the cast, so it must match the type the cell was made as. Constness
    // is dropped here once; functions that only read take a const Cell& again.
    const auto as = [&]<class Cell>(std::type_identity<Cell>) -> decltype(auto) {
        return function(const_cast<Cell&>(static_cast<const Cell&>(cell)));
    };
    // The function is compiled for each type below, and all these calls must agree on one return
    // type. A new kind needs its case here, or it ends in the abort.
    switch (cell.kind) {
        case value_t::Bool:
            return as(std::type_identity<BoolCell>{});
        case value_t::Int:
            return as(std::type_identity<IntCell>{});
        case value_t::Long:
            return as(std::type_identity<LongCell>{});
        case value_t::Float:
            return as(std::type_identity<FloatCell>{});
        case value_t::Double:
            return as(std::type_identity<DoubleCell>{});
        case value_t::Pointer:
            return as(std::type_identity<PointerCell>{});
        case value_t::String:
            return as(std::type_identity<PriStringValue>{});
        case value_t::Array:
            return as(std::type_identity<PriAnyArray>{});
        case value_t::Dict:
            return as(std::type_identity<PriAnyDict>{});
        case value_t::BoolAttribute:
            return as(std::type_identity<BoolAttrValue>{});
        case value_t::IntAttribute:
            return as(std::type_identity<IntAttrValue>{});
        case value_t::FloatAttribute:
            return as(std::type_identity<FloatAttrValue>{});
        case value_t::NumericAttribute:
            return as(std::type_identity<NumericAttrValue>{});
        case value_t::FloorAttribute:
            return as(std::type_identity<FloorAttrValue>{});
        case value_t::CeilAttribute:
            return as(std::type_identity<CeilAttrValue>{});
        case value_t::RoundAttribute:
            return as(std::type_identity<RoundAttrValue>{});
        case value_t::RandomRangeAttribute:
            return as(std::type_identity<RandomRangeAttrValue>{});
        case value_t::None:
            break;
    }
    FatalLog("Unsupported value type: %d", static_cast<int>(cell.kind));
    std::abort();
}

// A cell type joins a family by declaring the name Attribute or Content; one with neither is
// treated as having a shared holder.
template <class Cell>
constexpr bool isAttribute = requires { typename Cell::Attribute; };
template <class Cell>
constexpr bool isPlain = requires { typename Cell::Content; };

// These win over the template for exact types, so float and double get a tolerance while bool,
// int, long long and pointers compare with ==.
bool isSame(float a, float b) { return isNearlyEqual(a, b); }
bool isSame(double a, double b) { return std::fabs(a - b) < double{1e-5f}; }
template <class T>
bool isSame(T a, T b) {
    return a == b;
}

}  // namespace

BaseValue* CloneValue(const BaseValue* cell) {
    if (!cell) return nullptr;
    return withCell(*cell, []<class Cell>(const Cell& source) -> BaseValue* {
        if constexpr (isPlain<Cell>) {
            return Cell::createValue(source.value);
        } else if constexpr (isAttribute<Cell>) {
            return Cell::createValue(source);
        } else {
            return source.clone();
        }
    });
}

void DestroyValue(BaseValue* cell) {
    if (!cell) return;
    withCell(*cell, []<class Cell>(Cell& given) {
        if constexpr (isPlain<Cell> || isAttribute<Cell>) {
            // The pool hands cells out again, which is why createValue() of a plain cell sets its
            // value and flags anew. Cells with a holder are deleted instead, which gives up their
            // reference to it.
            DataPool<Cell>::getInstance()->release(&given);
        } else {
            Cell::destroyValue(&given);
        }
    });
}

uint32_t HashingValue(const BaseValue* cell) {
    if (!cell) return 0;
    // The kind goes in first, so an int 1 and a long 1 start from different values; IsEqualValue()
    // calls them different too.
    const uint32_t kind = hashCombine(0, static_cast<uint32_t>(cell->kind));
    return withCell(*cell, [kind]<class Cell>(const Cell& source) -> uint32_t {
        if constexpr (isPlain<Cell>) {
            return hashCombine(kind, hashOf(source.value));
        } else if constexpr (isAttribute<Cell>) {
            return hashCombine(kind, source.hash());
        } else if constexpr (std::is_same_v<Cell, PriStringValue>) {
            return source.hash;
        } else {
            // Taken from the holder's pointer, so it stays the same while elements come and go.
            return hashCombine(kind, hashOf(source.holder.get()));
        }
    });
}

bool IsEqualValue(const BaseValue* a, const BaseValue* b) {
    if (a == b) return true;
    // The cast of b below relies on both kinds being the same.
    if (!a || !b || a->kind != b->kind) return false;
    return withCell(*a, [b]<class Cell>(const Cell& one) {
        const auto& other = static_cast<const Cell&>(*b);
        if constexpr (isPlain<Cell>) {
            return isSame(one.value, other.value);
        } else if constexpr (isAttribute<Cell>) {
            return one.isEqualTo(other);
        } else if constexpr (std::is_same_v<Cell, PriStringValue>) {
            return one.holder->content == other.holder->content;
        } else {
            return one.holder.get() == other.holder.get();
        }
    });
}

// Gives 0 for a null cell and for cells that aren't attributes.
float attributeNumber(BaseValue* cell) {
    if (!cell) return 0;
    return withCell(*cell, []<class Cell>(Cell& attribute) -> float {
        if constexpr (isAttribute<Cell>) {
            return static_cast<float>(attribute.value());
        } else {
            return 0;
        }
    });
}

void resetAttribute(BaseValue* cell) {
    withCell(*cell, []<class Cell>(Cell& attribute) {
        if constexpr (isAttribute<Cell>) attribute.reset();
    });
}

// Both cells must exist and be of the same kind, because from is cast to the type found for to.
void copyAttribute(BaseValue* to, const BaseValue* from) {
    withCell(*to, [from]<class Cell>(Cell& attribute) {
        if constexpr (isAttribute<Cell>) attribute.copyFrom(static_cast<const Cell&>(*from));
    });
}

void addToAttribute(BaseValue* cell, AttributePart part, float amount) {
    if (!cell) return;
    withCell(*cell, [=]<class Cell>(Cell& attribute) {
        // Asks whether this type has a fitting add(); for the others the call does nothing.
        if constexpr (requires { attribute.add(part, amount); }) attribute.add(part, amount);
    });
}

void setAttributePart(BaseValue* cell, AttributePart part, float value) {
    if (!cell) return;
    withCell(*cell, [=]<class Cell>(Cell& attribute) {
        if constexpr (requires { attribute.set(part, value); }) attribute.set(part, value);
    });
}

PriStringValue::PriStringValue(std::string text) : SharedValueTmpl(std::move(text)) {
    // Hashes the holder's content, since text has been moved from by now. The result can be kept
    // because the text never changes, and it already includes the kind, so HashingValue() returns
    // it as it is.
    hash = hashCombine(hashCombine(0, static_cast<uint32_t>(kind)), hashOf(std::string_view(holder->content)));
}
PriStringValue* PriStringValue::createValue(std::string text) { return new PriStringValue(std::move(text)); }
AnyValue PriStringValue::create(std::string text) { return createValue(std::move(text)); }

PriAnyArray* PriAnyArray::createValue() {
    auto* cell = new PriAnyArray(AnyVector{});
    cell->holder->content.reserve(32);
    return cell;
}
PriAnyArray* PriAnyArray::createValue(const AnyVector& items) { return new PriAnyArray(items); }
AnyValue PriAnyArray::create() { return createValue(); }
AnyValue PriAnyArray::create(const AnyVector& items) { return createValue(items); }
PriAnyArray* PriAnyArray::clone() const { return new PriAnyArray(*this); }
void PriAnyArray::destroyValue(PriAnyArray* cell) { delete cell; }

void PriAnyArray::insert(unsigned position, const AnyValue& value) {
    holder->content.insert(holder->content.begin() + position, value);
}

void PriAnyArray::insert(unsigned position, const AnyVector& values) {
    holder->content.insert(holder->content.begin() + position, values.begin(), values.end());
}

void PriAnyArray::erase(unsigned first, unsigned last) {
    const auto begin = holder->content.begin();
    // vector::erase() excludes its end, hence the + 1: erase(1, 2) removes two elements. last must
    // be below the size.
    holder->content.erase(begin + first, begin + last + 1);
}

unsigned PriAnyArray::erase(const AnyValue& value) {
    const AnyValue wanted = value;  // it may be one of the elements
    return static_cast<unsigned>(
        std::erase_if(holder->content, [&](const AnyValue& item) { return item.isEqualTo(wanted); }));
}

void PriAnyArray::forEach(const std::function<bool(unsigned, const AnyValue&)>& visit) const {
    // Keeps the content alive even if visit destroys this cell. The count is taken before the
    // loop, so elements that visit appends aren't visited; visit must not remove any.
    const auto keep = holder;
    const auto count = static_cast<unsigned>(keep->content.size());
    for (unsigned i = 0; i < count; ++i)
        if (visit(i, keep->content[i])) return;
}

PriAnyDict* PriAnyDict::createValue() { return new PriAnyDict(AnyMap{}); }
PriAnyDict* PriAnyDict::createValue(const AnyMap& entries) { return new PriAnyDict(entries); }
AnyValue PriAnyDict::create() { return createValue(); }
AnyValue PriAnyDict::create(const AnyMap& entries) { return createValue(entries); }
PriAnyDict* PriAnyDict::clone() const { return new PriAnyDict(*this); }
void PriAnyDict::destroyValue(PriAnyDict* cell) { delete cell; }

// A missing key isn't added, unlike with operator[] of the map itself.
const AnyValue& PriAnyDict::at(const std::string& key) const {
    const auto found = holder->content.find(key);
    return found == holder->content.end() ? AnyValue::Null : found->second;
}

// Replaces the value of a key that is already there.
AnyValue& PriAnyDict::insert(const std::string& key, const AnyValue& value) { return holder->content[key] = value; }

unsigned PriAnyDict::erase(const std::string& key) { return static_cast<unsigned>(holder->content.erase(key)); }

unsigned PriAnyDict::erase(const AnyValue& value) {
    // The value may sit in an entry that is about to be erased, so the comparison needs its own
    // copy.
    const AnyValue wanted = value;
    return static_cast<unsigned>(
        std::erase_if(holder->content, [&](const auto& entry) { return entry.second.isEqualTo(wanted); }));
}

void PriAnyDict::forEach(const std::function<bool(const std::string&, const AnyValue&)>& visit) const {
    // As with arrays, the holder outlives the cell during the visits. visit must not add or erase
    // entries, since that can invalidate the loop's iterator.
    const auto keep = holder;
    for (const auto& [key, value] : keep->content)
        if (visit(key, value)) return;
}

}  // namespace qd
