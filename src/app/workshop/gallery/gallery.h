#pragma once

#include "engine/engine.h"

// Shows what the 2D layer can do, a page a subject. Arrow keys and buttons turn the pages.
class Gallery : public engine::Scene {
 public:
    static Gallery* create(const std::string& page = "");
    static std::vector<std::string> pageNames();
    static bool hasPage(const std::string& name);

 private:
    void build();
    void show(int page);

    engine::Ref<engine::Node> screen;  // in the 960×540 units of the layouts
    engine::Ref<engine::Node> content;
    engine::Text* title = nullptr;
    engine::Text* count = nullptr;
    int current = 0;
};

// One page: fills a paper panel of 920×440 units.
struct GalleryPage {
    const char* name;
    const char* title;
    void (*fill)(engine::Node* paper);
};

void fillActions(engine::Node* paper);
void fillWidgets(engine::Node* paper);
void fillLists(engine::Node* paper);
void fillTexts(engine::Node* paper);
void fillClipping(engine::Node* paper);
void fillParticles(engine::Node* paper);
void fillFigures(engine::Node* paper);
