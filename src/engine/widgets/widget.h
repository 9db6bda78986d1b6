#pragma once

#include <optional>

#include "engine/drawing/sprite.h"
#include "engine/input.h"

namespace engine {

struct ScrollView;
struct Text;

// A node that reacts to fingers: a touch that begins inside it belongs to it until the finger lifts. Lifted inside it
// or where it came down is a click; outside, or taken over by a scroll view, it is cancelled.
struct Widget : Node {
    using TouchHandler = Fn<Widget* /*sender*/, TouchType>;
    using ClickHandler = Fn<Widget* /*sender*/>;
    using EditorHandler = Fn<Widget* /*sender*/, int /*what*/>;

    Widget();
    ~Widget() override;

    // One listener of each kind; the newest counts. A touch or click listener switches touch on, null as the first off.
    void setTouchListener(TouchHandler);
    void setClickListener(ClickHandler);
    static inline ClickHandler onAnyClick;  // hears of every click that has a listener, before that does
    // Hears what else happens; the number is the kind's own, as in CheckBox::Event.
    void setEditorListener(EditorHandler);

    bool hasListener() const { return onTouch || onClick || onEditor; }

    void setTouchEnabled(bool);
    bool isTouchEnabled() const;
    // At first a widget keeps its touches from everything behind but the scroll view around it.
    void setSwallowTouches(bool);
    bool isSwallowTouches() const;
    // A disabled widget takes no touch and looks it.
    void setEnabled(bool);
    bool isEnabled() const;
    // The look alone, as if a finger lay on it.
    void setHighlighted(bool);

    // The content area. That of a small button, check box or field is widened to leastTouchArea points of the world.
    Rect getTouchArea() const;
    static inline float leastTouchArea = 0;
    // Inside that, and not clipped away.
    bool isTouchedAt(Vec2 world) const;

    bool isStepwise = false;   // there is a next step: each of a series of taps counts, and a finger that stays goes on
    Touch touch;               // the latest one
    std::string callbackType;  // from the layout: "Click", "Touch", "Event" or ""
    std::string callbackName;

    void pause() override;
    void draw(Batch&) override;

    // --- Kept for other callers ---
    bool isHighlighted() const;

 protected:
    // What a kind of widget does itself, before its listeners hear of the touch.
    virtual void onWidgetTouch(TouchType) {}
    // Enabled, highlighted or pressed has changed.
    virtual void onWidgetState() {}
    // A small one takes touches beside it, too.
    virtual bool isForFingers() const { return false; }
    void tellEditorListener(int what);
    bool isPressed() const;  // or highlighted

    // A node that is placed and drawn with the widget, but is none of its children.
    void addPart(Node*);
    void removePart(Node*);

 private:
    friend struct ScrollView;
    bool touchBegan(Touch&);
    void touchMoved(Touch&);
    void touchOver(Touch&, TouchType);
    void tell(TouchType);
    void lift();
    ScrollView* scrollViewAround() const;
    // Who may turn this widget's touches into scrolling.
    virtual ScrollView* scroller() { return swallows ? scrollViewAround() : nullptr; }

    Ref<TouchListener> listener;
    TouchHandler onTouch;
    ClickHandler onClick;
    EditorHandler onEditor;
    Ref<Node> parts;  // their parent
    int finger = -1;
    bool lost = false;  // a scroll view around it took the finger over
    bool swallows = true;
    bool enabled = true;
    bool highlighted = false;
};

// A picture that takes the widget's size once one is set.
struct ImageView : Widget {
    static ImageView* create(Str picture = "");
    ImageView();

    void setPicture(Str picture);  // "" shows nothing
    // Corners keep their size when the picture is stretched.
    void setNineSlice(bool);
    void setInsets(Insets);
    Sprite* getSprite() const;

    void setContentSize(const Size&) override;
    void setColor(Color3) override;
    void setProgram(Program*) override;

 private:
    void show(Ref<Sprite>);
    void fit();

    std::string picture;
    Ref<Sprite> sprite;
    Insets insets;
    bool sized = false;
};

// A picture with a title. Where the pressed or the disabled picture is missing, the normal one is shown darker or
// paler.
struct Button : Widget {
    static Button* create(Str normal = "", Str pressed = "", Str disabled = "");
    Button();

    void setPictures(Str normal, Str pressed, Str disabled);
    void setInsets(Insets);  // for all three
    Str getPicture() const { return normal; }
    Text* getTitle() const;
    void setTitleText(Str);
    std::string getTitleText() const;

    void setContentSize(const Size&) override;
    void setColor(Color3) override;
    void setProgram(Program*) override;

 protected:
    void onWidgetState() override;
    bool isForFingers() const override { return true; }

 private:
    void fit();

    std::string normal, pressed, disabled;
    Ref<ImageView> picture;
    Ref<Text> title;
    bool sized = false;
};

// Shows its picture from the left, or from the right, as far as the percentage says.
struct LoadingBar : Widget {
    static LoadingBar* create(Str picture = "");
    LoadingBar();

    void setPicture(Str);
    // The filling keeps its rounded ends and grows with the percentage.
    void setInsets(Insets);
    void setPercent(float);  // clamped to 0 … 100
    float getPercent() const;
    void setFromRight(bool);

    void setContentSize(const Size&) override;
    void setColor(Color3) override;
    void setProgram(Program*) override;

 private:
    void rebuild();
    void fit();

    std::string picture;
    Ref<ProgressTimer> bar;  // or
    Ref<NineSlice> filling;
    std::optional<Insets> insets;
    float percent = 100;
    bool fromRight = false;
    bool sized = false;
};

struct CheckBox : Widget {
    enum Event { selected, unselected };  // for the editor listener

    static CheckBox* create(Str off = "", Str on = "");
    CheckBox();

    void setPictures(Str off, Str on);
    void setSelected(bool);
    bool isSelected() const;
    Fn<CheckBox*, bool /*selected*/> onChanged;  // the player's taps only

    void setContentSize(const Size&) override;
    void setColor(Color3) override;

 protected:
    void onWidgetTouch(TouchType) override;
    void onWidgetState() override;
    bool isForFingers() const override { return true; }

 private:
    std::string off, on;
    Ref<ImageView> picture;
    bool chosen = false;
    bool sized = false;
};

// Holds other nodes. Draws nothing until it gets a background; can clip what it holds.
struct Panel : Widget {
    Panel();

    void setBackground(Color3, uint8_t opacity);
    void setClipping(bool);
    bool isClipping() const;

    void draw(Batch&) override;

 protected:
    bool clipsChildren() const override;
    void drawClip(Batch&) override;

 private:
    void fill(Batch&, Color4) const;

    Color3 background;
    uint8_t backgroundOpacity = 0;
    bool clipping = false;
};

}  // namespace engine
