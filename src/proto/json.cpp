#include "proto/json.h"

#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <cstdlib>
#include <cstring>

#include "core/GameObject.h"
#include "proto/ServerMessage.h"

namespace qd {

void ReplyFaults::add(const char* key, const char* what) {
    if (count++ == 0) first = std::string("\"") + key + "\" " + what;
}

// Reading.

bool In::isObject() const { return value && value->IsObject(); }
bool In::isArray() const { return value && value->IsArray(); }
bool In::isNumber() const { return value && value->IsNumber(); }
bool In::isWhole() const { return value && (value->IsInt64() || value->IsUint64()); }

In In::at(const char* key) const {
    if (!isObject()) return In(nullptr, faults);
    const auto member = value->FindMember(key);
    return In(member == value->MemberEnd() ? nullptr : &member->value, faults);
}

bool In::to(bool& field) const {
    if (!value || !value->IsBool()) return false;
    field = value->GetBool();
    return true;
}
bool In::to(int32_t& field) const {
    if (!value || !value->IsInt()) return false;
    field = value->GetInt();
    return true;
}
bool In::to(uint32_t& field) const {
    if (!value || !value->IsUint()) return false;
    field = value->GetUint();
    return true;
}
bool In::to(int64_t& field) const {
    if (!value || !value->IsInt64()) return false;
    field = value->GetInt64();
    return true;
}
bool In::to(uint64_t& field) const {
    if (!value || !value->IsUint64()) return false;
    field = value->GetUint64();
    return true;
}
bool In::to(std::string& field) const {
    if (!value || !value->IsString()) return false;
    field.assign(value->GetString(), value->GetStringLength());
    return true;
}

uint64_t In::whole() const {
    if (!value) return 0;
    if (value->IsInt64()) return static_cast<uint64_t>(value->GetInt64());
    return value->IsUint64() ? value->GetUint64() : 0;
}

double In::real() const { return isNumber() ? value->GetDouble() : 0; }
bool In::yes() const { return value && value->IsTrue(); }

std::string In::text() const {
    std::string read;
    to(read);
    return read;
}

Id In::id() const { return GameObject::getObjectId(text()); }

uint64_t In::must(const char* key) const {
    const In found = at(key);
    if (!found && faults) faults->add(key, "is missing");
    if (!found.isWhole()) found.refuse(key);
    return found.whole();
}

void In::optionalBalance(const char* key, Balance& field) const {
    if (!at(key) && faults) faults->add(key, "is missing");
    field.isTold = take(key, field.amount);
}

void In::refuse(const char* key) const {
    if (value && !value->IsNull() && faults) faults->add(key, "has an unexpected value");
}

In::Items In::items(const char* key) const {
    const In found = at(key);
    if (found && !found.value->IsArray()) {
        found.refuse(key);
        return In().items();
    }
    return found.items();
}

In::Members In::members(const char* key) const {
    const In found = at(key);
    if (found && !found.isObject()) {
        found.refuse(key);
        return In().members();
    }
    return found.members();
}

unsigned In::size() const {
    if (!value) return 0;
    return value->IsArray() ? value->Size() : value->IsObject() ? value->MemberCount() : 0;
}

In In::item(unsigned index) const { return In(value->IsArray() ? &(*value)[index] : nullptr, faults); }

std::pair<std::string, In> In::member(unsigned index) const {
    if (!value->IsObject()) return {};
    const auto& member = value->MemberBegin()[index];
    return {{member.name.GetString(), member.name.GetStringLength()}, In(&member.value, faults)};
}

// Texts are not copied one by one: they stay in one copy of the whole. No recursion, for a reply of nothing but opening
// brackets must not use up the stack.
JsonText::JsonText(const char* text) : document(new rapidjson::Document) {
    const size_t size = text ? std::strlen(text) + 1 : 1;
    auto* copy = static_cast<char*>(document->GetAllocator().Malloc(size));
    std::memcpy(copy, text ? text : "", size);
    document->ParseInsitu<rapidjson::kParseIterativeFlag>(copy);
}
JsonText::~JsonText() = default;
In JsonText::root() { return In(document->HasParseError() ? nullptr : document.get(), &faults); }

int32_t leadingInt(const std::string& name) { return int32_t(std::strtoll(name.c_str(), nullptr, 10)); }
float leadingReal(const std::string& name) { return std::strtof(name.c_str(), nullptr); }

// Writing.

struct Body::Writer {
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> json{buffer};
};

Body::Body() : writer(new Writer) { open('{'); }
Body::~Body() = default;

std::string Body::text() {
    close('}');
    return {writer->buffer.GetString(), writer->buffer.GetSize()};
}

void Body::name(const char* key) { writer->json.Key(key); }
void Body::open(char bracket) { bracket == '{' ? writer->json.StartObject() : writer->json.StartArray(); }
void Body::close(char bracket) { bracket == '}' ? writer->json.EndObject() : writer->json.EndArray(); }

void Body::value(bool field) { writer->json.Bool(field); }
void Body::value(int32_t field) { writer->json.Int(field); }
void Body::value(uint32_t field) { writer->json.Uint(field); }
void Body::value(int64_t field) { writer->json.Int64(field); }
void Body::value(uint64_t field) { writer->json.Uint64(field); }
void Body::value(double field) { writer->json.Double(field); }
void Body::value(const std::string& field) { writer->json.String(field.data(), rapidjson::SizeType(field.size())); }
void Body::value(const char* field) { writer->json.String(field); }

void Body::id(const char* key, Id object) { put(key, GameObject::getStringId(object)); }

void Body::ids(const char* key, const std::vector<Id>& objects) {
    arr(key, [&] {
        for (const Id object : objects) value(GameObject::getStringId(object));
    });
}

void Body::head(const ServerMessage& message) {
    put("op", message.getOpCode());
    put("passportId", message.passportId);
    put("sid", message.sid);
    put("svrId", message.svrId);
}

void Body::envelope(const ServerMessage& message) {
    head(message);
    id("dest", message.receiverId);
}

}  // namespace qd
