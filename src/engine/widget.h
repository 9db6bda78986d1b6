#pragma once

#include "engine/input.h"
#include "engine/sprite.h"

namespace engine {

struct ScrollView;
struct Text;

// A node that reacts to fingers: a touch that begins inside it belongs to it until the finger
// lifts. Lifted inside it is a click, outside or taken over by a scroll view it is cancelled.
struct Widget : Node {
    using TouchHandler = Fn<Widget* /*sender*/, TouchType>;
    using ClickHandler = Fn<Widget* /*sender*/>;
    using EditorHandler = Fn<Widget* /*sender*/, int /*what*/>;

    Widget();
    ~Widget() override;

    // One listener of each kind; the newest counts. A touch or click listener switches touch on.
    void setTouchListener(TouchHandler);
    void setClickListener(ClickHandler);
    // What happened besides touches; the number is the kind's own: CheckBox::Event, TextField::Event …
    void setEditorListener(EditorHandler);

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
    bool isHighlighted() const;

    // Inside the content area, and not clipped away by a panel or scroll view around it.
    bool isTouchedAt(Vec2 world) const;

    Touch touch;  // the latest one
    std::string callbackType;  // from the layout: "Click", "Touch", "Event" or ""
    std::string callbackName;

 protected:
    // What a kind of widget does itself, before its listeners hear of the touch.
    virtual void onWidgetTouch(TouchType) {}
    // Enabled or highlighted has changed.
    virtual void onWidgetState() {}
    void tellEditorListener(int what);
    bool passesOpacity() const override { return true; }

 private:
    friend struct ScrollView;
    bool touchBegan(Touch&);
    void touchMoved(Touch&);
    void touchEnded(Touch&, TouchType);
    void tell(TouchType, const Touch&);
    ScrollView* scrollViewAround() const;

    Ref<TouchListener> listener;
    TouchHandler onTouch;
    ClickHandler onClick;
    EditorHandler onEditor;
    bool touchEnabled = false;
    bool swallows = true;
    bool enabled = true;
    bool highlighted = false;
    bool taken = false;  // a scroll view around it took the touch over
};

struct ImageView : Widget {
    static ImageView* create(Str picture = "");
    bool init() override;

    void setPicture(Str picture);  // "" shows nothing
    // Stretches the middle of the picture and keeps its corners; without, the whole is stretched.
    void setNineSlice(bool);
    void setInsets(Insets);
    Sprite* getSprite() const;

    void setContentSize(const Size&) override;
    void setProgram(Program*) override;

 private:
    void rebuild();

    std::string picture;
    Ref<Sprite> sprite;
    Insets insets;
    bool nineSlice = false;
    bool sized = false;  // a size was asked for, so pictures no longer decide it
};

// A title on up to three pictures. A missing pressed or disabled picture is made from the normal one.
struct Button : Widget {
    static Button* create(Str normal = "", Str pressed = "", Str disabled = "");
    bool init() override;

    void setPictures(Str normal, Str pressed, Str disabled);
    void setInsets(Insets);  // nine-slice for all three
    Text* getTitle() const;
    void setTitleText(Str);
    std::string getTitleText() const;

    void setContentSize(const Size&) override;
    void setProgram(Program*) override;

 protected:
    void onWidgetState() override;

 private:
    void placeParts();

    std::string names[3];
    Ref<ImageView> picture;
    Ref<Text> title;
    Insets insets;
    bool nineSlice = false;
    bool sized = false;
};

// Shows the left part of a picture, or the right one, as wide as the percentage says.
struct LoadingBar : Widget {
    static LoadingBar* create(Str picture = "");
    bool init() override;

    void setPicture(Str);
    void setPercent(float);  // clamped to 0 … 100
    float getPercent() const;
    void setFromRight(bool);

    void setContentSize(const Size&) override;
    void setProgram(Program*) override;

 private:
    void showPart();

    Ref<Sprite> sprite;
    Rect whole;  // the picture's part that stands for 100 percent
    float percent = 100;
    bool fromRight = false;
    bool sized = false;
};

struct CheckBox : Widget {
    enum Event { selected, unselected };  // for the editor listener

    static CheckBox* create(Str off = "", Str on = "");
    bool init() override;

    void setPictures(Str off, Str on);
    void setSelected(bool);
    bool isSelected() const;
    Fn<CheckBox*, bool /*selected*/> onChanged;  // the player's taps only

    void setContentSize(const Size&) override;

 protected:
    void onWidgetTouch(TouchType) override;
    void onWidgetState() override;

 private:
    Ref<ImageView> off;
    Ref<ImageView> on;
    bool chosen = false;
};

// Holds other nodes. Draws nothing until it gets a background; can clip what it holds.
struct Panel : Widget {
    Panel();

    void setBackground(Color3, uint8_t opacity);
    void setClipping(bool);
    bool isClipping() const;

    void draw(Batch&) override;

 private:
    Color4 background{0, 0, 0, 0};
    bool clipping = false;
};

}  // namespace engine
