#pragma once

#include "engine/engine.h"
#include "net/events.h"
#include "world/types.h"

class BattleField;
class Box;

namespace qd {
class GameInstance;
class GameMonster;
struct StageEndMsg;
}  // namespace qd

// From the last blow to the town: the report to the server, slow motion, the chest, the result, leaving and replaying.
class BattleEnd {
 public:
    // How the last blow is shown. Some modes have their own.
    struct Finale {
        float slowMotionFactor = 0.2f;
        float slowMotionSeconds = 5;  // by the wall clock
        bool hasDropBox = true;
        bool isLightAtAvatar = false;  // else where the last monster fell
    };
    Finale finale;

    explicit BattleEnd(BattleField&);
    ~BattleEnd();

    // --- Won or lost ---
    void onMonsterDieBegin(qd::GameMonster&);
    void onAvatarDie();
    void onRelive();
    void onInstanceDecided(const qd::GameInstance&);
    void onInstanceFinished(qd::GameInstance&);
    void onWinHandleEvent();
    void onFailHandleEvent(qd::GameInstance&);
    void onGuideInstanceEnd();
    void setSpeed(float factor);  // of all that moves

    // --- The chest ---
    bool isDropBoxWaiting() const;
    void openDropBox();

    // --- The report ---
    void startFightHeartBeat();
    void countHeartbeat() { ++heartbeatCount; }
    void showWin();                                             // its end has been seen: what the server said follows
    void sendNetStageEnd(bool won, int score, bool cancelled);  // once a run

    // --- The result ---
    bool isResultShown() const { return resultShown; }
    void onBattleLost();
    bool stopForResult(int instanceLevel);  // false when the battle is gone
    void onStageEnd(const qd::StageEndMsg*, int instanceLevel,
                    const engine::Fn<engine::Node&, const qd::StageEndMsg&>& screen);

    // --- Leaving ---
    void onExitInstance(const LeaveRequest*);
    void onReplay(const LeaveRequest*);
    void onMessageError();         // the replay is refused
    bool onEnterInstance(qd::Id);  // true: another battle follows
    void onSocketLost();

 private:
    void showLightInSection();
    void stageFinished();
    void stopSections();
    void onShowDropBox();
    void onOpenDropBox();
    void celebrate();
    void stopBattleSendMessage();
    void noNetworkWin();
    void onceSeen(engine::Fn<> next);
    void closeRun(const LeaveRequest*);
    void returnToTown();

    BattleField& battle;
    qd::GamePosition lastKillPosition;
    engine::Weak<Box> dropBox;
    bool dropBoxOpened = false;
    int heartbeatCount = 0;
    bool reported = false;
    bool isEndSeen = true;     // false from the last blow of a win to the end of its pose
    engine::Fn<> whatFollows;  // the result, or the town where the win was refused
    bool resultShown = false;
    bool replayAsked = false;
    bool leaving = false;
};
