#pragma once

#include <map>
#include <memory>
#include <string>

#include "frame/Store.h"

namespace server {

// The documents that one request works on. A document is a struct with STORED fields and a name for its sort:
//
//     struct Guild {
//         static constexpr const char* kind = "guild";
//         …
//
// It is read when first asked for, stays where it is to the request's end, and is written then if it has changed.
class Documents {
 public:
    explicit Documents(Store& store) : store(store) {}

    // One that isn't there yet has its defaults. What the whole town shares needs no id.
    template <class T>
    T& doc(const std::string& id = "") {
        auto& open = opened[{T::kind, id}];
        if (!open) open = std::make_unique<Typed<T>>(store.read(T::kind, id));
        return dynamic_cast<Typed<T>&>(*open).value;
    }

    // Null when it isn't there: for ids that a request names.
    template <class T>
    T* find(const std::string& id) {
        return exists(T::kind, id) ? &doc<T>(id) : nullptr;
    }

    template <class T>
    std::vector<std::string> idsOf() {
        save();
        return store.idsOf(T::kind);
    }

    template <class T>
    void erase(const std::string& id) {
        erase(T::kind, id);
    }

    void save();

    Store& store;

 private:
    struct Open {
        virtual ~Open() = default;
        virtual std::string text() const = 0;
        std::string saved;
        bool isStored = false;
    };

    template <class T>
    struct Typed : Open {
        explicit Typed(std::string stored) {
            isStored = !stored.empty();
            if (isStored) Json::parse(stored).get_to(value);
            saved = isStored ? std::move(stored) : Typed::text();
        }
        std::string text() const override { return Json(value).dump(); }
        T value;
    };

    bool exists(const char* kind, const std::string& id);
    void erase(const char* kind, const std::string& id);

    std::map<std::pair<std::string, std::string>, std::unique_ptr<Open>> opened;  // by kind and id
    std::vector<std::unique_ptr<Open>> erased;                                    // somebody may still refer to them
};

}  // namespace server
