#pragma once

#include <utility>
#include <vector>

#include "core/event.h"
#include "engine/engine.h"

using namespace engine;

class MainSceneUIManager;

// Where a screen wants the bar with money and energy when it comes to the top.
enum ResourcebarShowType {
    ResourcebarAbove,
    ResourcebarBelow,  // just under the screen
    ResourcebarHidden,
    ResourcebarUntouched
};

// The base of screens, panels, rows and dialogs: a widget that is built from a layout file, draws itself from the
// account whenever something it listens to happens, and has a place on the window stack.
class KLWidget : public Widget, public CallbackBinder {
 public:
    static KLWidget* create() { return make<KLWidget>(); }
    KLWidget();
    ~KLWidget() override;

    // --- What a screen fills in ---
    // Once, when its layout stands: wires taps, lists and events.
    virtual void initFields() {}
    // Draws everything anew. Runs at each entering and may run at any other time; sends nothing.
    virtual void refresh() {}

    // --- What it fills them in with ---
    // Acts when the finger lifts; until then the button is shrunk.
    void tap(Widget* button, Fn<> act) { button->setTouchListener(tapHandler(std::move(act))); }
    void tap(Widget* button, float pressedScale, Fn<> act);               // 1 for what keeps its size, like a backdrop
    static TouchHandler tapHandler(Fn<> act, float pressedScale = 0.9f);  // the same, for a name in the layout
    // Quick taps count one by one, and a finger that stays goes on.
    void tapStepwise(Widget* button, Fn<> act);
    // Acts as soon as the finger comes down.
    void press(Widget*, Fn<> act);
    // Hears an event while the screen is on the stage: act(), act(Payload&) or act(Payload*).
    template <class Payload, class Act>
    void on(qd::Ev<Payload> event, Act act);
    template <class... Payload>
    void refreshOn(qd::Ev<Payload>... events) {
        (on(events, [this] { refresh(); }), ...);
    }
    // For what may answer after the screen is gone, as dialogs and delays do: then nothing happens.
    auto whileAlive(auto act);
    // Below a page that hides it, it asks for no news; it acts when it comes into sight again.
    void onceSeen(Fn<> ask);
    // Stands in the middle of the window, with a layout of any size.
    void centre();

    // --- The window stack ---
    virtual void show();
    void showNode() { KLWidget::show(); }
    void replaceShow();         // closes all others first
    void close();               // exactly this one, on the stack or not
    void hideOther(KLWidget*);  // exactly that one
    // What it shows has ended. It stays as it lies until the next press, wherever that is, and then goes with whatever
    // was opened over it.
    void endAtNextPress();
    // Closes the stack's top screen, if this one is on the stack at all; else leaves its parent. No screen means itself
    // by it: another may have come to the top meanwhile.
    void hide();
    virtual void onGainFocus();
    virtual void onLoseFocus() {}
    void setResourcebarShowType(ResourcebarShowType type) { resourcebarShowType = type; }
    bool isPage() const;  // it has a Background1UI and hides all that lies below it
    void setFocused(bool on) { focused = on; }
    bool isFocused() const { return focused; }

    // --- What the tutorial hears ---
    // One step after each entering it tells "KLWidget::onEnter" and then this, "KLWidget::onComplete".
    void sendLoadCompleteEvent();
    void setLoadComplete(bool on) { loadComplete = on; }
    bool isLoadComplete() const { return loadComplete; }

    void setVisible(bool) override;
    void onEnter() override;
    void onExit() override;  // ends all listening

    // --- For members like Child and Rows, and for events known by name only ---
    void atBind(Fn<> act) { binding.push_back(std::move(act)); }    // when the layout stands
    void atEnter(Fn<> act) { entering.push_back(std::move(act)); }  // each time
    void bindMembers();
    virtual void lift();     // a page's children, to the middle of a tall window; before initFields()
    void doWithoutLayout();  // tells the player; the members get stand-ins, and it never goes onto the stack
    void addCustomEventListener(Str eventName, Fn<Event&> listener);  // until the screen leaves the stage

    // --- Kept for other callers ---
    void addFrequency() { ++frequency; }
    int getFrequency() const { return frequency; }  // how often it was opened onto an empty stack
    void setRotateY(float degrees) { rotateY = degrees; }

 protected:
    void stopListening() { listeners.clear(); }

    MainSceneUIManager* const uiManager;

 private:
    void applyResourcebarShowType();
    void tell(const char* eventName);

    ResourcebarShowType resourcebarShowType = ResourcebarUntouched;
    bool loadComplete = false;
    bool focused = false;
    bool layoutMissing = false;
    int frequency = 0;
    float rotateY = 0;
    float lifted = 0;  // how far the children were moved up

    Fn<> unasked;  // until it is seen
    std::vector<Fn<>> binding;
    std::vector<Fn<>> entering;
    Listeners listeners;
};

template <class Payload, class Act>
void KLWidget::on(qd::Ev<Payload> event, Act act) {
    atEnter([this, event, act] {
        if constexpr (std::is_invocable_v<const Act&>) {
            listeners.add(event, [act](Event&) { act(); });
        } else if constexpr (std::is_invocable_v<const Act&, Payload*>) {
            listeners.add(event, [act](Event& heard) {  // an event named by data comes without a type
                if (Payload* data = heard.getData() ? heard.as<Payload>() : nullptr; data || !heard.getData())
                    act(data);
            });
        } else {
            listeners.on<Payload>(event, [act](Payload* data) {
                if (data) act(*data);
            });
        }
    });
}

auto KLWidget::whileAlive(auto act) {
    return [self = Weak<KLWidget>(this), act](auto&&... arguments) {
        if (self) act(std::forward<decltype(arguments)>(arguments)...);
    };
}
