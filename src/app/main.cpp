#include "app/AppDelegate.h"
#include "app/Surroundings.h"
#include "app/workshop/LateAnswers.h"
#include "app/workshop/workshop.h"

namespace {

bool play(const CommandLine& line) {
    const Surroundings surroundings(line, Surroundings::Guest::player);
    AppDelegate game;
    game.localPort = surroundings.getPort();
    std::optional<LateAnswers> late;
    if (line.late) late.emplace(*line.late);
    return openWindow(engine::Surface::window, line) && engine::run(game) == 0;
}

}  // namespace

int main(int count, char** words) {
    const std::optional<CommandLine> line = readCommandLine(count, words);
    if (!line) return 2;
    const std::optional<bool> otherWork = runWorkshop(*line);
    return (otherWork ? *otherWork : play(*line)) ? 0 : 1;
}
