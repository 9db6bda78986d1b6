#include "Classes/UI/MainScene/Hero/AvatarDetailUI.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/Column.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/GamePartnerWeapon.h"
#include "account/names.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr float headingX = 5, rowsX = 100, remarkWidth = 380, gapBetweenGroups = 10;

Text* addTextLike(Node* row, const Text* style, Str words, float x) {
    Text* text = Text::create(words);
    text->copyStyle(style);
    text->setAnchorPoint({0, 0});
    text->setX(x);
    row->addChild(text);
    return text;
}

int damageTypeInHand(const TeamMember& member) {
    if (member.partner) return member.partner->getWeapon() ? member.partner->getWeapon()->getDamageType() : 0;
    const qd::GameWeapon* weapon = member.avatar->getCurrentWeapon();
    return weapon ? weapon->getTemplate()->damageType : 0;
}

// Empty when the fighter has none of it.
std::string attributeTextOf(const TeamMember& member, unsigned id) {
    const qd::AttributeTemplate& attribute = attributeRow(id);
    if (!isRangeAttribute(attribute)) {
        const float value = member.object->getNumber(attribute.typeName.c_str());
        return value >= 0.001f ? getAttrValueString(id, value, value) : "";
    }
    // The five kinds of damage stand in a row; that of the weapon in hand shows the whole damage.
    const int kind = damageTypeInHand(member);
    const bool isKindInHand = kind > 0 && id == attributeIdOf("physicalDamage") + kind - 1;
    auto* cell = qd::attributeAs<qd::RandomRangeAttrValue>(
        member.object->get(isKindInHand ? "damage" : attribute.typeName.c_str()));
    if (!cell || cell->current().high < 0.0001f) return "";
    return getAttrValueString(id, cell->current().low, cell->current().high);
}

}  // namespace

void AvatarDetailUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    coverWindow(backdrop);
    body.closeBy(closeButton, backdrop);
    weapons.tapped = [this](int tab) { chooseWeapon(tab == 0); };

    ScrollBar* bar = ScrollBar::create(ResourceName::pictureScrollBarBg2, ResourceName::pictureScrollBar2, list, 0);
    bar->setPosition(list->getX() + list->getContentSize().width, list->getY() + list->getContentSize().height / 2);
    bar->setScale(1, 0.95f);
    list->getParent()->addChild(bar, 1);
}

void AvatarDetailUI::setGameObject(uint64_t id) {
    shownId = id;
    const auto member = TeamMember::of(id);
    if (!member) return;
    for (Node* part : heroParts) part->setVisible(member->avatar);
    for (Node* part : partnerParts) part->setVisible(member->partner);
    for (const int tab : {0, 1}) weapons[tab]->setVisible(member->avatar);
    member->avatar ? chooseWeapon(true) : setProps();
}

void AvatarDetailUI::chooseWeapon(bool isPrivate) {
    const auto member = TeamMember::of(shownId);
    if (!member || !member->avatar) return;
    if (!isPrivate && !account().isOpenByFunctionName(qd::FunctionName::generalWeapon)) {
        return FunctionOpenPanelUI::showFuntionOpenTips(qd::FunctionName::generalWeapon);
    }
    if (!isPrivate && !member->avatar->getGeneralWeapon()) return showHint("STR_GENERAL_WEAPON_LOCK");
    setPrivate(isPrivate);
    setProps();
    weapons.open(isPrivate ? 0 : 1);
}

void AvatarDetailUI::setPrivate(bool isPrivate) {
    qd::GameAvatar* hero = account().getGameAvatar(shownId);
    if (!hero) return;
    if (auto* weapon = isPrivate ? hero->getPrivateWeapon() : hero->getGeneralWeapon()) {
        hero->setCurrentWeapon(weapon, true, true);
    }
}

void AvatarDetailUI::setProps() {
    const auto member = TeamMember::of(shownId);
    if (!member) return;
    descriptionText->setString(member->description);
    Column column(*list);
    addPower(column, *member);
    addStarGrowth(column, *member);
    addAttributeGroups(column, *member);
    column.done();
}

void AvatarDetailUI::addPower(Column& column, const TeamMember& member) {
    std::string heading = getUIString("UI_POWER");
    const int power = int(member.visit([](auto& fighter) { return fighter.getPower(); }));
    addRow(column, heading, getUIString("UI_DETAIL_POWER"), captionStyle, std::to_string(power));
    addRemark(column, getUIString(member.avatar ? "UI_DETAIL_POWER_HERO" : "UI_DETAIL_POWER_PARTNER"));
}

void AvatarDetailUI::addStarGrowth(Column& column, const TeamMember& member) {
    const qd::ProperGrowth growth = member.growthAt(member.star);
    const float rates[] = {growth.strengthRatio,   growth.agilityRatio,     growth.brainsRatio, growth.staminaRatio,
                           growth.damageRatio,     growth.maxHpRatio,       growth.armorRatio,  growth.resistRatio,
                           growth.sunderAmorRatio, growth.sunderResistRatio};
    std::string heading = headingStyle->getString();
    for (int index = 0; const Text* caption : growthCaptions) {
        const float rate = rates[index++];
        if (rate > 0) addRow(column, heading, caption->getString(), separator, writtenValue(rate, ""));
    }
}

void AvatarDetailUI::addAttributeGroups(Column& column, const TeamMember& member) {
    const auto* groups = qd::getTemplate<qd::PropGroupTemplate>(qd::ServerConfigTemplate::getInstance()->avatarGroupId);
    if (!groups) return;
    for (const qd::PropGroup& group : groups->detailProps) {
        std::string heading = group.name;
        for (const unsigned id : group.list) {
            const std::string value = attributeTextOf(member, id);
            if (value.empty()) continue;
            const qd::AttributeTemplate& attribute = attributeRow(id);
            addRow(column, heading, attribute.name + separator->getString(), captionStyle, value);
            if (attribute.group == 1 || attribute.group == 2) {
                addRemark(column, id == member.mainAttribute ? attribute.mainAttrDesc : attribute.noMainAttrDesc);
            }
        }
    }
}

void AvatarDetailUI::addRow(Column& column, std::string& heading, Str caption, const Text* captionColour, Str value) {
    Node* row = make<Node>();
    Text* name = addTextLike(row, captionStyle, caption, rowsX);
    name->setTextColor(captionColour->getTextColor());
    const Text* number = addTextLike(row, valueStyle, value, rowsX + name->getContentSize().width + 10);
    Size size{list->getContentSize().width, number->getContentSize().height};
    if (!heading.empty()) {
        addTextLike(row, headingStyle, std::exchange(heading, ""), headingX);
        size.height += gapBetweenGroups;
    }
    row->setContentSize(size);
    column.add(row, 0);
}

void AvatarDetailUI::addRemark(Column& column, Str remark) {
    if (remark.empty()) return;
    Text* text = Text::create("(" + remark + ")");
    text->copyStyle(captionStyle);
    text->setMaxWidth(remarkWidth);
    text->setBreakAnywhere(true);
    column.add(text, rowsX);
}
