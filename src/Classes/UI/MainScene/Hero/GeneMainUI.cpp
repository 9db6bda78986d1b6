#include "Classes/UI/MainScene/Hero/GeneMainUI.h"

#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Partner/PartnerQualityUpUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/events.h"
#include "account/names.h"
#include "engine/widgets/key_mark.h"
#include "guide/GuideEvent.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameSpell.h"
#include "world/partner/GamePartner.h"

namespace {

bool areAllFilled(const qd::GameGene& gene) {
    uint32_t place = 0;
    while (gene.isFilled(place)) ++place;
    return !gene.getSlot(place);
}

std::string adviceFor(const TeamMember& bearer) {
    std::vector<std::string> skills;
    bearer.visit([&](auto& fighter) {
        for (const qd::SpellTemplate* locked : fighter.getUnlockedSpellList()) {
            const auto& teacher = qualityRow(bearer.qualityThatTeaches(locked->tmplId));
            if (teacher.geneRank == bearer.gene->getRank() + 1) skills.push_back(locked->name);
        }
    });
    if (skills.empty()) return getUIString("UI_TALISMAN_ADVICE");
    const std::string taught =
        skills.size() == 1 ? skills[0] : format(getUIString("UI_TALISMAN_SKILLS"), {int(skills.size())});
    return format(getUIString("UI_TALISMAN_TEACHES"), {taught});
}

}  // namespace

// --- A place ---

void GeneEquipUI::initFields() {
    tap(qualityFrame, 1, [this] { openItem(); });
}

void GeneEquipUI::setData(const TeamMember& bearer, int place) {
    const qd::GeneEquipData* wanted = bearer.gene->getSlot(place);
    const auto* item = wanted ? qd::getTemplate<qd::ItemTemplate>(wanted->geneEquipId) : nullptr;
    if (!item) return;
    const bool isFilled = bearer.gene->isFilled(place);
    if (isFilled && !wasFilled && bearer.id == bearerId) pulse(icon);
    wasFilled = isFilled;
    bearerId = bearer.id;
    index = place;
    itemId = item->tmplId;
    needed = wanted->count;

    if (const auto* quality = qd::getTemplate<qd::QualityTemplate>(isFilled ? item->quality : 1)) {
        showPicture(qualityFrame, quality->itemFrame);
    }
    showPicture(icon, item->icon);
    setGrey(icon, !isFilled);
    emptyBack->setVisible(!isFilled);

    const int inBag = account().getItemStack(itemId);
    const bool tooEarly = bearer.level < wanted->demandLevel || bearer.gene->canEquip(place) == qd::UPGRADE_NOT_OPEN;
    Mark mark = none;
    if (!isFilled && inBag >= needed) {
        mark = tooEarly ? ownedTooEarly : owned;
    } else if (!isFilled && account().getItemComposeStack(itemId, needed)) {
        mark = tooEarly ? composableTooEarly : composable;
    }
    for (int shown = 0; Node * node : marks) node->setVisible(shown++ == mark);
    missing->setVisible(!isFilled && mark == none);
    KeyMark::putEnter(*qualityFrame, mark == owned || mark == composable);
    ownedText->setString(std::to_string(inBag));
    neededText->setString(std::to_string(needed));
}

void GeneEquipUI::openItem() const {
    raise(MsgName::showItemDetailsUI, ItemDetailsRequest{itemId, needed, {bearerId, uint32_t(index)}});
}

void GeneEquipUI::guideGeneEquip(GuideEvent* lesson) {
    openItem();
    lesson->onComplete();
}

// --- The page ---

void GeneMainUI::initFields() {
    for (GeneEquipUI* slot : slots) slot->initContentSize();
    tap(rankButton, [this] { raiseRank(); });
    refreshOn(qd::ev::GeneChange);
    on(qd::ev::UpQuality, [this](qd::QualityUp& raised) { onUpQuality(raised); });
}

void GeneMainUI::setGameGene(uint64_t id) {
    bearerId = id;
    refresh();
}

void GeneMainUI::refresh() {
    const auto bearer = TeamMember::of(bearerId);
    if (!bearer || !bearer->gene) return;
    const qd::GameGene& gene = *bearer->gene;
    showPicture(lineIcon, gene.getTemplate()->icon);
    showPicture(linePicture, gene.getTemplate()->namePath);
    rankText->setString(std::to_string(gene.getRank()));
    goldText->setString(std::to_string(gene.getUpRankConsumeGold()));
    const bool isShort = account().getGold() < gene.getUpRankConsumeGold();
    goldText->setTextColor(isShort ? Color4{255, 138, 122, 255} : Color4{255, 219, 129, 255});
    const bool isAtTheTop = gene.getRank() >= gene.getMaxRank();
    rankButton->setVisible(!isAtTheTop);
    FunctionOpenPanelUI::coverWhileClosed(rankButton, qd::FunctionName::geneUpRank);
    goldText->setVisible(!isAtTheTop);
    topText->setVisible(isAtTheTop);
    advice->setString(!isAtTheTop          ? adviceFor(*bearer)
                      : areAllFilled(gene) ? getUIString("UI_TALISMAN_COMPLETE")
                                           : getUIString("UI_TALISMAN_TOP_ADVICE"));
    rankDot->setVisible(gene.canUpRank() == qd::UPGRADE_POSSIBLE);
    showReady(rankButton, rankDot->isVisible());
    KeyMark::putEnter(*rankButton, rankDot->isVisible());

    int count = 0;
    for (GeneEquipUI* slot : slots) {
        slot->setVisible(gene.getSlot(count));
        if (slot->isVisible()) slot->setData(*bearer, count++);
    }
    setGeneItemPosition(count);
}

void GeneMainUI::setGeneItemPosition(int count) {
    constexpr float rowWidth = 561, slotWidth = 89;
    const float gap = count > 5 ? 2 : 48;
    const float left = (rowWidth - count * (slotWidth + gap)) / 2;
    for (int index = 0; index < count; ++index) slots[index]->setX(left + slotWidth * index + gap * (index + 1) / 2);
}

GeneEquipUI* GeneMainUI::getGeneEquip(int index) const {
    if (index < 0 || index >= std::ssize(slots)) return nullptr;
    return slots[index];
}

void GeneMainUI::raiseRank() {
    const auto bearer = TeamMember::of(bearerId);
    if (!bearer || !bearer->gene) return;
    switch (bearer->gene->canUpRank()) {
        case qd::UPGRADE_POSSIBLE:
            return net().upGeneRank(bearerId);
        case qd::UPGRADE_GOLD_SHORT:
            return offerGoldFor(bearer->gene->getUpRankConsumeGold());
        case qd::UPGRADE_NOT_OPEN:
            return FunctionOpenPanelUI::showFuntionOpenTips(qd::FunctionName::geneUpRank);
        case qd::UPGRADE_SLOTS_OPEN:
            return showHint("STR_GENE_NO_ENOUGH_EQUIP");
    }
}

void GeneMainUI::onUpQuality(const qd::QualityUp& raised) {
    if (qualityRow(raised.rank).colorChange) {
        openScreen<PartnerQualityUpUI>([id = bearerId, changes = raised.changes](PartnerQualityUpUI& result) {
            result.setData(id, changes);
            result.show();
        });
    }
    pulse(rankText);
    OptionManager::playSound("RANK_UPGRADE");
}
