#pragma once

#include <set>
#include <string>
#include <unordered_map>

#include "Classes/UI/KLWidget.h"

// The layout file of each screen class. registerScreen() fills it.
inline std::unordered_map<std::string, std::string> classToResourcePath;
std::string layoutPathOf(Str className);  // "" for a class that has none

// Builds node trees from layout files, with the game's own classes where the file names them. Texts of a layout are
// keys of the string table. A screen at the root gets its callbacks and its initFields() before it is handed over.
class CustomLoader {
 public:
    static CustomLoader* getInstance();
    static void forgetStyles();  // the next layout reads them anew

    // Null for a missing file, and for a name that doesn't end in "csb", "json" or "layoutJson".
    static Node* createNode(Str fileName);
    // Loads the layout's pictures in the background first. One of the two is called, once.
    static void createNodeAnsc(Str fileName, Fn<KLWidget*> done, Fn<> failed = [] {});

    Node* nodeFromPackedFile(Str fileName);
    Node* nodeFromOptions(const LayoutNode&);
    // Asks the nearest object around each widget that answers callback names.
    void bindCallback(Widget*);

    static void registReaderObject(Str readerName, std::function<Object*()> creator);

 private:
    CustomLoader();
    Node* nestedLayout(const LayoutNode&);
    Node* loadSheetsAndFinish(const LayoutFile&);
    Node* finish(const LayoutFile&);

    std::set<std::string> nesting;  // the files that are being built within another
};
