#pragma once

#include "Classes/UI/Screen.h"

// How an update goes on: a line that says what happens, a bar with a runner, and the versions in the corners.
class UpgradeUI : public Screen<UpgradeUI> {
 public:
    void showChecking(int dots);
    void showDownload(Str version, double bytes);
    void showProgress(int percent, double total, double done);
    void showUnpacking(Str name);
    void showLoading();
    void showOutdated();  // only a whole new game will do
    void clearStatus() { status->setString(""); }

    // Versions are numbers: 10203 shows as 1.02.03.
    void setCurInfo(Str version);
    void setNewInfo(Str version);  // "": none is known
    void setPercentage(int percent);

    void initFields() override;

 private:
    Child<Node> corners{this, "noAdjust_versions"};
    Child<Text> current{corners, "Text_dangqian"};
    Child<Text> newest{corners, "Text_zuixin"};
    Child<Text> status{this, "Text_shuoming"};
    Child<Text> progress{this, "Text_jindu"};
    Child<Node> track{this, "loadingbar_di"};
    Child<LoadingBar> bar{track, "loadingBar_tiao"};
    Node* runner = nullptr;
};
