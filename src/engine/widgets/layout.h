#pragma once

#include <map>
#include <optional>

#include "engine/drawing/text.h"
#include "engine/widgets/list.h"

namespace engine {

// A layout, written as text. 960x540 units, y grows upwards, two blanks deeper means inside; # begins a remark.
//
//     sheet ui/bag/bag.plist                a sheet of pictures that must be there first
//     bag BagPageUI 0,0 960x540             name, kind, place, size; exactly one node stands at the edge
//       room scenery 480,270 pic=ui/bag/guard-room.png
//       btnSell primary 622,73 120x48 "STR_SELL"
//     move confetti y 0=420 50=310          a node's x y scaleX scaleY rot alpha or show, at frames of 1/60 s
//
// The name is how the screen finds it ("page/btnSell"). Several alike are one line: curr,amount and pocket{0..3}, each
// "step=97,0" from the last; "tag=1.." counts on.
//
// The kind is a stock one (below), a style of csd/styles.lay, or the name of a registered class.
//     node  panel  scroll  page  list       hold others; placed by their lower left corner, all else by its middle
//     image  sprite  bar  slider  particle  button  check  text  atlas  bitmap  field
//     layout file=csd/mail/MailRow.csb      another layout; on the root of a file, "file=" takes over its children
//     audio file=NAME loop vol=0.5
//
// The place is "x,y" or "fill" (as large as its parent) or "-" (side by side, in rows from the upper left).
//
// Then, in any order,
//     "STR_SELL"                            the text: a key of the string table, or the words themselves
//     anchor=0,0.5  scale=2  scale=-1,1  rot=90  z=-1  alpha=38  col=1b1f3b  tag=3
//     hide  off  through                    unseen; takes no touch; lets touches pass to what lies below
//     pic= pressed= disabled=               pictures; slice=LEFT,TOP,RIGHT,BOTTOM borders that don't stretch
//     face=fonts/bold.ttf font=18 outline=1b1f3b:2 align=left|centre|right    letters
//     box=200                               a wider text shrinks, then ends in a "…"
//     hint="Your name" password             of a field
//     pct=50                                how full a bar is
//     bg=1b1f3b:153 cover=1                 a panel's colour and opacity; with cover nothing below can be tapped
//     dir=vertical|horizontal|both inner=400x900    of what scrolls
//     click=onBtnSell  touch=…  event=…     asks the screen for the handler of that name
//     keys=back,enter                       the back key presses it; the keys' ring begins there
//     keys=Q                                in a fight this key touches it
//
// A picture that doesn't exist shows as a box with its name. A mistake is one line in the log, and the rest is read.

// One node of a layout file.
struct LayoutNode {
    std::string cls;     // the stock kind, as "button"; or "layout" or "audio"
    std::string custom;  // the game's own class, else ""
    std::string name;
    Vec2 position;
    std::optional<Vec2> anchor;  // none: the kind's own
    Vec2 scale{1, 1};
    Size size;  // {0, 0}: the kind's own
    float rotation = 0;
    int z = 0;
    int tag = -1;
    bool visible = true;
    uint8_t opacity = 255;
    Color3 color;
    bool off = false;          // takes no touch
    bool through = false;      // doesn't swallow touches
    std::string callbackType;  // "Click", "Touch", "Event" or ""
    std::string callbackName;
    // What only some kinds have, under the option's name: "pic", "text", "font", "file" …
    ValueMap own;
    std::vector<LayoutNode> children;
};

// How one property of one node changes over time.
struct LayoutTrack {
    std::string path;      // "": the root
    std::string property;  // x y scaleX scaleY rot alpha show
    std::vector<std::pair<int /*frame, 60 a second*/, float>> keys;
};

struct LayoutFile {
    std::vector<std::string> sheets;
    LayoutNode root;
    std::vector<LayoutTrack> tracks;
};

// Reads the packed file, else the ".lay" text of the same name. Null: there is neither. What is wrong in it is told in
// one log line; the rest is read, and an unreadable file shows as a grey box.
std::unique_ptr<LayoutFile> readLayout(Str path);
std::unique_ptr<LayoutFile> parseLayout(std::string_view text, Str nameInLog);
std::string packLayout(Str text);
// Plays the file's tracks once, on its root node. Empty when there are none.
Action layoutTimeline(const LayoutFile&);

// Makes the nodes of one kind. This one makes plain nodes.
struct NodeReader : Object {
    virtual ValueMap createOptions(const Value& editorForm);
    virtual void setPropsFromOptions(Node*, const LayoutNode&);
    virtual Node* createNodeFromOptions(const LayoutNode&);
};

// Answers the callback names that a layout gives its widgets.
struct CallbackBinder : Interface {
    virtual Widget::TouchHandler onLocateTouchCallback(Str) { return {}; }
    virtual Widget::ClickHandler onLocateClickCallback(Str) { return {}; }
    virtual Widget::EditorHandler onLocateEventCallback(Str) { return {}; }
};

// Creates objects by name: layout readers, and whatever the game registers.
struct ObjectFactory {
    static ObjectFactory& get();
    void registerClass(Str name, std::function<Object*()> creator);
    Object* createObject(Str name);  // null: unknown

 private:
    std::map<std::string, std::function<Object*()>, std::less<>> creators;
};

// The 18 stock kinds, each under its name + "Reader".
void registerStockReaders();

}  // namespace engine
