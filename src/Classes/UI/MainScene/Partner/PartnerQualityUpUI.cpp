#include "Classes/UI/MainScene/Partner/PartnerQualityUpUI.h"

#include <algorithm>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "account/events.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

struct Lesson {
    const qd::SpellTemplate* shown = nullptr;  // one that can be practised
    std::string others;
};

Lesson lessonOf(const TeamMember& member) {
    Lesson lesson;
    const auto learn = [&](uint32_t id, bool canBeShown) {
        const auto* spell = qd::getTemplate<qd::SpellTemplate>(id);
        if (!spell) return;
        if (canBeShown && !lesson.shown) return void(lesson.shown = spell);
        lesson.others += (lesson.others.empty() ? "" : ", ") + spell->name;
    };
    if (member.avatar) {
        for (const auto& [id, unlock] : member.avatar->getTemplate()->spells)
            if (unlock.unlockQuality == member.quality) learn(id, true);
    } else {
        for (const qd::SpellUnlockQuality& unlock : member.partner->getTemplate()->partnerSpellList)
            if (unlock.unlockQuality == member.quality)
                learn(unlock.spellTmplId,
                      unlock.spellType == qd::PARTNER_SPELL_ACTIVE || unlock.spellType == qd::PARTNER_SPELL_GROWING);
    }
    return lesson;
}

}  // namespace

void PartnerQualityUpUI::initFields() { closeOn(backdrop); }

void PartnerQualityUpUI::setData(uint64_t id, const qd::AttributeChanges& changes) {
    const auto member = TeamMember::of(id);
    if (!member) return;
    showHead(before, *member, member->quality - 1);
    showHead(after, *member, member->quality);

    const auto [spell, others] = lessonOf(*member);
    otherSkills->setVisible(!others.empty());
    otherSkills->setString(format(getUIString("UI_NEW_SKILLS_TOO"), {others}));
    for (Node* part : std::initializer_list<Node*>{spellIcon, spellName, spellDescription}) part->setVisible(spell);
    for (Node* part : spellTrimmings) part->setVisible(spell);
    if (spell) {
        const auto* strength = qd::getTemplate<qd::CommonDictTemplate>(spell->baseDamageDictId);
        showPicture(spellIcon, spell->icon);
        spellName->setString(spell->name);
        spellDescription->setString(
            format(spell->description, {strength ? double(strength->getValue(1).getFloatValue()) : 0.0}));
    }
    const auto risen = [&changes](Str name) {
        const auto change = std::ranges::find(changes, attributeIdOf(name), [](const auto& one) { return one.first; });
        return change == changes.end() ? 0 : change->second;
    };
    for (size_t index = 0; index < std::size(rows); ++index) {
        rows[index]->setVisible(!spell && index < changes.size());
        if (!rows[index]->isVisible()) continue;
        const auto [attribute, increase] = changes[index];
        const std::string& name = attributeRow(attribute).typeName;
        if (name == "hp") {  // all that it comes to, as on the fighter's page
            const float health = member->object->getNumber("hpMax");
            rows[index]->setData(attribute, health, health - member->healthWith(-increase, -risen("bodyPower")));
        } else {
            rows[index]->setData(attribute, member->object->getNumber(name.c_str()), increase);
        }
    }
}
