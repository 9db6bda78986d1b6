#pragma once

#include <map>

#include "core/GameObject.h"
#include "proto/activity_messages.h"

namespace qd {

struct ActivityTemplate;

// A daily activity or a competition, as far as the server has told of it.
class GameActivity : public GameObject {
 public:
    static Ref<GameActivity> create(Id id, uint32_t tmplId);  // null for an unknown one
    const char* getObjectTypeString() const override { return "GameActivity"; }
    const ActivityTemplate* getTemplate() const { return tmpl; }
    uint32_t getTmplId() const;

    // The board of a competition, page by page.
    void pushBoard(const ActBoard& row);  // a rank's earlier row goes
    const ActBoard* findBoardByRank(int rank) const;
    int getLowestRank() const { return board.empty() ? 0 : board.rbegin()->first; }
    void clearBoardList() { board.clear(); }

    // Wins of a daily activity today.
    int getTimes() const;
    void setTimes(int count, int64_t serverSeconds);
    void countPlay();

    int score = -1;
    int ranking = 0;      // -1: on no place
    int prizes = 0;       // for points, that wait to be claimed
    int64_t endTime = 0;  // server seconds

    // --- Kept for other callers ---
    const std::map<int, ActBoard>& getBoardList() const { return board; }

 private:
    GameActivity(Id id, const ActivityTemplate* tmpl) : GameObject(id), tmpl(tmpl) {}

    const ActivityTemplate* tmpl;
    std::map<int, ActBoard> board;
    int times = 0;
    int64_t timesAt = 0;  // server seconds
};

}  // namespace qd
