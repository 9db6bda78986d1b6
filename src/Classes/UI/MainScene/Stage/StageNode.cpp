#include "Classes/UI/MainScene/Stage/StageNode.h"

#include <algorithm>

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/FrameWidget.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/KLCreateGLProgram.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"

namespace {

constexpr float headSize = 0.85f;
constexpr float starSize = 0.4f;
constexpr float nameHeight = 18;
constexpr float nameGap = 7;  // for the keys' ring

ImageView* addPicture(Node* parent, Str picture, int z = 0) {
    ImageView* image = SpriteFactory::getInstance()->createImageView(picture);
    parent->addChild(image, z);
    return image;
}

// At once, for its size is needed.
void changePicture(ImageView* image, Str picture) {
    SpriteFactory::getInstance()->addSpriteFrames(picture);
    image->setPicture(picture);
}

int pictureIndexOf(StageNode::State state) {
    if (state == StageNode::normalStageFirst || state == StageNode::lampWon) return 1;
    return state == StageNode::lampUnreached ? 2 : state - 1;
}

}  // namespace

bool StageNode::init() {
    using namespace ResourceName;
    baseImage = addPicture(this, "");
    headGround = addPicture(baseImage, pictureHeadGround, -1);
    headFrame = addPicture(baseImage, "");
    headGround->setAnchorPoint({0, 0});
    headFrame->setAnchorPoint({0, 0});

    starBase = addPicture(this, pictureStageXingXing);
    for (ImageView*& star : stars) {
        star = addPicture(this, pictureStageNodeStarFull);
        star->setScale(starSize);
    }

    nameText = Text::create("", "fonts/bold.ttf", 15);
    nameText->setTextColor({238, 244, 242, 255});
    nameText->setOutline({27, 31, 59, 255}, 2);
    addChild(nameText);

    infoFrame = addPicture(this, pictureStageInfoFrame);
    infoFrame->setInsets({12, 12, 12, 12});
    infoFrame->setAnchorPoint({0.5f, 1});
    infoText = Text::create("", fontWQYWMH, 15);
    infoFrame->addChild(infoText);
    return Widget::init();
}

void StageNode::refresh(const qd::StageTemplate& stage, int starCount, State state, bool showDesc) {
    const bool isHead = !stage.isLamp();
    showLamp(stage, state);
    if (isHead) showHead(stage);
    setGrey(baseImage, isHead && !account().getGameStageByTmplId(stage.tmplId));

    const Size picture = baseImage->getContentSize();
    const Size size{picture.width * baseImage->getScaleX(), picture.height * baseImage->getScaleY()};
    setContentSize(size);
    baseImage->setPosition(size.width / 2, size.height / 2);
    showStars(isHead ? starCount : 0);
    nameText->setString(stage.name);
    showNote(showDesc ? stage.functionOpenDesc : "");
}

void StageNode::showLamp(const qd::StageTemplate& stage, State state) {
    const auto& pictures = ResourceName::pictureStageNodeRes[std::clamp(stage.difficultyType, 1, 3) - 1];
    changePicture(baseImage, pictures[pictureIndexOf(state)]);
    baseImage->setScale(1);
    headGround->setVisible(false);
    headFrame->setVisible(false);
}

// Without an enemy the plain picture of its kind stays.
void StageNode::showHead(const qd::StageTemplate& stage) {
    const auto* monster =
        stage.enemyTable.empty() ? nullptr : qd::getTemplate<qd::MonsterTemplate>(stage.enemyTable.back());
    const auto* quality = monster ? qd::getTemplate<qd::PartnerQualityTemplate>(frameQualityOf(*monster)) : nullptr;
    if (!quality) return;
    changePicture(baseImage, monster->icon);
    baseImage->setScale(headSize);
    changePicture(headFrame, quality->headFrame);
    headGround->setVisible(true);
    headFrame->setVisible(true);
}

void StageNode::showStars(int count) {
    const float middle = getContentSize().width / 2;
    const float height = stars[0]->getContentSize().height * starSize;
    const float spacing = 1.1f * height;
    for (int i = 0; i < std::ssize(stars); ++i) {
        stars[i]->setVisible(i < count);
        stars[i]->setPosition(middle + spacing * (i - 0.5f * (count - 1)), height);
    }
    starBase->setVisible(count > 0);
    starBase->setPosition(middle, 2 * height + 3);
}

void StageNode::showNote(Str text) {
    infoFrame->setVisible(!text.empty());
    infoText->setString(text);
    const Size frame{infoText->getContentSize().width + 20, infoText->getContentSize().height + 5};
    infoFrame->setContentSize(frame);
    nameText->setPosition(baseImage->getX(), -nameGap - nameHeight / 2);
    infoFrame->setPosition(baseImage->getX(), -nameGap - nameHeight);
    infoText->setPosition(frame.width / 2, frame.height / 2);
}

void StageNode::keepWordsClearOf(const Rect& area) {
    const Vec2 corner = getPosition() - Vec2{getContentSize().width / 2, getContentSize().height / 2};
    const bool hasNote = infoFrame->isVisible();
    const float noteHeight = hasNote ? infoFrame->getContentSize().height : 0;
    const float width = std::max(nameText->getContentSize().width, hasNote ? infoFrame->getContentSize().width : 0);
    const Vec2 foot = corner + nameText->getPosition() - Vec2{width / 2, nameHeight / 2 + noteHeight};
    if (!area.intersects({foot.x, foot.y, width, nameHeight + noteHeight})) return;
    nameText->setY(getContentSize().height + nameHeight / 2);
    infoFrame->setY(getContentSize().height + nameHeight + noteHeight);
}
