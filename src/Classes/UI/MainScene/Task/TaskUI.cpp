#include "Classes/UI/MainScene/Task/TaskUI.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "Classes/UI/MainScene/Task/task_places.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "account/payments/AccountPayments.h"
#include "base/text.h"

namespace {

using qd::getTemplate;
using qd::TaskTemplate;

const TaskTemplate& kindOf(const qd::TaskTmp& task) {
    static const TaskTemplate unknown;
    const auto* kind = getTemplate<TaskTemplate>(task.taskId);
    return kind ? *kind : unknown;
}

std::string describeStage(int stageId) {
    const auto* stage = getTemplate<qd::StageTemplate>(stageId);
    const auto* chapter = stage ? getTemplate<qd::StageChapterTemplate>(stage->tmpChapterTmplId) : nullptr;
    if (!chapter) return "";
    const auto placeIn = [&](const std::vector<qd::StageInfo>& list) {
        const auto found = std::ranges::find(list, stageId, &qd::StageInfo::stageTmplId);
        return found == list.end() ? -1 : int(found - list.begin());
    };
    const int ordinary = placeIn(chapter->stageChapter), elite = placeIn(chapter->eliteStageChapter);
    const std::string difficulty = ordinary < 0 && elite >= 0 ? getUIString("STR_STAGE_DIFFICULTY_ELITE") : "";
    const int position = ordinary >= 0 ? ordinary : std::max(0, elite);
    return base::format(getUIString("STR_TASK_DESC_STAGE"), {difficulty, chapter->index, position + 1, stage->name});
}

int targetOf(const TaskTemplate& task) {
    static const std::map<std::string, const char*> parameters = {
        {"AccountLvlup", "level"},   {"SpellLvlupCount", "count"}, {"StageFinishCount", "count"},
        {"BuyGoodsCount", "count"},  {"PartnerCount", "count"},    {"ActFinishCount", "count"},
        {"StageFinishStar", "star"}, {"StatisticExceed", "value"},
    };
    const auto parameter = parameters.find(task.logicType);
    return parameter != parameters.end() ? task.getParam(parameter->second) : task.logicType == "StageFinish";
}

// What stands in place of the numbers; empty where there are numbers.
std::string noteOf(const TaskTemplate& task) {
    if (task.logicType == "ReceiveEnergy") return getUIString("STR_TIME_IS_NOT");
    for (const char* logic :
         {"GetSweepItem", "AvatarLevelCount", "PartnerLevelCount", "AvatarRankCount", "ClothesRankCount"})
        if (task.logicType == logic) return getUIString("STR_UNFINISHED");
    if (task.logicType != "MonthCardReward") return "";
    const int64_t days = account().payments().getMonthCardDays(task.getParam("tmplId"));
    return days > 0 ? base::format(getUIString("STR_VIP_MONTH_CARD_TIME_LAST"), {int(days)}) : "";
}

std::string smallIconOf(const qd::MoneyTemplate* money) { return money ? money->smallIcon : ""; }

int64_t amountShown(const TaskTemplate& task, uint32_t itemId, int64_t listed) {
    const auto* pass = getTemplate<qd::GoodsTemplate>(qd::ServerConfigTemplate::getInstance()->costPassStagGoodsId);
    const auto* vip = account().getVipTemplate(account().getVipLevel());
    return task.logicType == "GetSweepItem" && pass && vip && uint32_t(pass->itemId) == itemId ? vip->sweepCount
                                                                                               : listed;
}

}  // namespace

void TaskUI::initFields() {
    tap(finishButton, [this] { net().getTaskReward(shown.taskLineId); });
    tap(goButton, [this] { goToPlaceOf(kindOf(shown)); });
}

void TaskUI::refreashData(const qd::TaskTmp& task) {
    if (!getTemplate<TaskTemplate>(task.taskId)) return;
    setName(kindOf(task).name);
    setDesc(task);
    setCurrProgress(task.current);
    setProgress(task);
    setBtn(task);
    setReward(task);
    if (const auto* line = getTemplate<qd::TasksLineTemplate>(task.taskLineId)) setIcon(line->icon);
}

void TaskUI::setIcon(Str picture) { SpriteFactory::getInstance()->loadTexture(icon, picture); }

void TaskUI::setDesc(const qd::TaskTmp& task) {
    const TaskTemplate& kind = kindOf(task);
    description->setString(kind.logicType == "StageFinish" ? describeStage(kind.getParam("stageId"))
                                                           : kind.description);
}

void TaskUI::showNote(Str text) {
    note->setString(text);
    noteGroup->setVisible(!text.empty());
    numbers->setVisible(text.empty());
}

void TaskUI::setProgress(const qd::TaskTmp& task) {
    const TaskTemplate& kind = kindOf(task);
    showNote(noteOf(kind));
    setAmount(targetOf(kind));
    if (task.status != finished) return;
    noteGroup->setVisible(kind.logicType == "MonthCardReward");
    setCurrProgress(targetOf(kind));
}

void TaskUI::setBtn(const qd::TaskTmp& task) {
    shown = task;
    if (task.status != running && task.status != finished) return;
    const std::string& logic = kindOf(task).logicType;
    finishButton->setVisible(task.status == finished);
    glow->setVisible(task.status == finished);
    goButton->setVisible(task.status == running && logic != "ReceiveEnergy" && logic != "GetSweepItem");
}

void TaskUI::setReward(const qd::TaskTmp& task) {
    const TaskTemplate& kind = kindOf(task);
    std::vector<std::pair<std::string, int64_t>> money;
    if (kind.superMoney)
        money.emplace_back(smallIconOf(qd::getMoneyTmplByTypeName(qd::FinanceName::superMoney)), kind.superMoney);
    if (kind.exp) money.emplace_back("ui/main/main_exp.png", kind.exp);
    for (const auto& [type, amount] : kind.finance)
        money.emplace_back(smallIconOf(getTemplate<qd::MoneyTemplate>(type)), amount);

    auto nextMoney = money.begin();
    auto nextItem = kind.items.begin();
    for (RewardSlot& slot : slots) {
        if (nextMoney != money.end()) {
            slot.showMoney(nextMoney->first, nextMoney->second);
            ++nextMoney;
        } else if (nextItem != kind.items.end()) {
            slot.showItem(nextItem->first, amountShown(kind, nextItem->first, nextItem->second));
            ++nextItem;
        } else {
            slot.clear();
        }
    }
}

// The rewards.

TaskUI::RewardSlot::RewardSlot(KLWidget* row, Str number)
    : icon(row, "icon" + number),
      amount(row, "amount" + number),
      times(row, "txt" + number),
      item(row, "item" + number) {}

void TaskUI::RewardSlot::clear() {
    for (Node* part : std::initializer_list<Node*>{icon, amount, times, item}) part->setVisible(false);
}

void TaskUI::RewardSlot::showMoney(Str picture, int64_t count) {
    clear();
    for (Node* part : std::initializer_list<Node*>{icon, amount, times}) part->setVisible(true);
    SpriteFactory::getInstance()->loadTexture(icon, picture);
    amount->setString(std::to_string(count));
}

void TaskUI::RewardSlot::showItem(uint32_t itemId, int64_t count) {
    clear();
    for (Node* part : std::initializer_list<Node*>{item, amount, times}) part->setVisible(true);
    item->setItem(itemId, 1);
    item->setIsShowAmount(false);
    amount->setString(std::to_string(count));
}
