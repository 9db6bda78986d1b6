// Hands that point at the pages of adventures, dailies and competitions.
#include "Classes/UI/MainScene/Activity/ActivityCommonUI.h"
#include "Classes/UI/MainScene/Activity/ActivityCompetitionChooseUI.h"
#include "Classes/UI/MainScene/Activity/ActivityCompetitionUI.h"
#include "Classes/UI/MainScene/Activity/CompetitionChooseUI.h"
#include "Classes/UI/MainScene/Activity/DailyChooseUI.h"
#include "Classes/UI/MainScene/Adventure/AdventurePageUI.h"
#include "Classes/UI/MainScene/Adventure/adventure_pages.h"
#include "Classes/Utils/UITools.h"
#include "guide/logics/rows.h"

namespace guide {
namespace {

template <class S>
Pointer goButton(const char* name) {
    return onScreen<S>([name](S& page) -> Target {
        return {KLUIHelper::seekNodeByName(&page, name), [page = Weak<S>(&page)](GuideEvent* tapped) {
                    if (page) page->guideGoButton(tapped);
                }};
    });
}

Target adventure(AdventurePageUI& map, GuideEvent& step) {
    AdventurePanelItemUI* item = map.getAdventurePanelItem(step.getContentParam("index").asInt());
    return {item, [map = Weak<AdventurePageUI>(&map), item = Weak<AdventurePanelItemUI>(item)](GuideEvent* tapped) {
                if (map && item) map->guideAdventurePanelItem(item, tapped);
            }};
}

Target competition(CompetitionChooseUI& list, GuideEvent& step) {
    return targetOf(list.getItemByIndex(step.getContentParam("index").asInt()), &CompetitionChoosePanelUI::getButton,
                    &CompetitionChoosePanelUI::guideButton);
}

}  // namespace

std::vector<ContentRow> outingPoints() {
    using Race = ActivityCompetitionUI;
    using RaceStart = ActivityCompetitionChooseUI;
    return {
        {53, "AdventureItemChooseContentLogic", onScreen<AdventurePageUI>(adventure)},
        {54, "AdventureDifficultyBattleContentLogic", goButton<AdventureDifficultyPageUI>("Button_1")},
        {55, "AdventureChooseStageBattleContentLogic", goButton<AdventureMonsterChoosePageUI>("btnGo")},

        {61, "ChooseExpInstanceLogic",
         pointAt(&DailyChooseUI::getExpNode, &DailyChooseUI::guideExpInstanceClick).orNothing()},
        {62, "ChooseGoldInstanceLogic",
         pointAt(&DailyChooseUI::getGoldNode, &DailyChooseUI::guideGoldInstanceClick).orNothing()},
        {63, "DailyInstanceGoLogic",
         pointAt(&ActivityCommonUI::getGoButton, &ActivityCommonUI::guideGoClick).orNothing()},

        {65, "AcChallengeInstanceContentLogic", onScreen<CompetitionChooseUI>(competition)},
        {66, "AcCompetitionUIBeginContentLogic", pointAt(&Race::getStartGameButton, &Race::guideStartGameButton)},
        {67, "AcBattleContentLogic", pointAt(&RaceStart::getStartButton, &RaceStart::guideStartButton)},
    };
}

}  // namespace guide
