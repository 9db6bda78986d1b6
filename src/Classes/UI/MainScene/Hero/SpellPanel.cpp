#include "Classes/UI/MainScene/Hero/SpellPanel.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/Widget/ScrollTextUI.h"
#include "Classes/UI/hands_at_rest.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "engine/widgets/key_mark.h"
#include "rules/effects/effect_rules.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/firepower.h"
#include "world/partner/GamePartner.h"

namespace {

// What a skill gives at a level, in one number or share: what its blow does, or what its lasting effect adds.
struct SkillGift {
    std::string name = getUIString("UI_SKILL_STRENGTH");
    double amount = 0;
    bool isPercent = false;
};

SkillGift lastingGift(const qd::EffectInfoTemplate& effect, double growth) {
    const auto number = [&effect](const char* name) { return qd::paramOf(effect.paramsObj, name).getIntValue(); };
    const auto* groups = qd::getTemplate<qd::AttrGroupDictTemplate>(number("attrGroupId"));
    const qd::AttributeMap added = groups ? groups->getAttrList(number("attrItemId")) : qd::AttributeMap{};
    if (added.empty()) return {.amount = growth, .isPercent = true};
    const auto& [id, value] = *added.begin();
    const qd::AttributeTemplate& attribute = attributeRow(id);
    return {attribute.name, value.first * growth, attribute.isPercent};
}

SkillGift giftAtLevel(const qd::GameSpell& spell, int level) {
    const qd::SpellTemplate& skill = *spell.getTemplate();
    const auto* effect = qd::getTemplate<qd::EffectInfoTemplate>(skill.getParam("effectInfoTmplId").getIntValue());
    const qd::AnyValue& perLevel = effect ? qd::paramOf(effect->paramsObj, "perLevel") : qd::AnyValue::Null;
    if (!perLevel.isNull()) return lastingGift(*effect, qd::strengthAtLevel(perLevel.getDoubleValue(), level));
    if (const qd::AnyValue& longer = skill.getParam("perLevel"); !longer.isNull())
        return {.amount = qd::strengthAtLevel(longer.getDoubleValue(), level), .isPercent = true};
    const qd::AnyValue& damagePerLevel = skill.getParam("damagePerLevel");
    if (!damagePerLevel.isNull()) {
        const double damage = skill.getParam("damageRatio").getDoubleValue();
        return {.amount = damage + damagePerLevel.getDoubleValue() * (level - 1), .isPercent = true};
    }
    const auto* hero = dynamic_cast<const qd::GameAvatar*>(spell.getOwner());
    if (hero && !skill.getParam("monsterTmpId").isNull()) {  // a turret, as strong as his own weapon and this together
        const qd::GameWeapon* own = hero->getPrivateWeapon();
        return {getUIString("UI_SKILL_LAMP"), double(level + (own ? own->getLevel() : 0))};
    }
    const double healing = skill.getParam("healing").getDoubleValue();
    if ((skill.spellEffectRatio == 0 && healing == 0) || !spell.getOwner()) return {};
    const auto* strengths = qd::getTemplate<qd::CommonDictTemplate>(skill.baseDamageDictId);
    const float strength = strengths ? strengths->getValue(level).getFloatValue() : 0;
    if (healing > 0)
        return {getUIString("UI_SKILL_HEALING"), healing * qd::expectedHealing(*spell.getOwner(), strength)};
    return {getUIString("UI_SKILL_DAMAGE"), qd::expectedBlow(*spell.getOwner(), skill, strength)};
}

// A partner's, which is always as good as on the first day.
bool isFixed(const qd::GameSpell& spell) { return spell.getPartnerSpellType() == qd::PARTNER_SPELL_FIXED; }

void addFixedSkills(const qd::GamePartner& partner, std::vector<uint32_t>& list) {
    for (const auto& entry : partner.getTemplate()->partnerSpellList) {
        const qd::GameSpell* spell = partner.findGameSpell(entry.spellTmplId);
        if (spell && isFixed(*spell)) list.push_back(entry.spellTmplId);
    }
}

}  // namespace

// --- The description ---

void SpellDesc::setData(const qd::GameSpell* spell) {
    descriptionText->setString(format(spell->getTemplate()->description, {double(spell->getSpellEffect())}));
}

void SpellDesc::setData(const qd::SpellTemplate* row) { descriptionText->setString(row ? row->description : ""); }

// --- A row ---

void SpellItem::initFields() {
    arrowBaseY = arrow->getY();
    background->setSwallowTouches(false);
    background->setTouchListener(
        [this](Widget* row, TouchType type) { tellUntilNextPress(*row, type, [this](bool on) { showTips(on); }); });
    tap(upButton, 0.95f, [this] { upgrade(); });
    on(qd::ev::SpellUpLevel, [this](qd::GameSpell& raised) { onSpellUpLevel(raised); });
}

const qd::SpellTemplate* SpellItem::getSpellTemplate() const { return qd::getTemplate<qd::SpellTemplate>(spellTmplId); }

qd::GameSpell* SpellItem::learntSpell() const {
    const auto owner = TeamMember::of(ownerId);
    return owner ? owner->object->findGameSpell(spellTmplId) : nullptr;
}

void SpellItem::setData(uint64_t owner, uint32_t tmplId) {
    ownerId = owner;
    spellTmplId = tmplId;
    refresh();
}

void SpellItem::refresh() {
    const auto owner = TeamMember::of(ownerId);
    const qd::SpellTemplate* row = getSpellTemplate();
    if (!owner || !row) return;
    const qd::GameSpell* spell = learntSpell();
    showPicture(picture, row->icon);
    setGrey(picture, !spell);
    nameText->setString(row->name);
    for (Node* part : std::initializer_list<Node*>{levelText, goldIcon, goldText, upButton}) part->setVisible(spell);
    lockText->setVisible(!spell);
    FunctionOpenPanelUI::coverWhileClosed(
        upButton, owner->avatar ? qd::FunctionName::spellLvlup : qd::FunctionName::partnerSpellLvlup);
    limitText->setVisible(false);
    showGift(spell);
    spell ? showLearnt(*spell) : showLocked(*owner);
}

void SpellItem::showLearnt(const qd::GameSpell& spell) {
    const int check = spell.canUpLevel();
    const bool canRise = spell.getSpellLevel() < spell.getMaxLevel() && check != qd::UPGRADE_LEVEL_AT_MAXIMUM;
    const uint64_t gold = spell.getUpLevelGold();
    nameText->setTextColor({0, 76, 180, 255});
    levelText->setString(writtenLevel(spell.getSpellLevel()));
    showReady(upButton, canRise);
    upButton->getTitle()->setTextColor(canRise ? Color4{200, 100, 60, 255} : Color4{100, 100, 100, 255});
    upButton->isStepwise = check == qd::UPGRADE_POSSIBLE;
    dot->setVisible(upButton->isStepwise);
    KeyMark::putEnter(*upButton, upButton->isStepwise);
    goldText->setString(std::to_string(gold));
    colourPrice(goldText, gold);
    if (isFixed(spell)) {
        for (Node* part : std::initializer_list<Node*>{levelText, goldIcon, goldText, upButton})
            part->setVisible(false);
        limitText->setVisible(true);
        limitText->setString(getUIString("UI_SKILL_FIXED"));
    } else if (!canRise) {
        showLimit(spell);
    }
}

// Why it can't rise now, in place of the price.
void SpellItem::showLimit(const qd::GameSpell& spell) {
    for (Node* part : std::initializer_list<Node*>{goldIcon, goldText}) part->setVisible(false);
    limitText->setVisible(true);
    const auto owner = TeamMember::of(ownerId);
    limitText->setString(noteOnLimit(
        "UI_SKILL_NEEDS", "STR_MAX_LEVEL", owner->name, spell.getSpellLevel(),
        [dict = owner->skillLevelDict(spellTmplId)](int level) { return qd::spellLevelLimit(dict, level); }));
}

// And what the next level adds.
void SpellItem::showGift(const qd::GameSpell* spell) {
    const SkillGift gift = spell ? giftAtLevel(*spell, spell->getSpellLevel()) : SkillGift{};
    const bool canRise = spell && !isFixed(*spell) && spell->getSpellLevel() < spell->getMaxLevel();
    const auto now = float(gift.amount);
    const auto next = canRise ? float(giftAtLevel(*spell, spell->getSpellLevel() + 1).amount) : now;
    const qd::AttributeTemplate kind{.isPercent = gift.isPercent, .showType = gift.isPercent ? "float" : "int"};
    const auto [value, gain] = valueAndGain(kind, {now, now}, {next, next});
    giftText->setVisible(now > 0);
    giftText->setString(gift.name + " " + value);
    gainText->setVisible(!gain.empty());
    gainText->setString("+" + gain);
    placeBehind(gainText, giftText, 6);
}

void SpellItem::showLocked(const TeamMember& owner) {
    const char* key = owner.avatar ? "STR_SPELL_UNLOCK_QUALITY_AVATAR" : "STR_SPELL_UNLOCK_QUALITY_PARTNER";
    nameText->setTextColor({100, 100, 100, 255});
    const qd::PartnerQualityTemplate& teacher = qualityRow(owner.qualityThatTeaches(spellTmplId));
    lockText->setString(format(getUIString(key), {int(teacher.geneRank)}));
}

// Beside the row, on the side of the porthole.
void SpellItem::showTips(bool on) {
    constexpr float gap = 16;
    if (!desc) return;
    if (on) {
        const qd::GameSpell* spell = learntSpell();
        spell ? desc->setData(spell) : desc->setData(getSpellTemplate());
    }
    desc->setVisible(on);
    const Size row = getContentSize();
    const Vec2 corner{row.width + gap, (row.height - desc->getBgSize().height) / 2};
    desc->setPosition(desc->getParent()->toLocal(toWorld(corner)));
}

void SpellItem::upgrade() {
    const qd::GameSpell* spell = learntSpell();
    if (!spell) return;
    const bool isHeros = qd::GameAvatar::isGameAvatar(spell->getOwner());
    switch (spell->canUpLevel()) {
        case qd::UPGRADE_POSSIBLE:
            return net().upgradeAvatarSpell(ownerId, spellTmplId);
        case qd::UPGRADE_GOLD_SHORT:
            return offerGoldFor(int64_t(spell->getUpLevelGold()));
        case qd::UPGRADE_LEVEL_AT_MAXIMUM:
            return showHint(isHeros ? "STR_AVATAR_SPELL_LEVEL_TO_LIMIT" : "STR_PARTNER_SPELL_LEVEL_TO_LIMIT");
        case qd::UPGRADE_NOT_OPEN:
            return FunctionOpenPanelUI::showFuntionOpenTips(isHeros ? qd::FunctionName::spellLvlup
                                                                    : qd::FunctionName::partnerSpellLvlup);
    }
}

void SpellItem::onSpellUpLevel(const qd::GameSpell& raised) {
    refresh();
    if (&raised != learntSpell()) return;
    showUp();
    pulse(levelText);
    ScrollTextUI::showAddString(getUIString("STR_SPELL_UP_LEVEL"));
    OptionManager::playSound("LEVEL_UPGRADE");
}

void SpellItem::showUp() {
    arrow->stopAllActions();
    arrow->setVisible(true);
    arrow->setY(arrowBaseY);
    arrow->runAction(sequence(moveBy(0.5f, {0, 40}), call([this] { arrow->setVisible(false); })));
}

// --- The page ---

void SpellPanel::initFields() {
    desc = newWidget<SpellDesc>();
    desc->setVisible(false);
    addChild(desc);
    spells.addScrollBar();
    spells.fill = [this](SpellItem& row, uint32_t tmplId) {
        row.desc = desc;
        row.setData(ownerId, tmplId);
    };
}

void SpellPanel::setData(uint64_t id) {
    const auto owner = TeamMember::of(id);
    if (!owner) return;
    std::vector<uint32_t> list;
    owner->visit([&](auto& fighter) {
        for (const auto& spell : fighter.getSpellList()) list.push_back(spell->getTmplId());
        if (owner->partner) addFixedSkills(*owner->partner, list);
        for (const qd::SpellTemplate* row : fighter.getUnlockedSpellList()) list.push_back(row->tmplId);
    });
    spells.view()->setBounce(list.size() > 4);
    if (std::exchange(ownerId, id) != id) spells.show({});
    spells.show(std::move(list));
}

SpellItem* SpellPanel::getSpellItemByTmplId(int spellTmplId) const {
    for (SpellItem* row : spells.inSight()) {
        if (row->getSpellTemplate() == qd::getTemplate<qd::SpellTemplate>(spellTmplId)) return row;
    }
    return nullptr;
}
