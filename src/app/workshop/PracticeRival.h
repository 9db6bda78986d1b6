#pragma once

// The other side of a match at the pier that nobody else fights: sends its elites, and falls at its time.
class PracticeRival {
 public:
    void frame();

 private:
    int elites = 0;
};
