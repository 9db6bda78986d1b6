#include "Classes/UI/MainScene/Chip/ChipNotes.h"

#include <algorithm>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/UITools.h"

namespace {

constexpr float noteGap = 5;

}  // namespace

ChipNotes::ChipNotes(KLWidget* screen, Str panel) {
    screen->atBind([this, screen, panel = std::string(panel)] {
        const auto take = [&](const char* name, Style& style) {
            Text* sample = screen->getChild<Text>(panel + "/" + name);
            if (!sample) return;
            style = {sample->getTextColor(), sample->getFontSize()};
            sample->removeFromParent();
        };
        take("attrType", headerStyle);
        take("attrName", nameStyle);
        take("attrVal", valueStyle);
    });
}

void ChipNotes::begin(ScrollView* target) {
    view = target;
    view->removeAllChildren();
    written.clear();
    depth = noteGap;
}

Size ChipNotes::write(Str words, const Style& style, float x, float maxWidth) {
    Text* text = Text::create(words, ResourceName::fontWQYWMH, style.size, maxWidth);
    text->setTextColor(style.colour);
    text->setAnchorPoint({0, 1});
    text->setPosition(x, -depth);
    view->addChild(text);
    written.push_back(text);
    return text->getContentSize();
}

void ChipNotes::addAttributes(Str headerKey, const qd::AttributeMap& attributes) {
    if (attributes.empty()) return;
    const float x = noteGap + write(getUIString(headerKey) + ": ", headerStyle, noteGap).width;
    for (const auto& [id, value] : attributes) {
        const auto* attribute = qd::getTemplate<qd::AttributeTemplate>(id);
        if (!attribute) continue;
        const float behindName = x + write(attribute->name + ":", nameStyle, x).width + 3;
        depth += write(getAttrValueString(id, value.first, value.second), valueStyle, behindName).height + noteGap;
    }
    depth += noteGap;
}

void ChipNotes::addSetsHeader() {
    depth += write(getUIString("STR_CHIP_GROUP_ATTR") + ": ", headerStyle, noteGap).height + noteGap;
}

void ChipNotes::addSet(const qd::ChipGroupEffectTemplate& set, int fitted, Effects listed) {
    const int most = set.effectList.empty() ? 0 : int(set.effectList.back().count);
    depth +=
        write(format("%s  (%d/%d):", {set.name, std::min(fitted, most), most}), nameStyle, noteGap).height + noteGap;
    for (const qd::GroupEffect& effect : set.effectList) {
        const bool isUnlocked = int(effect.count) <= fitted;
        if (!isUnlocked && listed == unlockedEffects) continue;
        const Style style{isUnlocked ? Color3{25, 141, 39} : Color3{165, 165, 165}, nameStyle.size};
        const std::string prefix = format("(%d)%s:    ", {int(effect.count), getUIString("STR_JIAN")});
        const float taken = write(prefix, style, noteGap).width;
        const float room = view->getContentSize().width - taken - 2 * noteGap;
        depth += write(effect.desc, style, noteGap + taken, room).height + noteGap;
    }
    depth += noteGap;
}

void ChipNotes::addDivider(Node* divider) {
    divider->setY(-depth);
    view->addChild(divider);
    written.push_back(divider);
    depth += divider->getContentSize().height + noteGap;
}

void ChipNotes::addParagraph(Str text) {
    depth += write(text, nameStyle, noteGap, view->getContentSize().width - 2 * noteGap).height + noteGap;
}

void ChipNotes::end() {
    view->setInnerContainerSize({view->getContentSize().width, depth});
    for (Node* node : std::exchange(written, {}))
        node->setY(node->getPosition().y + view->getInnerContainerSize().height);
}
