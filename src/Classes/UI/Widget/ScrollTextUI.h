#pragma once

#include <deque>
#include <map>
#include <string>

#include "Classes/UI/KLWidget.h"

// A floating text that waits for its turn.
struct ScrollTextData {
    enum Kind { gain, loss, ownColours };

    unsigned attrId = 0;
    float value = 0;
    std::string text;  // "": the attribute has changed by the value
    Kind kind = gain;
    Color3 color;
    Color4 outlineColor;
    int outlineWidth = 0;
};

// Short texts that rise from the middle of the screen, one after the other: "Armour: +12". How they look, how fast they
// come and how many are seen at once stands in tpl_scrollText.json.
class ScrollTextUI : public KLWidget {
 public:
    static void showText(unsigned attrId, float change);
    static void showAddString(Str text);
    static void showSubString(Str text);
    static void clearText();  // those that wait, and those that are seen

    // Whose timer releases the texts. They wait while there is none, or it is gone.
    static void setNode(Node*);

    bool init() override;

    // --- Kept for other callers ---
    static void showTextWithColor(Str text, Color3, Color4 outline, int outlineWidth);

 private:
    static void enqueue(ScrollTextData);
    static void startSchedule();
    static void endSchedule();
    static void showText();  // the first that waits

    bool setData(const ScrollTextData&);  // false: there is nothing to say
    void rise();
    void txtEnd();

    static inline Weak<Node> node;
    static inline std::deque<ScrollTextData> queue;
    static inline std::map<int, Weak<ScrollTextUI>> _txtMap;  // by slot
    static inline int slot = 0;

    Text* label = nullptr;
};
