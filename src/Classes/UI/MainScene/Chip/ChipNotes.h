#pragma once

#include "Classes/UI/KLWidget.h"
#include "core/attribute_map.h"

namespace qd {
struct ChipGroupEffectTemplate;
}

// Writes what chips give into a scroll view, from the top down, between begin() and end(). Its three styles are those
// of the layout's texts "attrType", "attrName" and "attrVal", which it takes out of the layout.
class ChipNotes {
 public:
    enum Effects { unlockedEffects, allEffects };

    ChipNotes(KLWidget* screen, Str panel);

    void begin(ScrollView*);
    void addAttributes(Str headerKey, const qd::AttributeMap&);  // a column beside its header; nothing without any
    void addSetsHeader();
    void addSet(const qd::ChipGroupEffectTemplate&, int fitted, Effects);
    void addDivider(Node*);
    void addParagraph(Str text);
    void end();

 private:
    struct Style {
        Color4 colour;
        float size = 15;
    };
    Size write(Str text, const Style&, float x, float maxWidth = 0);

    Style headerStyle;
    Style nameStyle;
    Style valueStyle;
    ScrollView* view = nullptr;
    std::vector<Node*> written;
    float depth = 0;  // of the next line, from the top
};
