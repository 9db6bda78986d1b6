#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "frame/Database.h"
#include "frame/json.h"

namespace server {

// All that lasts, in one file of a folder. Documents are reached through a Turn; lines, boards and names here, and they
// belong to the turn's transaction like all else.
class Store {
 public:
    // A file that is damaged is put aside, and the last good copy takes its place; of one that can be read, only what
    // is damaged. Refused, with all files left as they are, when there is no room for that. The copy is made here, at
    // the end and by keepCopy(), of nothing but a whole store.
    explicit Store(const std::string& folder);
    ~Store();

    void keepCopy();
    void keepCopyInTime();  // every few minutes of play
    // Key of the notice that tells of lost progress, for some days; mostly empty.
    const std::string& mishap() const { return mishapKey; }

    // Lines: chat, logs, comments. A channel keeps its newest ones.
    struct Line {
        int64_t number = 0;  // from 1 in each channel
        int64_t time = 0;
        Json content;
    };
    int64_t addLine(const std::string& channel, const Json& content, int keep);
    std::vector<Line> linesAfter(const std::string& channel, int64_t number, int most);  // the newest, oldest first
    void eraseLines(const std::string& channel);

    // Boards: the highest score first, of equal ones that which was there earlier.
    struct Place {
        int rank = 0;  // from 1
        std::string who;
        int64_t score = 0;
    };
    void setScore(const std::string& board, const std::string& who, int64_t score);
    std::vector<Place> places(const std::string& board, int firstRank, int count);
    std::optional<Place> placeOf(const std::string& board, const std::string& who);
    int64_t sumOfScores(const std::string& board);
    void eraseBoard(const std::string& board);

    // Names of a kind, such as "player", are unique, in capitals or not. An owner has one; a new one frees the old.
    bool takeName(const std::string& kind, const std::string& name, const std::string& owner);  // false: another's
    std::string ownerOfName(const std::string& kind, const std::string& name);                  // empty: nobody's
    void freeName(const std::string& kind, const std::string& owner);

    int64_t next(const std::string& counter);  // 1, 2, 3…

    std::string read(const std::string& kind, const std::string& id);  // empty: there is none
    void write(const std::string& kind, const std::string& id, const std::string& json);
    void erase(const std::string& kind, const std::string& id);
    std::vector<std::string> idsOf(const std::string& kind);

    Database& database() { return *connection; }
    std::string dump();  // everything but who may enter, as text

 private:
    bool open();
    bool mend();
    void recover();
    void copy();
    void spreadWord();
    std::string recentMishap() const;

    const std::string file, goodCopy, lastMishap;
    std::unique_ptr<Database> connection;
    std::string mishapKey;
    int64_t copiedAt = 0;  // on the steady clock
};

}  // namespace server
