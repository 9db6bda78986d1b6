#include "hud/Field/EffectIconUI.h"

#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/TemplateManager.h"
#include "Classes/Utils/SpriteFactory.h"

void EffectIconUI::addItem(unsigned infoId) {
    const auto* info = qd::getTemplate<qd::EffectInfoTemplate>(infoId);
    const auto* effect = info ? qd::getTemplate<qd::EffectTemplate>(info->effectId) : nullptr;
    if (!effect || icons.contains(infoId)) return;
    const qd::AnyValue& own = qd::paramOf(info->paramsObj, "icon");
    const std::string picture = own.isNull() ? effect->icon : own.getStringValue();
    if (picture.empty()) return;
    icons[infoId] = SpriteFactory::getInstance()->createImageView(picture);
    addChild(icons[infoId]);
    updateIcons();
}

void EffectIconUI::removeItem(unsigned infoId) {
    const auto found = icons.find(infoId);
    if (found == icons.end()) return;
    found->second->removeFromParent();
    icons.erase(found);
    updateIcons();
}

void EffectIconUI::updateIcons() {
    constexpr int perRow = 4;
    const engine::Size cell = icons.empty() ? engine::Size{} : icons.begin()->second->getContentSize();
    int placed = 0;
    for (const auto& [infoId, icon] : icons) {
        icon->setAnchorPoint({0, 0});
        icon->setPosition(placed % perRow * cell.width, placed / perRow * cell.height);
        ++placed;
    }
    setContentSize({std::min(placed, perRow) * cell.width, (placed + perRow - 1) / perRow * cell.height});
}
