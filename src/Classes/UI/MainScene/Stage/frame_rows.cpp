#include "Classes/UI/MainScene/Stage/frame_rows.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/TipsUI.h"

constexpr Color3 nameInk{66, 83, 130};

void layMonsterFrames(Node* holder, const std::vector<unsigned>& monsterIds, int level) {
    constexpr uint8_t boss = 3;
    constexpr float gap = 4;
    holder->removeAllChildren();
    for (float x = 0; const unsigned monsterId : monsterIds) {
        const auto* monster = qd::getTemplate<qd::MonsterTemplate>(monsterId);
        if (!monster) continue;
        FrameWidget* head = FrameWidget::createMonsterFrame(frameQualityOf(*monster), monster->icon);
        const bool isBoss = monster->type == boss;
        const float width = head->getContentSize().width * (isBoss ? 2 : 1);  // a boss has the longer name
        head->setAnchorPoint({0.5f, 0});
        head->setPosition(x + width / 2, 0);
        if (isBoss) head->setScale(1.2f);
        head->setTips(TipsUI::create(head, FrameWidget::monster, monster, level));
        holder->addChild(head);
        Text* name = Text::create(monster->name, ResourceName::fontWQYWMH, 15);
        name->setTextColor(nameInk);
        name->setBox(width);
        name->setPosition(head->getX(), -9);
        holder->addChild(name);
        x += width + gap;
    }
}

int layItemFrames(Node* holder, const std::vector<unsigned>& itemIds, float scale, int perRow, float gap) {
    holder->removeAllChildren();
    int laid = 0;
    for (const unsigned itemId : itemIds) {
        const auto* item = qd::getTemplate<qd::ItemTemplate>(itemId);
        if (!item) continue;
        FrameWidget* frame = FrameWidget::createItemFrame(itemId);
        const Size room = frame->getContentSize();
        frame->setAnchorPoint({0, 0});
        frame->setScale(scale);
        const bool isBelow = laid >= perRow;
        frame->setPosition((isBelow ? laid - perRow : laid) * (room.width * scale + gap),
                           isBelow ? -room.height * scale : 0);
        frame->setTips(TipsUI::create(frame, FrameWidget::item, item));
        holder->addChild(frame);
        ++laid;
    }
    return laid;
}
