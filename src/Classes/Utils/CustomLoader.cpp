#include "Classes/Utils/CustomLoader.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/Utils/SpriteFactory.h"

namespace {

// A layout names its texts by their keys in the string table.
void translate(LayoutNode& node) {
    for (const char* key : {"text", "hint"}) {
        const auto found = node.own.find(key);
        if (found != node.own.end()) found->second = getUIString(found->second.asText());
    }
    for (LayoutNode& child : node.children) translate(child);
}

// The recurring parts of the interface, by name: a layout writes "back primary 180,56" and gets the yellow button.
std::map<std::string, LayoutNode, std::less<>> knownStyles;

const auto& styles() {
    if (const auto file = knownStyles.empty() ? readLayout("csd/styles.lay") : nullptr) {
        for (const LayoutNode& style : file->root.children) knownStyles[style.name] = style;
    }
    return knownStyles;
}

// What the line itself says holds over its style.
void applyStyle(LayoutNode& node) {
    if (const auto found = styles().find(node.custom); found != styles().end()) {
        const LayoutNode& style = found->second;
        node.cls = style.cls;
        node.custom = style.custom;
        if (node.size == Size{}) node.size = style.size;
        if (!node.anchor) node.anchor = style.anchor;
        if (node.color == Color3{}) node.color = style.color;
        if (node.opacity == 255) node.opacity = style.opacity;
        node.off |= style.off;
        node.through |= style.through;
        node.own.insert(style.own.begin(), style.own.end());
    }
    for (LayoutNode& child : node.children) applyStyle(child);
}

// A root with "file=…" has all that stands in that layout, under a class of its own.
void takeOverLikeness(LayoutFile& file) {
    const auto like = file.root.own.find("file");
    const auto model = like == file.root.own.end() ? nullptr : readLayout(like->second.asText());
    if (!model) return;
    file.root.children = model->root.children;
    file.sheets = model->sheets;
}

std::unique_ptr<LayoutFile> readOrComplain(Str fileName, const char* function, int line) {
    auto file = readLayout(fileName);
    if (file) {
        takeOverLikeness(*file);
        applyStyle(file->root);
        translate(file->root);
    } else {
        checkFailed(__FILE__, function, line, ("no layout " + fileName).c_str());
    }
    return file;
}

std::string optionText(const LayoutNode& node, const char* key) {
    const auto found = node.own.find(key);
    return found == node.own.end() ? "" : found->second.asText();
}

// What an "audio" line of a layout holds; whoever plays the layout finds it on the node.
struct AudioComponent : Object {
    std::string file;
    bool loop = false;
    float volume = 1;
};

Node* audioNode(const LayoutNode& options) {
    Node* node = make<Node>();
    NodeReader().setPropsFromOptions(node, options);
    auto sound = Ref<AudioComponent>::adopt(new AudioComponent);
    sound->file = optionText(options, "file");
    if (const auto loop = options.own.find("loop"); loop != options.own.end()) sound->loop = loop->second.asBool();
    if (const auto volume = options.own.find("vol"); volume != options.own.end())
        sound->volume = volume->second.asFloat();
    node->userObject = sound;
    return node;
}

// Pages and lists take only what fits them.
void adopt(Node* parent, Node* child) {
    if (auto* pages = dynamic_cast<PageView*>(parent)) {
        if (auto* page = dynamic_cast<Panel*>(child)) pages->insertPage(page);
    } else if (auto* list = dynamic_cast<ListView*>(parent)) {
        if (auto* item = dynamic_cast<Widget*>(child)) list->insertItem(item);
    } else {
        parent->addChild(child);
    }
}

void bindWidget(Widget* widget, CallbackBinder* around) {
    auto* own = dynamic_cast<CallbackBinder*>(widget);
    CallbackBinder* const binder = own ? own : around;
    if (binder && widget->callbackType == "Click") {
        if (auto handler = binder->onLocateClickCallback(widget->callbackName)) widget->setClickListener(handler);
    } else if (binder && widget->callbackType == "Touch") {
        if (auto handler = binder->onLocateTouchCallback(widget->callbackName)) widget->setTouchListener(handler);
    } else if (binder && widget->callbackType == "Event") {
        if (auto handler = binder->onLocateEventCallback(widget->callbackName)) widget->setEditorListener(handler);
    }
    for (const auto& child : widget->getChildren()) {
        if (auto* below = dynamic_cast<Widget*>(child.get())) bindWidget(below, binder);
    }
}

}  // namespace

std::string layoutPathOf(Str className) {
    const auto found = classToResourcePath.find(className);
    return found == classToResourcePath.end() ? "" : found->second;
}

CustomLoader* CustomLoader::getInstance() {
    static auto* only = new CustomLoader;
    return only;
}

void CustomLoader::forgetStyles() { knownStyles.clear(); }

CustomLoader::CustomLoader() { registerStockReaders(); }

void CustomLoader::registReaderObject(Str readerName, std::function<Object*()> creator) {
    ObjectFactory::get().registerClass(readerName, std::move(creator));
}

Node* CustomLoader::createNode(Str fileName) {
    const size_t dot = fileName.rfind('.');
    const std::string suffix = dot == std::string::npos ? "" : fileName.substr(dot + 1);
    if (suffix != "csb" && suffix != "json" && suffix != "layoutJson") return nullptr;
    return getInstance()->nodeFromPackedFile(fileName);
}

Node* CustomLoader::nodeFromPackedFile(Str fileName) {
    const auto file = readOrComplain(fileName, __func__, __LINE__);
    return file ? loadSheetsAndFinish(*file) : nullptr;
}

Node* CustomLoader::loadSheetsAndFinish(const LayoutFile& file) {
    for (const std::string& sheet : file.sheets) SpriteFrames::get().addSheet(sheet);
    return finish(file);
}

void CustomLoader::createNodeAnsc(Str fileName, Fn<KLWidget*> done, Fn<> failed) {
    const std::shared_ptr<LayoutFile> file = readOrComplain(fileName, __func__, __LINE__);
    if (!file) return failed();

    const auto build = [file, done, failed] {
        auto* screen = dynamic_cast<KLWidget*>(getInstance()->finish(*file));
        screen ? done(screen) : failed();
    };
    if (file->sheets.empty()) return build();

    // A sheet whose picture is missing counts too: its pictures show as boxes.
    const auto waiting = std::make_shared<size_t>(file->sheets.size());
    for (const std::string& sheet : file->sheets) {
        Textures::get().loadAsync(pictureOfSheet(sheet), [sheet, waiting, build](Texture* picture) {
            if (picture) {
                SpriteFrames::get().addSheet(sheet, picture);
            } else {
                log("%s load error", sheet.c_str());
            }
            if (--*waiting == 0) build();
        });
    }
}

Node* CustomLoader::finish(const LayoutFile& file) {
    Node* root = nodeFromOptions(file.root);
    if (auto* screen = dynamic_cast<KLWidget*>(root)) {
        bindCallback(screen);
        screen->lift();
        screen->initFields();
    }
    return root;
}

Node* CustomLoader::nodeFromOptions(const LayoutNode& options) {
    Node* node = nullptr;
    if (options.custom.empty() && options.cls == "layout") {
        node = nestedLayout(options);
    } else if (options.custom.empty() && options.cls == "audio") {
        node = audioNode(options);
    } else {
        const std::string name = options.custom.empty() ? options.cls : options.custom;
        auto* reader = dynamic_cast<NodeReader*>(ObjectFactory::get().createObject(name + "Reader"));
        if (reader) {
            node = reader->createNodeFromOptions(options);
        } else {
            logOnce(name, "layouts name %s, which nobody has registered", name.c_str());
        }
    }
    if (!node) return nullptr;
    for (const LayoutNode& child : options.children) {
        if (Node* built = nodeFromOptions(child)) adopt(node, built);
    }
    if (auto* widget = dynamic_cast<KLWidget*>(node)) widget->bindMembers();
    return node;
}

Node* CustomLoader::nestedLayout(const LayoutNode& options) {
    const std::string path = optionText(options, "file");
    if (path.empty()) return nullptr;
    if (nesting.contains(path)) {
        logError("%s places itself within itself", path.c_str());
        return nullptr;
    }
    const auto file = readOrComplain(path, __func__, __LINE__);
    if (!file) return nullptr;
    nesting.insert(path);
    Node* node = loadSheetsAndFinish(*file);
    nesting.erase(path);
    if (!node) return nullptr;
    NodeReader().setPropsFromOptions(node, options);
    if (Action timeline = layoutTimeline(*file)) node->runAction(timeline);
    return node;
}

void CustomLoader::bindCallback(Widget* widget) {
    CallbackBinder* around = nullptr;
    for (Node* node = widget->getParent(); node && !around; node = node->getParent()) {
        around = dynamic_cast<CallbackBinder*>(node);
    }
    bindWidget(widget, around);
}
