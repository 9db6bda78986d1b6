#pragma once

#include <string>
#include <vector>

#include "Classes/UI/Widget/FrameWidget.h"

namespace qd {
struct MoneyTemplate;
struct MonsterTemplate;
struct SpellTemplate;
}  // namespace qd

// Describes an item, a currency, a monster or a spell beside the node that the player has pressed, over everything
// else.
//
//     frame->setTips(TipsUI::create(frame, FrameWidget::item, record));
class TipsUI : public Node {
 public:
    using Kind = FrameWidget::FrameWidgetType;

    static TipsUI* create(Node* target, Kind, const qd::MonsterTemplate*, int level);
    static TipsUI* create(Node* target, Kind, const qd::ItemTemplate*);
    static TipsUI* create(Node* target, Kind, const qd::MoneyTemplate*);
    static TipsUI* create(Node* target, const qd::SpellTemplate*);

    void show();  // drawn anew each time; nothing without a record, or beside a node that isn't on the stage
    void hide();

    // A line of what a chip may turn out to have. Without a value it tells of the chip's crew.
    struct Property {
        std::string value;
        std::string name;
    };
    static std::vector<Property> chipProperties(unsigned itemId);

 private:
    // What items, currencies and monsters have in common.
    struct Subject {
        FrameWidget* frame = nullptr;
        int quality = 1;
        std::string name;
        std::string description;
        int level = 0;
        std::vector<Property> properties;
    };
    static TipsUI* beside(Node* target, Kind);
    Subject subject() const;  // without a frame when the record is missing

    // From the upper left corner downwards, at a cursor.
    bool drawTips();
    float drawHead(const Subject&);  // gives the width of the whole
    void drawProperty(const Property&);
    void drawDamageTypes();
    void drawPrice(float lineHeight);
    void drawDescription(Str text, float lineWidth);
    void drawBackground(float width);
    Size put(Node*, Vec2 anchor = {0, 1});

    void addToFitNode();

    Weak<Node> targetNode;
    Kind kind = FrameWidget::item;
    const qd::MonsterTemplate* monsterTemplate = nullptr;
    const qd::ItemTemplate* itemTemplate = nullptr;
    const qd::MoneyTemplate* moneyTemplate = nullptr;
    const qd::SpellTemplate* spellTemplate = nullptr;
    int monsterLevel = -1;
    Vec2 cursor;
};
