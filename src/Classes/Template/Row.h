#pragma once
#include <algorithm>
#include <optional>
#include <typeinfo>

#include "Classes/Template/DataFile.h"
#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"
#include "core/VariableContainer.h"
#include "core/fields.h"

namespace qd {

// One JSON object of a data file, read into the fields of a record:
//
//     void read(Row row, GoodsTemplate& goods) {
//         row.FIELDS(goods.tmplId, goods.itemId, goods.name);
//         row.natural("count", goods.count);
//         row.refers<ItemTemplate>("itemId");
//     }
//
// A field whose key is absent, null or of another type keeps its present value; another type is noted against the file.
class Row {
 public:
    Row(const Json& object, DataFile& file, int depth = 0)
        : json(&object), file(&file), next(object.MemberBegin()), depth(depth) {}

    // A key into its field. Narrow fields keep the low bits.
    void integer(std::string_view key, auto& field) { readField<Int>(key, field); }
    void natural(std::string_view key, auto& field) {  // a negative number counts as another type
        readField<Uint>(key, field);
    }
    void longNatural(std::string_view key, auto& field) { readField<Uint64>(key, field); }
    void number(std::string_view key, auto& field) {  // 2 and 2.0
        readField<Number>(key, field);
    }
    void flag(std::string_view key, auto& field) { readField<Flag>(key, field); }
    void text(std::string_view key, auto& field) { readField<Text>(key, field); }

    template <class... Field>  // by FIELDS
    void fields(std::string_view names, Field&... field) {
        (take(nextFieldName(names), field), ...);
    }

    // Single values.
    bool has(std::string_view key) { return find(key) != nullptr; }
    bool hasList(std::string_view key) { return findAs(key, rapidjson::kArrayType, "a list"); }
    bool hasObject(std::string_view key) { return findAs(key, rapidjson::kObjectType, "an object"); }
    bool hasText(std::string_view key) { return findAs(key, rapidjson::kStringType, Text::name); }
    std::optional<int> id(std::string_view key);
    std::vector<unsigned> ids(std::string_view key);  // 7, or [7, 8]
    std::string text(std::string_view key);
    AnyValue param(std::string_view key);
    AnyValue typed(const std::string& type, std::string_view key);  // type: "int", "string", "bool" or "float"
    Row object(std::string_view key);                               // an empty one when missing

    // Named parameters: in a record the last value of a name stays, in a map the first.
    void params(std::string_view key, Params& params);
    void params(std::string_view key, VariableContainer& record);

    // [{...}, {...}]
    void each(std::string_view key, auto visit) {
        if (depth > deepest) return file->fault(key, "is nested too deeply");
        for (const Json& element : list(key)) {
            if (element.IsObject())
                visit(Row(element, *file, depth + 1));
            else
                mistypedElement(key, "an object");
        }
    }
    template <class T>
    void rows(std::string_view key, std::vector<T>& records) {
        each(key, [&](Row row) { read(row, records.emplace_back()); });
    }

    // [{"id": 7}, {"id": 8}] gives 7, 8; an element without the key gives 0 or an empty text.
    template <class Values>
    void values(std::string_view key, std::string_view inner, Values& out) {
        each(key, [&](Row row) {
            typename Values::value_type value{};
            row.take(inner, value);
            out.insert(out.end(), std::move(value));
        });
    }

    // [7, 8]
    template <class Values>
    void plain(std::string_view key, Values& out) {
        using Value = typename Values::value_type;
        for (const Json& element : list(key)) {
            if (Value value{}; takeValue(element, value))
                out.insert(out.end(), std::move(value));
            else
                mistypedElement(key, KindOf<Value>::name);
        }
    }

    // Lists that become maps. Of two entries with one key the first or the last stays.
    template <class Map, class Key>
    void mapFirst(std::string_view key, Map& map, Key Map::mapped_type::* keyField) {
        each(key, [&](Row row) {
            typename Map::mapped_type record;
            read(row, record);
            const auto id = record.*keyField;
            map.try_emplace(id, std::move(record));
        });
    }
    template <class Map, class Key>
    void mapLast(std::string_view key, Map& map, Key Map::mapped_type::* keyField) {
        each(key, [&](Row row) {
            typename Map::mapped_type record;
            read(row, record);
            const auto id = record.*keyField;
            map.insert_or_assign(id, std::move(record));
        });
    }
    template <class Map>
    void pairsFirst(std::string_view list, std::string_view key, std::string_view value, Map& map) {
        each(list, [&](Row row) {
            auto [id, content] = row.pair<Map>(key, value);
            map.try_emplace(std::move(id), std::move(content));
        });
    }
    template <class Map>
    void pairsLast(std::string_view list, std::string_view key, std::string_view value, Map& map) {
        each(list, [&](Row row) {
            auto [id, content] = row.pair<Map>(key, value);
            map.insert_or_assign(std::move(id), std::move(content));
        });
    }

    // Marks numbers as ids of another table, so that the check of the data finds those that lead nowhere. 0 and below
    // mean none.
    template <class T, class... Keys>
    void refers(Keys... keys) {
        if (DataCheck::current()) (refersTo<T>(keys, find(keys)), ...);
    }
    template <class T>
    void refersIn(std::string_view list, std::string_view inner) {
        if (DataCheck::current()) each(list, [&](Row row) { row.refers<T>(inner); });
    }

    // Keys that somebody else reads from the same file.
    void leaves(std::initializer_list<std::string_view> keys) {
        for (const std::string_view key : keys)
            if (const Json* value = find(key)) file->noteRead(*value, true);
    }

    // Tells the check of the data about a fault for which the loader writes a log line of its own.
    void note(std::string_view key, const std::string& what) { file->note(key, what); }

    // For objects whose keys are themselves data.
    void members(auto visit) const {  // (const char* name, const Json& value)
        for (const auto& member : json->GetObject()) {
            file->noteRead(member.value);
            visit(member.name.GetString(), member.value);
        }
    }

 private:
    static constexpr int deepest = 200;

    // What a key must hold, and how that is called in a note.
    struct Int {
        static constexpr auto name = "a whole number";
        static bool is(const Json& value) { return value.IsInt(); }
        static int get(const Json& value) { return value.GetInt(); }
    };
    struct Uint {
        static constexpr auto name = "a whole number of 0 or more";
        static bool is(const Json& value) { return value.IsUint(); }
        static unsigned get(const Json& value) { return value.GetUint(); }
    };
    struct Int64 {
        static constexpr auto name = "a whole number";
        static bool is(const Json& value) { return value.IsInt64(); }
        static int64_t get(const Json& value) { return value.GetInt64(); }
    };
    struct Uint64 {
        static constexpr auto name = "a whole number of 0 or more";
        static bool is(const Json& value) { return value.IsUint64(); }
        static uint64_t get(const Json& value) { return value.GetUint64(); }
    };
    struct Number {
        static constexpr auto name = "a number";
        static bool is(const Json& value) { return value.IsNumber(); }
        static double get(const Json& value) { return value.GetDouble(); }
    };
    struct Flag {
        static constexpr auto name = "true or false";
        static bool is(const Json& value) { return value.IsBool(); }
        static bool get(const Json& value) { return value.GetBool(); }
    };
    struct Text {
        static constexpr auto name = "a text";
        static bool is(const Json& value) { return value.IsString(); }
        static std::string_view get(const Json& value) { return {value.GetString(), value.GetStringLength()}; }
    };
    template <class T>
    static auto kindOf() {
        if constexpr (std::is_same_v<T, std::string>)
            return Text();
        else if constexpr (std::is_same_v<T, bool>)
            return Flag();
        else if constexpr (std::is_floating_point_v<T>)
            return Number();
        else if constexpr (sizeof(T) > 4)
            return Int64();
        else
            return Int();
    }
    template <class T>
    using KindOf = decltype(kindOf<T>());

    template <class Field, class Value>
    static void store(Field& field, Value value) {
        if constexpr (std::is_integral_v<Field> && std::is_floating_point_v<Value>)
            field = static_cast<Field>(static_cast<int64_t>(std::clamp(value, -9e18, 9e18)));  // 1500.9 gives 1500
        else
            field = static_cast<Field>(value);
    }

    template <class Kind, class Field>
    void readField(std::string_view key, Field& field) {
        if (const Json* value = find(key)) {
            if (Kind::is(*value))
                store(field, Kind::get(*value));
            else
                mistyped(key, Kind::name);
        }
    }

    template <class T>
    void take(std::string_view key, T& field) {
        readField<KindOf<T>>(key, field);
    }

    template <class T>
    static bool takeValue(const Json& value, T& field) {
        if (!KindOf<T>::is(value)) return false;
        store(field, KindOf<T>::get(value));
        return true;
    }

    template <class Map>
    auto pair(std::string_view key, std::string_view value) {
        std::pair<typename Map::key_type, typename Map::mapped_type> entry{};
        take(key, entry.first);
        take(value, entry.second);
        return entry;
    }

    template <class T>
    void refersTo(std::string_view key, const Json* value) {
        const auto exists = [](unsigned id) { return getTemplate<T>(id) != nullptr; };
        if (!value) return;
        if (value->IsInt64() && value->GetInt64() > 0) addReference(key, value->GetInt64(), typeid(T), exists);
        if (value->IsArray())
            for (const Json& element : value->GetArray()) refersTo<T>(key, &element);
    }

    const Json* find(std::string_view key);  // null when absent or null
    const Json* findAs(std::string_view key, rapidjson::Type type, const char* expected);
    Json::ConstArray list(std::string_view key);
    void mistyped(std::string_view key, const char* expected);
    void mistypedElement(std::string_view key, const char* expected);
    void addReference(std::string_view key, int64_t id, const std::type_info& table, bool (*exists)(unsigned));

    const Json* json;
    DataFile* file;
    Json::ConstMemberIterator next;  // keys mostly stand in the order in which they are asked for
    int depth;
};

AnyValue paramValue(const Json& value);  // null, lists and objects give AnyValue::Null

// The key of a record in its table; a table with another key has its own keyOf().
unsigned keyOf(const auto& record) { return static_cast<unsigned>(record.tmplId); }

// Every record of a list, until the first thing that is none.
void eachRecord(DataFile& file, auto visit) {
    for (const Json& element : file.records()) {
        if (!file.enter(element)) return;
        visit(Row(element, file));
    }
}

template <class T>
void addRecord(DataFile& file, std::unique_ptr<T> record) {
    auto key = keyOf(*record);
    if (TemplateManager<T, std::decay_t<decltype(key)>>::getInstance()->addTemplate(key, std::move(record)))
        ++file.rows;
    else
        file.repeated();
}

template <class T>
void addRecords(DataFile& file) {
    eachRecord(file, [&](Row row) {
        auto record = std::make_unique<T>();
        read(row, *record);
        addRecord(file, std::move(record));
    });
}

// Reads a list of records into their table. False when the file does not parse, so that the loaders of several files
// can join their calls with &&.
template <class T>
bool loadTable(const char* path, Failure failure = {}) {
    DataFile file(path, failure);
    addRecords<T>(file);
    return file.isParsed();
}

// Reads a file that holds a single record. From a broken file comes a record with its id and nothing else, and a line
// in the log.
template <class T>
void loadOne(const std::string& path, unsigned id) {
    DataFile file(path);
    auto record = std::make_unique<T>();
    record->tmplId = id;
    read(Row(file.object(), file), *record);
    if (record->tmplId != id) file.fault("tmplId", "is not the number in the file's name");
    addRecord(file, std::move(record));
}

}  // namespace qd
