#pragma once
#include <cstring>
#include <unordered_map>
#include <vector>

#include "core/attribute.h"

namespace qd {

// A record of named attributes: each member says its name and default, in schema order.
//
//     struct BulletData : AttributeRecord {
//         Flag movable{this, "movable", true};
//         Numeric speed{this, "speed", 1};
//     };
//     data->speed->addBaseValue(20);
//     move(data->speed->value() * seconds);
class AttributeRecord {
 public:
    AttributeRecord(const AttributeRecord&) = delete;
    AttributeRecord& operator=(const AttributeRecord&) = delete;

    // One attribute of the record; use it like a pointer to its cell.
    template <class Cell>
    class Member {
     public:
        Member(AttributeRecord* record, const char* name, typename Cell::Attribute initial = {})
            : cell(Cell::createValue(initial)) {
            record->add(name, cell);
        }
        Cell* operator->() const { return cell; }
        Cell& operator*() const { return *cell; }
        operator Cell*() const { return cell; }

     private:
        Cell* const cell;
    };

    using Flag = Member<BoolAttrValue>;
    using Int = Member<IntAttrValue>;
    using Numeric = Member<NumericAttrValue>;
    using Rounded = Member<RoundAttrValue>;
    using Range = Member<RandomRangeAttrValue>;

    struct AttributeEntry {
        const char* name;
        BaseValue* cell;
    };
    const std::vector<AttributeEntry>& attributes() const { return entries; }

 protected:
    AttributeRecord() = default;
    ~AttributeRecord();

 private:
    void add(const char* name, BaseValue* cell);

    std::vector<AttributeEntry> entries;
};

// What all records of type X have in common: where each name stands, and the defaults.
template <class X>
class AttributeAccessor {
 public:
    static AttributeAccessor* getInstance() {
        static auto* const accessor = new AttributeAccessor;
        return accessor;
    }

    // The record's cell of that name, null when the schema has none.
    BaseValue* get(const X* record, const char* name) const {
        const int index = indexOf(name);
        return index < 0 ? nullptr : get(record, index);
    }

    // A name that is asked for often can be resolved once.
    int indexOf(const char* name) const {
        const auto found = index.find(name);
        return found == index.end() ? -1 : found->second;
    }
    BaseValue* get(const X* record, int index) const { return record->attributes()[index].cell; }

    // Everything back to the defaults. A random range draws once on the way.
    void resetValues(X* record) const {
        if (!record) return;
        for (const auto& entry : record->attributes()) resetAttribute(entry.cell);
        copyDefaults(record);
    }

    void copyDefaults(X* record) const {
        for (size_t i = 0; i < record->attributes().size(); ++i)
            copyAttribute(record->attributes()[i].cell, defaults.attributes()[i].cell);
    }

 private:
    struct my_hash {
        size_t operator()(const char* name) const {
            uint32_t hash = 0;
            for (; *name; ++name) hash = hash * 5 + static_cast<signed char>(*name);
            return hash;
        }
    };
    struct eqstr {
        bool operator()(const char* a, const char* b) const { return std::strcmp(a, b) == 0; }
    };

    AttributeAccessor() {
        for (const auto& entry : defaults.attributes()) index.emplace(entry.name, static_cast<int>(index.size()));
    }

    X defaults;
    std::unordered_map<const char*, int, my_hash, eqstr> index;
};

// Makes X a record that can be pooled: DataPool<X> gives it out with every attribute at its default. Shared: attributes
// that it has in common with other records.
template <class X, class Shared = AttributeRecord>
struct PooledRecord : Shared {
    static X* create() { return new X; }
    static void destroy(X* record) { delete record; }
    void restoreDefaults() { AttributeAccessor<X>::getInstance()->copyDefaults(static_cast<X*>(this)); }
};

// A record out of the pool for as long as its holder lives: `RecordOf<AvatarData> data;`.
template <class X>
class RecordOf {
 public:
    RecordOf() : values(DataPool<X>::getInstance()->acquire()) {}
    ~RecordOf() { DataPool<X>::getInstance()->release(values); }
    RecordOf(const RecordOf&) = delete;
    RecordOf& operator=(const RecordOf&) = delete;

    X* operator->() const { return values; }
    operator X*() const { return values; }
    BaseValue* get(const char* name) const { return AttributeAccessor<X>::getInstance()->get(values, name); }
    void resetValues() { AttributeAccessor<X>::getInstance()->resetValues(values); }

 private:
    X* const values;
};

}  // namespace qd
