/*
 * Keeps settings and secrets in property lists under the writable path, shared by several running
 * windows of the game. Settings works on a copy in memory, and flush() merges what changed since
 * lastSaved into the file. Secrets goes to its file at each call and keeps the values sealed with
 * a key from another file. Writers hold HomeLock from reading to writing, so that none overwrites
 * what another has just saved.
 */
#include "engine/system/settings.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>

#include "base/FileLock.h"
#include "base/files.h"
#include "base/log.h"
#include "base/seek.h"
#include "engine/system/sealing.h"

namespace engine {
namespace {

std::string settingsFile() { return Files::get().getWritablePath() + "settings.plist"; }
std::string secretsFile() { return Files::get().getWritablePath() + "secrets.plist"; }
std::string keyFile() { return Files::get().getWritablePath() + "secrets.key"; }

// While it is held, no other window of the game changes these files.
struct HomeLock {
    HomeLock() { lock.waitFor(FileLock::alone); }
    FileLock lock{Files::get().getWritablePath() + "settings.lock"};
};

void appendEscaped(std::string& text, std::string_view raw) {
    for (char c : raw) {
        if (c == '&')
            text += "&amp;";
        else if (c == '<')
            text += "&lt;";
        else if (c == '>')
            text += "&gt;";
        else
            text += c;
    }
}

std::string propertyList(const ValueMap& values) {
    std::string text = "<plist version=\"1.0\">\n<dict>\n";
    for (const auto& [key, value] : values) {
        text += "<key>";
        appendEscaped(text, key);
        text += "</key>";
        if (value.kind() == Value::boolean) {
            text += value.asBool() ? "<true/>\n" : "<false/>\n";
            continue;
        }
        // Kinds other than boolean, integer and real are written as strings.
        const char* tag = value.kind() == Value::integer ? "integer" : value.kind() == Value::real ? "real" : "string";
        text += std::string("<") + tag + ">";
        appendEscaped(text, value.asText());
        text += std::string("</") + tag + ">\n";
    }
    return text + "</dict>\n</plist>\n";
}

// The file is its owner's alone from the first byte, and whole or not there.
bool writePrivately(Str path, Str data) {
    Files::get().createDirectory(Files::get().getWritablePath());
    // The callers hold HomeLock, since this name is the same for each window.
    const std::string fresh = path + ".new";
    // A leftover would make O_EXCL fail. O_EXCL is needed because the mode 0600 counts only for a
    // file that is made by this call.
    std::remove(fresh.c_str());
    const int file = ::open(fresh.c_str(), O_CREAT | O_EXCL | O_WRONLY, 0600);
    if (file < 0) return false;
    // The data must be on the disk before the rename, or a crash could leave the final name with
    // an incomplete file.
    const bool written = ::write(file, data.data(), data.size()) == static_cast<ssize_t>(data.size()) && !::fsync(file);
    ::close(file);
    return written && !std::rename(fresh.c_str(), path.c_str());
}

// Made at the first call; "" when it can't be kept.
std::string keyForStoring() {
    if (std::string key = Files::get().readText(keyFile()); !key.empty()) return key;
    const std::string key = newSealingKey();
    // Handed out only once it is stored, because what is sealed with a lost key can't be opened
    // again. With "" seal() refuses, and so does Secrets::store().
    if (writePrivately(keyFile(), key)) return key;
    logError("%s can't be written", keyFile().c_str());
    return "";
}

bool storeSecrets(const ValueMap& secrets) {
    if (writePrivately(secretsFile(), propertyList(secrets))) return true;
    logError("%s can't be written", secretsFile().c_str());
    return false;
}

ValueMap lastSaved;  // the settings when this window last read or wrote them

bool isSame(const Value& value, const Value* other) {
    // The kind counts, too: the number 1 and the string "1" have the same text.
    return other && value.kind() == other->kind() && value.asText() == other->asText();
}

}  // namespace

Settings& Settings::get() {
    static Settings only;
    return only;
}

Settings::Settings() : values(Files::get().readPropertyList(settingsFile()).asMap()) { lastSaved = values; }

Settings::~Settings() { flush(); }

void Settings::set(Str key, const Value& value) {
    values[key] = value;
    changed = true;
}

// The |= keeps an earlier change noted when this key wasn't there.
void Settings::removeKey(Str key) { changed |= values.erase(key) > 0; }

// Other windows of the game write, too: only what was changed here goes into what stands there by now.
void Settings::flush() {
    if (!changed) return;
    const HomeLock lock;
    const Value stored = Files::get().readPropertyList(settingsFile());
    // Say the volume was 5 when last saved and is 7 here, and another window has added a name
    // since: the file gets the 7 and keeps the name. Where nothing can be read, all the values go
    // in.
    ValueMap merged = stored.isNull() ? values : stored.asMap();
    for (const auto& [key, value] : values)
        if (!isSame(value, base::seek(lastSaved, key))) merged[key] = value;
    for (const auto& [key, value] : lastSaved)
        if (!find(key)) merged.erase(key);
    // After a failed write the flag stays set, so the next flush() tries again.
    changed = !Files::get().write(settingsFile(), propertyList(merged));
    // Takes values and not merged: a key that another window added would otherwise look as if it
    // had been removed here, and the next flush() would erase it.
    if (!changed) lastSaved = values;
}

const Value* Settings::find(Str key) const { return base::seek(values, key); }

bool Settings::getBool(Str key, bool otherwise) const {
    const Value* value = find(key);
    return value ? value->asBool() : otherwise;
}

int Settings::getInt(Str key, int otherwise) const {
    const Value* value = find(key);
    return value ? value->asInt() : otherwise;
}

float Settings::getFloat(Str key, float otherwise) const {
    const Value* value = find(key);
    return value ? value->asFloat() : otherwise;
}

std::string Settings::getString(Str key, Str otherwise) const {
    const Value* value = find(key);
    return value ? value->asText() : otherwise;
}

Secrets& Secrets::get() {
    static Secrets only;
    return only;
}

std::string Secrets::read(Str name) const {
    // Works without the lock, because writePrivately() replaces both files by a rename: what is
    // read is the old file or the new one, not a mixture.
    return unseal(Files::get().readText(keyFile()), Files::get().readPropertyList(secretsFile())[name].asText());
}

bool Secrets::store(Str name, Str secret) {
    const HomeLock lock;
    // Already under the lock, because the first call makes the key and two windows must not make
    // two.
    const std::string sealed = seal(keyForStoring(), secret);
    if (sealed.empty()) return false;
    ValueMap secrets = Files::get().readPropertyList(secretsFile()).asMap();
    secrets[name] = sealed;
    return storeSecrets(secrets);
}

void Secrets::remove(Str name) {
    const HomeLock lock;
    ValueMap secrets = Files::get().readPropertyList(secretsFile()).asMap();
    if (!secrets.erase(name)) return;
    if (!storeSecrets(secrets)) std::remove(secretsFile().c_str());  // on a full disk, rather all than none
}

}  // namespace engine
