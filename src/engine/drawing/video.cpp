#include "engine/drawing/video.h"

#include "base/scheduler.h"

namespace engine {

void VideoView::setFile(Str path) { file = path; }

void VideoView::play() {
    if (const auto told = onState) told(this, playing);
    const Weak<VideoView> self = this;
    runOnMainThread([self] {
        const Ref<VideoView> view = self.get();
        if (!view) return;
        if (const auto told = view->onState) told(view, completed);
    });
}

}  // namespace engine
