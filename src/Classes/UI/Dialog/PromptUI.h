#pragma once

#include "Classes/UI/Screen.h"

struct GuideEvent;

// The game's one dialog: a text, OK and Cancel. Texts come translated.
class PromptUI : public Screen<PromptUI> {
 public:
    // --- On the window stack, in the middle of the window ---
    static void showMessage(Str content);
    // The buttons raise events; "" raises none.
    static void showWithEventName(Str content, Str okEvent, Str cancelEvent);
    static void showWithEventName(Str content, Str okText, Str cancelText, Str okEvent, Str cancelEvent);
    static void showWithEventNameAndTitle(Str content, Str okText, Str cancelText, Str okEvent, Str cancelEvent);
    // The buttons call functions. Wrap what needs a screen in its whileAlive().
    static void showWithCallback(Str content, Fn<> ok);
    static PromptUI* showWithCallback(Str content, Str okText, Str cancelText, Fn<> ok, Fn<> cancel);
    static void showWithCallbackAndTitle(Str content, Str okText, Str cancelText, Fn<> ok, Fn<> cancel);

    // --- Elsewhere ---
    static void showWithUI(Str content, Str okText, Str cancelText, Str okEvent, Str cancelEvent, KLWidget* parent);
    static PromptUI* showWithCallbackInRunningScene(Str content, Str okText, Str cancelText, Fn<> ok, Fn<> cancel);
    // The caller adds it.
    static PromptUI* createPromptUI(Str content, Str okText, Str cancelText, Fn<> ok, Fn<> cancel);

    static PromptUI* createWithLayout();
    void setContent(Str text);  // grows with a long text; what the window has no room for scrolls
    void setOkText(Str text) { okText->setString(text); }
    void setCancelText(Str text) { cancelText->setString(text); }
    void setOkEvent(Str name) { okEvent = name; }
    void setCancelEvent(Str name) { cancelEvent = name; }
    void setOkCallBack(Fn<> act) { okCallback = std::move(act); }
    void setCancelCallBack(Fn<> act) { cancelCallback = std::move(act); }
    // Where "Cancel" ends the game or loses something: the back key doesn't say so for the player, and Enter says OK.
    void leaveCancelToFingers();

    // --- The tutorial ---
    Button* getOkButton() const { return okButton; }
    void guideOkButtonClick(GuideEvent*);

    void initFields() override;
    void onEnter() override;
    void onLoseFocus() override;

    // --- Kept for other callers ---
    static KLWidget* createWithCallback(Str content, Str okText, Str cancelText, Fn<> ok, Fn<> cancel);

 private:
    struct Texts {
        Str content;
        Str ok;
        Str cancel;
    };
    static PromptUI* ask(const Texts&, Fn<> ok, Fn<> cancel);
    static PromptUI* ask(const Texts&, Str okEvent, Str cancelEvent);
    void popIn(Vec2 middle, float size);
    void popInWindow(float size = 2);
    void growBy(float height);
    void addScrollBar();
    void answer(Fn<>& callback, Str event);

    Child<ImageView> outerPanel{this, "backimage"};
    Child<Button> okButton{this, "backimage/OKbtn"};
    Child<Text> okText{this, "backimage/OKbtn/Text_11"};
    Child<Button> cancelButton{this, "backimage/canclebtn"};
    Child<Text> cancelText{this, "backimage/canclebtn/Text_11_Copy"};
    Child<ImageView> contentPanel{this, "backimage3"};
    ScrollView* contentView = nullptr;
    Text* contentLabel = nullptr;
    Node* scrollBar = nullptr;

    Fn<> okCallback;
    Fn<> cancelCallback;
    std::string okEvent;
    std::string cancelEvent;
    bool answered = false;
};
