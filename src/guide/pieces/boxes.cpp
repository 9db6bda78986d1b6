#include "guide/pieces/boxes.h"

#include "Classes/Utils/CustomLoader.h"

using namespace engine;

namespace {

constexpr int mirrored = 1;

Node* boxWith(const char* layout, const std::string& text) {
    Node* box = CustomLoader::createNode(layout);
    if (auto* words = box ? box->getChild<Text>("text_content") : nullptr) words->setString(text);
    return box;
}

}  // namespace

Node* GuideRemindUI::create(int direction, const std::string& text) {
    Node* box = boxWith("csd/guidesystem/guideinfo.csb", text);
    Node* head = box ? box->getChildByName("image_head") : nullptr;
    const Node* back = box ? box->getChildByName("image_bg") : nullptr;
    if (direction != mirrored || !head || !back) return box;
    head->setScaleX(-head->getScaleX());
    head->setX(2 * back->getX() - head->getX());
    return box;
}

Node* GuideMessageUI::create(const std::string& text) { return boxWith("csd/guidesystem/guidemessage.csb", text); }
