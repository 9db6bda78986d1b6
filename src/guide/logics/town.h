// What the logics ask of the town and of the battle on the screen.
#pragma once

#include "guide/logics/rows.h"

class MainScene;

namespace qd {
class GameAvatar;
}

namespace guide {

MainScene* shownTown();  // null while it isn't on the stage
bool isTownLoaded();
bool isOnlyMapOpen();  // at most the map of the stages lies over it
// Itself while it is shown; the way to a town's thing may be its arrow, or the wheel of the folded menu.
Node* wayTo(Node* goal);
bool isCovered();                        // a dialog lies over all
bool isInInstance(int instanceTmplId);   // the battle on the screen
bool isOthersPage(uint32_t heroTmplId);  // that of a fighter, but of another one
qd::GameAvatar* heroOfBattle();          // null without one
void waitForMapPage(Wait&);              // "isElite" and "chapterId"
bool isPageOf(const Wait&);              // "childName", if there is one, tells its page from others of the same screen

}  // namespace guide
