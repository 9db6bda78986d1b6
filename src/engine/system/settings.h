#pragma once

#include "base/value.h"

namespace engine {

using namespace base;

// Small values that outlive the program. Writing is cheap; flush() and the end of the program save.
struct Settings {
    static Settings& get();

    void set(Str key, const Value&);
    void removeKey(Str key);
    void flush();

    bool getBool(Str key, bool otherwise = false) const;
    int getInt(Str key, int otherwise = 0) const;
    float getFloat(Str key, float otherwise = 0) const;
    std::string getString(Str key, Str otherwise = "") const;

 private:
    Settings();
    ~Settings();
    const Value* find(Str key) const;

    ValueMap values;
    bool changed = false;
};

// Passwords and tokens: a file that only its owner can read. Never logged.
struct Secrets {
    static Secrets& get();

    std::string read(Str name) const;  // "" when there is none
    bool store(Str name, Str secret);
    void remove(Str name);
};

}  // namespace engine
