#pragma once

#include "engine/widgets/widget.h"

namespace engine {

// Stands where a video plays. There is no decoder: played, it is over in the next frame.
struct VideoView : Widget {
    enum State { playing, paused, stopped, completed };

    void setFile(Str);
    void play();
    Fn<VideoView*, State> onState;

 private:
    std::string file;
};

}  // namespace engine
