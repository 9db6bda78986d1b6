#include "Classes/UI/MainScene/Bag/StageInformationUI.h"

#include <algorithm>

#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Bag/item_display.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"

void StageInformationUI::refreashData(uint32_t stageTmplId) {
    const auto* stage = qd::getTemplate<qd::StageTemplate>(stageTmplId);
    if (!stage) return;
    stageName->setString(stage->name);
    if (const auto* chapter = qd::getTemplate<qd::StageChapterTemplate>(stage->tmpChapterTmplId)) {
        const auto isIn = [&](const std::vector<qd::StageInfo>& list) {
            return std::ranges::find(list, int(stageTmplId), &qd::StageInfo::stageTmplId) != list.end();
        };
        chapterName->setString(chapter->name);
        if (isIn(chapter->stageChapter)) difficulty->setString(getUIString("STR_STAGE_DIFFICULTY_GENERAL"));
        if (isIn(chapter->eliteStageChapter)) difficulty->setString(getUIString("STR_STAGE_DIFFICULTY_ELITE"));
        placeBehind(difficulty, chapterName, 8);
    }

    const bool isOpen = account().isStageUnlock(stageTmplId);
    qd::GameStage* record = account().getGameStageByTmplId(stageTmplId);
    const int left = isOpen && record ? record->getCurCanBattleCount() : -1;
    lock->setVisible(!isOpen);
    for (Node* part : std::initializer_list<Node*>{countLabel, battlesLeft, battlesADay}) part->setVisible(left >= 0);
    battlesLeft->setString(std::to_string(left));
    battlesLeft->setTextColor(left < 1 ? Color4{184, 0, 0, 255} : Color4{116, 116, 116, 255});
    battlesADay->setString(std::to_string(stage->count));
}
