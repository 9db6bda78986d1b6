#pragma once

#include <set>

#include "Classes/UI/MainScene/Activity/reward_rows.h"
#include "Classes/UI/Rows.h"
#include "proto/activity_messages.h"

// What the places of a competition win.
class CompetitionRankRewardUI : public Screen<CompetitionRankRewardUI> {
 public:
    void setData(qd::GameActivity& contest);
    void initFields() override;
    void refresh() override;

 private:
    Child<Text> rankText{this, "realRoot/myranking1"};
    Child<Text> pointsText{this, "realRoot/myranking"};
    Child<Node> unrankedHint{this, "realRoot/RankingHint1"};
    Child<Node> mailHint{this, "realRoot/byMail"};
    Rows<RankRewardPanelUI, int> rows{this, "realRoot/Panel_2", {840, 100}};
    uint32_t activityId = 0;
};

// What the points in a competition are worth, the most on top. A bar beside the list fills up to the player's.
class CompetitionAccRewardUI : public Screen<CompetitionAccRewardUI> {
 public:
    void setData(const std::vector<qd::ActScoreRewardInfo>& collected, const qd::GameActivity* contest);
    void initFields() override;
    void refresh() override;
    void onEnter() override;

 private:
    // Where an edge of the view lies: how many points that is, behind how many steps, and how far into the next.
    struct Edge {
        int points = 0;
        int step = 0;
        float fraction = 0;
    };
    Edge getCurScrollScore(bool bottomEdge) const;
    float fillBetween(const Edge& bottom, const Edge& top, int points) const;  // in per cent
    void showProgress();
    void showLowestPrize();
    qd::GameActivity* contest() const;

    Child<Text> rankText{this, "realRoot/myranking"};
    Child<Text> pointsText{this, "realRoot/txtAccumulatePoints"};
    Child<Node> frame{this, "Image_119"};
    Child<LoadingBar> bar{this, "Image_119/LoadingBar_7"};
    Child<Node> marker{this, "Image_120"};
    Rows<RewardPanelUI, int> rows{this, "Panel_1", {840, 100}};

    uint32_t activityId = 0;
    std::set<uint32_t> receivedIds;
    std::vector<int> steps;  // points
};
