#pragma once

#include <map>
#include <optional>

#include "engine/drawing/text.h"
#include "engine/widgets/list.h"

namespace engine {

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
