#pragma once

#include <string>
#include <vector>

#include "proto/chat_messages.h"

namespace qd {

// A comment on its way over a page. Colours are 0xRRGGBB.
struct Barrage {
    int color = 0;
    int colorSide = 0;  // the outline
    std::string text;
    float speed = 0;   // units a second
    float height = 0;  // of its lane
};

// What players have left on the stage whose page is open.
class GameBarrageManager {
 public:
    static GameBarrageManager* getInstance();

    // What the comments are about: a stage or an activity, and the kind of page that shows them.
    enum Page { storyStage = 10, adventure = 12, activity = 14 };
    static int keyOf(int id, Page page) { return id * 100 + page; }
    int makeStageId(int id, Page page) { return key = keyOf(id, page); }
    bool isSameStageId(int id) const { return key == id; }

    void setBarrages(const MessageBarrageGet& reply);
    void setBarrageInfo(int color, int colorSide, const std::string& text);
    void addBarrage(int color, int colorSide, const std::string& text, float speed, float height);
    void clearBarrageVector() { barrages.clear(); }
    const std::vector<Barrage>& getBarrages() const { return barrages; }

    static int getColorSideWithColor(int color);

 private:
    int key = 0;
    std::vector<Barrage> barrages;
};

}  // namespace qd
