#include "Classes/UI/Widget/ScrollTextUI.h"

#include <cmath>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/ScrollTextTemplate.h"
#include "Classes/Utils/UITools.h"

namespace {

constexpr int slots = 10;
constexpr const char* timer = "ScrollTextUI::addText";

Color3 rgb(int red, int green, int blue) {
    return {static_cast<uint8_t>(red), static_cast<uint8_t>(green), static_cast<uint8_t>(blue)};
}

void paint(Text* label, bool isGain) {
    const ScrollTextTemplate& s = scrollTextTmpl;
    if (isGain) {
        label->setTextColor(rgb(s.addAttrR, s.addAttrG, s.addAttrB));
        label->setOutline(rgb(s.addAttrStrokeR, s.addAttrStrokeG, s.addAttrStrokeB), 1);
    } else {
        label->setTextColor(rgb(s.subAttrR, s.subAttrG, s.subAttrB));
        label->setOutline(rgb(s.subAttrStrokeR, s.subAttrStrokeG, s.subAttrStrokeB), 1);
    }
}

// "" for a change that isn't worth telling.
std::string changeText(unsigned attrId, float change) {
    const auto* attribute = qd::getTemplate<qd::AttributeTemplate>(attrId);
    if (!attribute) {
        log("error attr id = %d", attrId);
        return "";
    }
    const std::string amount = getAttrValueString(attrId, std::abs(change), std::abs(change));
    return amount == "0" ? "" : attribute->name + (change > 0 ? ": +" : ": -") + amount;
}

}  // namespace

// --- The queue ---

void ScrollTextUI::showText(unsigned attrId, float change) {
    ScrollTextData data;
    data.attrId = attrId;
    data.value = change;
    data.kind = change > 0 ? ScrollTextData::gain : ScrollTextData::loss;
    enqueue(data);
}

void ScrollTextUI::showAddString(Str text) { enqueue({0, 0, text, ScrollTextData::gain, {}, {}, 0}); }

void ScrollTextUI::showSubString(Str text) { enqueue({0, 0, text, ScrollTextData::loss, {}, {}, 0}); }

void ScrollTextUI::showTextWithColor(Str text, Color3 colour, Color4 outline, int outlineWidth) {
    enqueue({0, 0, text, ScrollTextData::ownColours, colour, outline, outlineWidth});
}

void ScrollTextUI::enqueue(ScrollTextData data) {
    if (data.text.empty() && data.value == 0) return;
    queue.push_back(std::move(data));
    startSchedule();
}

void ScrollTextUI::clearText() {
    endSchedule();
    queue.clear();
    for (const auto& [at, text] : std::exchange(_txtMap, {}))
        if (text) text->removeFromParent();
}

void ScrollTextUI::setNode(Node* carrier) {
    endSchedule();
    node = carrier;
    if (!queue.empty()) startSchedule();
}

void ScrollTextUI::startSchedule() {
    if (!node || node->isScheduled(timer)) return;
    node->schedule(timer, [](float) { showText(); }, {scrollTextTmpl.showInterval});
}

void ScrollTextUI::endSchedule() {
    if (node) node->unschedule(timer);
}

void ScrollTextUI::showText() {
    auto* text = make<ScrollTextUI>();
    if (text->setData(queue.front())) {
        const int oldest = ((slot - scrollTextTmpl.showCount) % slots + slots) % slots;
        if (ScrollTextUI* pushedOut = _txtMap[oldest]) pushedOut->txtEnd();
        text->setTag(slot);
        _txtMap[slot] = text;
        slot = (slot + 1) % slots;
    }
    queue.pop_front();
    if (queue.empty()) endSchedule();
}

// --- One text ---

bool ScrollTextUI::init() {
    label = Text::create("", scrollTextTmpl.fontName, static_cast<float>(scrollTextTmpl.fontSize));
    addChild(label);
    setScale(2);
    return true;
}

bool ScrollTextUI::setData(const ScrollTextData& data) {
    label->setString(data.text.empty() ? changeText(data.attrId, data.value) : data.text);
    if (label->getString().empty()) return false;
    if (data.kind == ScrollTextData::ownColours) {
        label->setTextColor(data.color);
        label->setOutline(data.outlineColor, data.outlineWidth);
    } else {
        paint(label, data.kind == ScrollTextData::gain);
    }
    const Size window = Director::get().getVisibleSize();
    setPosition(window.width * scrollTextTmpl.showXpercent, window.height * scrollTextTmpl.showYpercent);
    Director::get().getRunningScene()->addChild(this);
    rise();
    return true;
}

void ScrollTextUI::rise() {
    const ScrollTextTemplate& s = scrollTextTmpl;
    const Action life = sequence(scaleTo(s.scale1Time, s.scale1), scaleTo(s.scale2Time, s.scale2), delay(s.showTime),
                                 fadeOut(s.fadeTime));
    label->runAction(sequence(together(life, moveTo(life->getDuration(), {0, s.moveY})), call([this] { txtEnd(); })));
}

void ScrollTextUI::txtEnd() {
    _txtMap.erase(getTag());
    removeFromParent();
}
