#include "Classes/UI/MainScene/Growth/ContentTipsUI.h"

#include "Classes/UI/Widget/Column.h"
#include "Classes/UI/Widget/RichTextUI.h"
#include "Classes/Utils/staging.h"

void ContentTipsUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    coverWindow(backdrop);
    tap(backdrop, 1, [this] { body.close(); });
}

void ContentTipsUI::setContent(Str markup) {
    constexpr float fontSize = 22;
    const float width = view->getContentSize().width;
    RichTextUI* text = RichTextUI::create({width, RichTextUI::getHeight(markup, fontSize, width)}, false);
    text->setContentData(markup, {71, 71, 71}, fontSize);
    Column column(*view);
    column.add(text, 0);
    column.done();
}
