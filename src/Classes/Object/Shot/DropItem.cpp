#include "Classes/Object/Shot/DropItem.h"

#include <algorithm>
#include <cmath>

#include "Classes/Object/Shot/ParabolicAction.h"
#include "Classes/Object/Shot/TraceObject.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameItem.h"
#include "core/random.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"

namespace {

// Up, towards the middle of the window and towards the farther edge of the ground.
qd::GamePosition drawDropVelocity(const qd::GamePosition& from, float left, float right, const qd::GameScene& scene) {
    const float up = qd::frandom_between(0.5, 1);
    const float flat = std::sqrt(1 - up * up);
    const float offMiddle = from.x - (left + right) / 2;
    const float alongX = qd::frandom_between(offMiddle <= -300 ? 0 : -flat, offMiddle >= 300 ? 0 : flat);
    float alongZ = std::sqrt(std::max(0.f, flat * flat - alongX * alongX));
    if (from.z - scene.getGroudDown() > scene.getGroudUp() - from.z) alongZ = -alongZ;
    const float way = std::max({1000.f, left - from.x, from.x - right});
    const float speed = qd::frandom_between(1.5 * way, 1.8 * way);
    return {alongX * speed, up * speed, alongZ * speed};
}

void fade(Node& node, float opacity, float seconds) {
    const float most = 700 * seconds, now = node.getOpacity();
    node.setOpacity(static_cast<uint8_t>(now + std::clamp(opacity - now, -most, most)));
}

std::vector<DropItem*>& namedLoot() {
    static auto* only = new std::vector<DropItem*>;
    return *only;
}

}  // namespace

DropItem::~DropItem() { std::erase(namedLoot(), this); }

void DropItem::advance(float seconds) {
    if (age < landsAt) return;
    constexpr float faint = 80, bright = 255, reading = 2.5f;
    fade(*this, liesOverSomebody({-40, 0, 80, 100}) ? faint : bright, seconds);
    if (!nameLabel) return;
    const bool isTold = (age < landsAt + reading || isHeroNear()) && hasRoomForName();
    fade(*nameLabel, isTold ? bright : 0, seconds);
    nameLabel->setVisible(nameLabel->getOpacity() > 0);
}

// In the picture: whether it lies nearer or farther than they stand, it must not hide the fight.
bool DropItem::liesOverSomebody(const Rect& part) const {
    bool found = false;
    if (const qd::GameScene* scene = sceneOnField())
        scene->forEachBattleObject([&](const qd::GeneralGameObject* fighter) {
            const qd::GamePosition& body = fighter->getBoxSize();
            const Vec2 feet = ConvertFromGameSpaceToWorldSpace(fighter->getGamePosition()) - getPosition();
            found |= fighter->isActive() && part.intersects({feet.x - body.x / 2, feet.y, body.x, body.y});
        });
    return found;
}

// Once all is won, the next page lists it. Until then a name waits while it would lie over a fighter or another name.
bool DropItem::hasRoomForName() const {
    const qd::GameInstance* instance = BattleField::running->getGameInstance();
    if (!instance || instance->getState() == qd::INSTANCE_WON || liesOverSomebody(nameBox())) return false;
    return std::ranges::none_of(namedLoot(), [this](const DropItem* other) {
        if (other == this || !other->nameLabel || !other->nameLabel->isVisible()) return false;
        Rect box = other->nameBox();
        box.x += other->getX() - getX();
        box.y += other->getY() - getY();
        return box.intersects(nameBox());
    });
}

Rect DropItem::nameBox() const {
    const float scale = std::abs(getScaleX());
    const Size size = nameLabel->getContentSize();
    const Vec2 middle = nameLabel->getPosition();
    return {(middle.x - size.width / 2) * scale, (middle.y - size.height / 2) * scale, size.width * scale,
            size.height * scale};
}

bool DropItem::isHeroNear() const {
    constexpr float near = 230;
    const qd::GameAvatar* hero = heroOnField();
    return hero && (ConvertFromGameSpaceToWorldSpace(hero->getGamePosition()) - getPosition()).length() < near;
}

DropItem::DropItem(qd::Id dropItemId, int skeletonId, const std::string& animationName)
    : SpellObject(skeletonId), dropItemId(dropItemId), animationName(animationName) {
    passOpacityOn();
    listen(listeners, qd::ev::CollectDropItem, [this](qd::DropAt& drop) {
        if (drop.id == this->dropItemId) collect(drop.at);
    });
    listen(listeners, ev::ChangeBattleFieldScene, [this] { collect(); });
    listen(listeners, qd::ev::HideDropItem, [this](qd::DropAt& drop) {
        if (drop.id == this->dropItemId) hideItem();
    });
    listen(listeners, qd::ev::GotSomeItem, [this](qd::DropGot& got) {
        if (got.drop && got.drop->getId() == this->dropItemId) sendStar();
    });
}

qd::GameDropItem* DropItem::getGameItem() const { return qd::findObject<qd::GameDropItem>(dropItemId); }

const qd::ItemTemplate* DropItem::getRecord() const {
    const qd::GameItem* item = getGameItem() ? getGameItem()->getGameItem() : nullptr;
    return item ? item->getTemplate() : nullptr;
}

bool DropItem::isInErrorPosition(const qd::GamePosition& at, const qd::GameScene* scene) const {
    const qd::GameSection* section = scene->getGameSectionByX(at.x);
    return (section && section->isLocked()) || !scene->checkMovable({at.x, at.z}, 0) || at.z <= scene->getGroudDown() ||
           at.z >= scene->getGroudUp() || at.x < BattleField::running->landscape().getSceneLeftX() ||
           at.x > BattleField::running->landscape().getSceneRightX();
}

qd::GamePosition DropItem::chooseThrow(const qd::GamePosition& from) const {
    constexpr int tries = 5;
    const float left = BattleField::running->landscape().getSceneLeftX();
    const float right = BattleField::running->landscape().getSceneRightX();
    for (int i = 0; i < tries; ++i) {
        const qd::GamePosition velocity = drawDropVelocity(from, left, right, *sceneOnField());
        if (!isInErrorPosition(ParabolicAction(1, velocity, from, false).getEndPosition(), sceneOnField()))
            return velocity;
    }
    return {left + right - 2 * from.x, ParabolicAction::_g / 4 - 2 * from.y, 0};  // to the middle, in half a second
}

void DropItem::showItem(const qd::GamePosition& from) {
    if (!sceneOnField() || !getParent() || !getGameItem()) return destroy();
    const qd::GamePosition velocity = chooseThrow(from);
    ParabolicAction* arc = ParabolicAction::create(velocity, from, false);
    setGamePosition(arc->getEndPosition());
    scaleForDepth();
    getGameItem()->setGamePosition(arc->getEndPosition());
    setPosition(ConvertFromGameSpaceToWorldSpace(from));

    Sprite* shade = takeAlong(Sprite::create("shadow.png"));
    shade->setPosition(ConvertFromGameSpaceToWorldSpace(groundOf(from)));
    shade->setScale(getScale() * 0.7f);
    groundLayer()->addChild(shade);
    shade->runAction(ShadowParabolicAction::create(velocity, from));
    start(animationName, true);
    runAction(arc);
    landsAt = age + arc->getDuration() + 0.05f;  // by then it lies still

    const qd::ItemTemplate* record = getRecord();
    if (!record) return;
    showIconAndName(*record);
    if (record->logicType != "CollectInstanceItemLogic") return;
    after(arc->getDuration() + 0.35f, [id = dropItemId] {
        if (qd::GameAvatar* hero = heroOnField()) hero->autoCollectInstanceDropItem(id);
    });
}

void DropItem::showIconAndName(const qd::ItemTemplate& record) {
    if (!record.useSpecialAppear) {
        ImageView* icon = make<ImageView>();
        SpriteFactory::getInstance()->loadTexture(icon, record.icon);
        icon->setScale(2);
        icon->setAnchorPoint({0.5f, 0.5f});
        icon->setPosition(getBoneNodePosition("attachItem"));
        addChild(icon);
    }
    const auto* quality = qd::getTemplate<qd::QualityTemplate>(record.quality);
    if (!quality) return;
    Text* name = Text::create(record.name, ResourceName::fontWQYWMH, 40);
    name->setTextColor({quality->r, quality->g, quality->b});
    const bool isBright = std::max(quality->r, quality->g) > 240;
    name->setOutline(isBright ? Color4(0x1b, 0x1f, 0x3b) : Color4(0xee, 0xf4, 0xf2), 4);
    name->setPosition(getBoneNodePosition("attachTop"));
    name->setVisible(false);
    name->setOpacity(0);
    addChild(name);
    nameLabel = name;
    namedLoot().push_back(this);
}

void DropItem::collect(const qd::GamePosition&) {
    const qd::ItemTemplate* record = getRecord();
    OptionManager::playSound(record && record->logicType == "GoldSupplyLogic" ? "GET_COIN" : "GET_BUFF");
    hideItem();
}

void DropItem::sendStar() {
    const qd::ItemTemplate* record = getRecord();
    if (!record || record->noStar || !heroOnField()) return;
    const auto& settings = *qd::ServerConfigTemplate::getInstance();
    const Vec2 start = ConvertFromGameSpaceToWorldSpace(getGameItem()->getGamePosition());
    TraceObject* star = TraceObject::create(heroOnField(), sceneOnField(), settings.getItemResId,
                                            TraceObjectConfig::star(start, settings.getItemTailing), fighterLayer());
    star->setAnimationInfo(settings.getItemResAction);
    star->fly();
}
