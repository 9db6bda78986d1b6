#include "Classes/Action/TextChangeAction.h"

#include "Classes/UI/Widget/NumericLabel.h"

using namespace engine;

namespace {

template <class Label>
bool writeOn(Node* node, int number) {
    auto* label = dynamic_cast<Label*>(node);
    if (label) label->setString(toString(number));
    return label;
}

bool showNumberOn(Node* node, int number) {
    return writeOn<NumericLabel>(node, number) || writeOn<BitmapText>(node, number) || writeOn<Text>(node, number);
}

}  // namespace

TextChangeAction* TextChangeAction::create(float seconds, int from, int to) {
    auto* action = make<TextChangeAction>();
    action->initWithDuration(seconds, from, to);
    return action;
}

bool TextChangeAction::initWithDuration(float seconds, int first, int last) {
    from = first;
    to = last;
    return IntervalAction::initWithDuration(seconds);
}

void TextChangeAction::startWithTarget(Node* node) {
    IntervalAction::startWithTarget(node);
    if (!showNumberOn(node, from)) checkFailed(__FILE__, __func__, __LINE__, "the target shows a text");
}

void TextChangeAction::update(float t) {
    const float span = static_cast<float>(to) - static_cast<float>(from);
    showNumberOn(getTarget(), t < 1 ? static_cast<int>(from + span * t) : to);
}
