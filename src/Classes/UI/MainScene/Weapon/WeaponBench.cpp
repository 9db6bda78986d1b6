#include "Classes/UI/MainScene/Weapon/WeaponBench.h"

#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Weapon/WeaponRankSuccess.h"
#include "Classes/UI/MainScene/Weapon/WeaponSheet.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "account/events.h"

void WeaponBench::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    hangFromTop(beam);
    slot->setWeaponLevelVisible(false);
    slot->setNotifyIconVisible(false);
    bench->setTouchEnabled(true);
    tap(view, 1, [this] { close(); });
    panel->tabChosen = [this](Operation chosen) { setOprationType(chosen); };
    panel->operated = [this] { operate(); };
    for (WeaponEffect* effect : effects) {
        effect->setTips([this, effect](bool on) { explain(*effect, on); });
    }
    refreshOn(qd::ev::onItemCompose);
}

void WeaponBench::onGainFocus() {
    KLWidget::onGainFocus();
    refresh();
    if (!std::exchange(justRanked, false)) return;
    constexpr float secondsOfNews = 1.5f;
    runAction(sequence(delay(secondsOfNews), call([this] { refresh(); })));
}

void WeaponBench::setOprationType(Operation chosen) {
    operation = chosen;
    refresh();
}

void WeaponBench::showWeapon(const WeaponSheet& weapon, Str frame, bool canGrow) {
    panel->setOperationType(operation);
    slot->setWeaponType(weapon.isPrivate);
    slot->setWeaponIcon(weapon.icon);
    slot->setWeaponFrame(frame);
    stars->setStar(weapon.star);
    showInQuality(nameText, weapon.name, qualityOfRank(weapon.rank));
    showPicture(damageTypeIcon, weapon.damageTypeIcon);
    placeBehind(damageTypeIcon, nameText, damageTypeIcon->getContentSize().width / 2 + 4);

    showRankLine(weapon.rank, canGrow);
    levelText->setString(writtenLevel(weapon.level));
    nextLevelText->setString(writtenLevel(weapon.level + 1));
    nextLevelText->setVisible(operation == Operation::level && canGrow);
    nextLevelBack->setVisible(nextLevelText->isVisible());
    for (size_t index = 0; WeaponEffect * effect : effects) weapon.showEffect(*effect, index++, justRanked);
}

void WeaponBench::showRankLine(int rank, bool canGrow) {
    const auto show = [](Text* label, int shown) {
        const auto* row = qd::getTemplate<qd::WeaponRankTemplate>(shown);
        showInQuality(label, row ? "Rank " + row->name : "", qualityOfRank(shown));
    };
    show(rankText, rank);
    show(nextRankText, rank + 1);
    nextRankText->setVisible(operation == Operation::rank && canGrow);
    nextRankBack->setVisible(nextRankText->isVisible());
}

void WeaponBench::showAttributes(const std::vector<AttributeLine>& lines) {
    for (size_t index = 0; index < std::size(attrRows); ++index) {
        attrRows[index]->setVisible(index < lines.size());
        attrRows[index]->setBgVisible(index % 2 == 0);
        if (index < lines.size()) attrRows[index]->setData(lines[index].name, lines[index].value, lines[index].gain);
    }
}

void WeaponBench::explain(WeaponEffect& effect, bool on) {
    const WeaponEffect::ActiveInfo& info = effect.getEffectActiveInfo();
    const std::string& text = info.isActive ? info.unlockedText : info.lockedText;
    tipName->setString(info.name);
    tipText->setString(text == info.name ? "" : text);
    effectTips->setPosition(effect.getX() - 30, effect.getY());
    effectTips->setVisible(on);
}

void WeaponBench::celebrateLevel() {
    refresh();
    pulse(levelText);
    OptionManager::playSound("LEVEL_UPGRADE");
}

void WeaponBench::celebrateResult(Operation done, uint64_t id) {
    justRanked = done == Operation::rank;
    refresh();
    OptionManager::playSound("RANK_UPGRADE");
    openScreen<WeaponRankSuccess>([done, id](WeaponRankSuccess& result) {
        result.mode = done == Operation::rank ? WeaponRankSuccess::rankUp : WeaponRankSuccess::starUp;
        result.setAvatarWeaponData(id);
        result.setPartnerWeaponData(id);
        result.show();
    });
}
