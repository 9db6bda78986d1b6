#include "Classes/UI/MainScene/Ranking/RankMainUI.h"
#include "Classes/UI/MainScene/Ranking/events.h"
#include "Classes/UI/MainScene/Router.h"

void registerRankingScreens() {
    registerScreen<RankMainUI>("RankMainUI", "csd/rank/RankMainUI.csb");
    registerScreen<RankRowUI>("RankRowUI", "csd/rank/RankRow.csb");
    registerScreen<RankItem>("RankItem", "csd/rank/RankItem.csb");
    registerScreen<ClimbRankItem>("ClimbRankItem", "csd/rank/ClimbRankItem.csb");
    registerScreen<LevelRankItem>("LevelRankItem", "csd/rank/LevelRankItem.csb");
    registerScreen<StarRankItem>("StarRankItem", "csd/rank/StarRankItem.csb");
}

void routeRanking(Router on) {
    on(ev::EventRankingListEntrancePage).run([] {
        openScreen<RankMainUI>([](RankMainUI& screen) {
            screen.setData(0);
            screen.show();
        });
    });
}
