// One line of the main scene's table of routes: an event, and what follows from it.
//
//     on(MsgName::enterBagPage).open("BagPageUI");
//     on(ev::EnterChipSmeltUI).needs(FunctionName::chip).open("ChipSmeltUI");
//     on(ev::enterDescriptionUI).open(&DescriptionUI::setDescription);
//     on(ev::initialPower).run([] { net().initialPower(); });
#pragma once

#include <concepts>
#include <functional>
#include <optional>

#include "Classes/UI/Screen.h"
#include "core/GameObject.h"
#include "core/GameObjectManager.h"

// What all routes do, whatever their events carry.
namespace routing {

enum class Opening {
    reuse,    // an open one serves, in front of all others; else its pictures are loaded first
    alone,    // the same, and all other screens close
    inPlace,  // one in sight serves where it lies; a hidden one asks for nothing, so the player has
    fresh,    // always a new one
    atOnce,   // a new one, in this very frame
};

// Shows the screen; with `fill` only when that has filled it and says true.
void open(Str className, Opening, std::function<bool(KLWidget&)> fill = {});
bool passesGate(const char* feature);   // if not, the player is told when it opens
Node* makeTouchBlocker(float seconds);  // covers the window, then removes itself

template <class Fill, class S, class Payload>
bool fills(const Fill& fill, S& screen, Payload& payload) {
    if constexpr (std::is_void_v<std::invoke_result_t<const Fill&, S&, Payload&>>) {
        std::invoke(fill, screen, payload);
        return true;
    } else {
        return std::invoke(fill, screen, payload);
    }
}

// A screen may be filled frames after its event. Gives the payload back then, or nothing if it is gone.
template <class Payload>
auto keep(Payload& data) {
    if constexpr (std::derived_from<Payload, qd::GameObject>) {
        return [id = data.getId()] { return qd::findObject<Payload>(id); };
    } else if constexpr (std::derived_from<Payload, qd::RefObject>) {
        return [reply = qd::Ref<Payload>(&data)] { return reply; };
    } else {
        return [copy = data] { return std::optional(copy); };
    }
}

}  // namespace routing

template <class Payload>
class [[nodiscard]] Route {
 public:
    Route(KLWidget& scene, qd::Ev<Payload> event) : scene(scene), event(event) {}

    // --- First, if need be ---
    // While the feature is locked, the player is told when it opens and nothing else happens.
    Route needs(const char* featureName) {
        feature = featureName;
        return *this;
    }
    Route alone() { return opened(routing::Opening::alone); }
    Route fresh() { return opened(routing::Opening::fresh); }
    Route atOnce() { return opened(routing::Opening::atOnce); }
    Route inPlace() { return opened(routing::Opening::inPlace); }  // for news that an open page asks for by itself

    // --- Then one of these ---
    // Shows a screen that needs no filling. A class that isn't registered is an error line, and the player is told.
    void open(const char* screenClass) {
        listen([screenClass, how = opening] { routing::open(screenClass, how); });
    }
    // Shows a screen after fill(screen, payload), which may say false to keep it away. An event without its payload
    // opens nothing.
    template <class S, class Fill>
    void open(Fill fill) {
        listen([fill, how = opening](Payload& data) {
            routing::open(className<S>, how, [fill, kept = routing::keep(data)](KLWidget& opened) {
                auto* screen = dynamic_cast<S*>(&opened);
                auto payload = kept();
                return screen && payload && routing::fills(fill, *screen, *payload);
            });
        });
    }
    template <class S, class Argument>
    void open(void (S::*setter)(Argument)) {
        open<S, decltype(setter)>(setter);
    }
    // Anything else: act(), act(Payload&), or act(Payload*) when the payload may be absent.
    void run(auto act) { listen(act); }

 private:
    Route opened(routing::Opening how) {
        opening = how;
        return *this;
    }

    template <class Act>
    void listen(Act act) {
        scene.on(event, [act, feature = feature]<class... Data>(Data&&... data)
                     requires std::invocable<const Act&, Data...>
                 {
                     if (routing::passesGate(feature)) act(std::forward<Data>(data)...);
                 });
    }

    KLWidget& scene;
    qd::Ev<Payload> event;
    const char* feature = nullptr;
    routing::Opening opening = routing::Opening::reuse;
};

// Begins routes that hold while the scene is on the stage.
class Router {
 public:
    explicit Router(KLWidget& scene) : scene(scene) {}

    template <class Payload>
    Route<Payload> operator()(qd::Ev<Payload> event) const {
        return {scene, event};
    }

 private:
    KLWidget& scene;
};
