#include "Classes/Template/Row.h"

#include <cxxabi.h>

namespace qd {

const Json* Row::find(std::string_view key) {
    const auto search = [&](auto from, auto to) -> const Json* {
        for (auto member = from; member != to; ++member) {
            if (key != std::string_view(member->name.GetString(), member->name.GetStringLength())) continue;
            next = member + 1;
            file->noteRead(member->value);
            return &member->value;
        }
        return nullptr;
    };
    const auto start = next;
    const Json* value = search(start, json->MemberEnd());
    if (!value) value = search(json->MemberBegin(), start);
    return value && !value->IsNull() ? value : nullptr;
}

const Json* Row::findAs(std::string_view key, rapidjson::Type type, const char* expected) {
    const Json* value = find(key);
    if (!value || value->GetType() == type) return value;
    mistyped(key, expected);
    return nullptr;
}

Json::ConstArray Row::list(std::string_view key) {
    static const Json none(rapidjson::kArrayType);
    const Json* value = findAs(key, rapidjson::kArrayType, "a list");
    return (value ? *value : none).GetArray();
}

void Row::mistyped(std::string_view key, const char* expected) { file->fault(key, std::string("is not ") + expected); }

void Row::mistypedElement(std::string_view key, const char* expected) {
    file->fault(key, std::string("holds something that is not ") + expected);
}

void Row::addReference(std::string_view key, int64_t id, const std::type_info& table, bool (*exists)(unsigned)) {
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(table.name(), nullptr, nullptr, nullptr),
                                                std::free);
    std::string readable = name ? name.get() : table.name();
    if (readable.starts_with("qd::")) readable.erase(0, 4);
    DataCheck::current()->addReference(*file, key, id, readable, exists);
}

std::optional<int> Row::id(std::string_view key) {
    const Json* value = find(key);
    if (!value) return std::nullopt;
    if (value->IsInt()) return value->GetInt();
    mistyped(key, Int::name);
    return std::nullopt;
}

std::vector<unsigned> Row::ids(std::string_view key) {
    std::vector<unsigned> ids;
    if (const Json* value = find(key); value && value->IsInt())
        ids.push_back(value->GetInt());
    else
        plain(key, ids);
    return ids;
}

std::string Row::text(std::string_view key) {
    std::string text;
    this->text(key, text);
    return text;
}

AnyValue Row::param(std::string_view key) {
    const Json* value = find(key);
    return value ? paramValue(*value) : AnyValue::Null;
}

AnyValue Row::typed(const std::string& type, std::string_view key) {
    const auto value = [&](auto content) {
        take(key, content);
        return AnyValue(content);
    };
    if (type == "int") return value(0LL);
    if (type == "string") return value(std::string());
    if (type == "float") return value(0.0);
    if (type != "bool") return {};
    bool flag = false;
    this->flag(key, flag);
    return flag;
}

Row Row::object(std::string_view key) {
    static const Json none(rapidjson::kObjectType);
    const Json* value = findAs(key, rapidjson::kObjectType, "an object");
    return Row(value ? *value : none, *file, depth + 1);
}

void Row::params(std::string_view key, Params& params) {
    object(key).members([&](const char* name, const Json& value) { params.try_emplace(name, paramValue(value)); });
}

void Row::params(std::string_view key, VariableContainer& record) {
    object(key).members([&](const char* name, const Json& json) {
        const AnyValue value = paramValue(json);
        if (value.isNull()) {
            FatalLog("Unsupported parameter type: %s, %d", name, json.GetType());
            note(name, "is not a number, a text, true or false");
        }
        record.setVariable(name, value);
    });
}

AnyValue paramValue(const Json& value) {
    if (value.IsInt()) return value.GetInt();
    if (value.IsString()) return value.GetString();
    if (value.IsBool()) return value.GetBool();
    if (value.IsInt64()) return static_cast<long long>(value.GetInt64());
    if (value.IsDouble()) return value.GetDouble();
    return {};
}

}  // namespace qd
