#include <algorithm>
#include <cmath>

#include "base/log.h"
#include "engine/skeletons/skeleton.h"

namespace engine {

namespace {

int roundsAt(const TrackEntry& entry, float time) {
    return static_cast<int>(std::clamp(std::floor(time / entry.endTime), 0.f, 1e9f));
}

// The time at which the running round is over.
float roundEnd(const TrackEntry& entry) {
    if (!entry.loop || entry.endTime <= 0) return entry.endTime;
    return static_cast<float>(roundsAt(entry, entry.time) + 1) * entry.endTime;
}

bool isFinished(const TrackEntry& entry) {
    return !entry.loop && entry.lastTime >= entry.endTime && entry.time >= entry.endTime;
}

}  // namespace

AnimationState::AnimationState(const SkeletonDef& def, TrackListener* listener) : def(def), listener(listener) {}

void AnimationState::tell(auto call) {
    if (!listener) return;
    const bool before = std::exchange(telling, true);
    call(*listener);
    telling = before;
}

Ref<Object> AnimationState::keepOwner() const {
    Object* owner = listener ? listener->owner() : nullptr;
    return owner && owner->refCount() > 0 ? owner : nullptr;  // it may be clearing its tracks on its way out
}

bool AnimationState::stillPlays(const Track& track, const TrackEntry& entry) const {
    return track.current.get() == &entry && (!listener || listener->goesOn());
}

void AnimationState::retire(Entry entry) {
    if (entry) retired.push_back(std::move(entry));
}

AnimationState::Entry AnimationState::createEntry(Str name, bool loop) const {
    const Animation* animation = def.findAnimation(name);
    if (!animation) {
        log("Animation not found: %s", name.c_str());
        return nullptr;
    }
    auto entry = std::make_unique<TrackEntry>();
    entry->animation = animation;
    entry->loop = loop;
    entry->endTime = animation->duration;
    return entry;
}

TrackEntry* AnimationState::setAnimation(int index, Str name, bool loop) {
    Entry next = createEntry(name, loop);
    if (!next) return nullptr;
    const Ref<Object> kept = keepOwner();
    TrackEntry* entry = next.get();
    Track& track = tracks[index];
    for (Entry& queued : track.queue) retire(std::move(queued));
    track.queue.clear();
    replaceCurrent(index, track, std::move(next));
    return entry;
}

TrackEntry* AnimationState::addAnimation(int index, Str name, bool loop, float delay) {
    Track& track = tracks[index];
    if (!track.current) return setAnimation(index, name, loop);
    Entry next = createEntry(name, loop);
    if (!next) return nullptr;
    next->delay = delay + roundEnd(track.queue.empty() ? *track.current : *track.queue.back());
    track.queue.push_back(std::move(next));
    return track.queue.back().get();
}

TrackEntry* AnimationState::getCurrent(int index) const {
    const auto track = tracks.find(index);
    return track == tracks.end() ? nullptr : track->second.current.get();
}

void AnimationState::clearTrack(int index) {
    const auto found = tracks.find(index);
    if (found == tracks.end()) return;
    const Ref<Object> kept = keepOwner();
    Track& track = found->second;
    for (Entry& queued : track.queue) retire(std::move(queued));
    track.queue.clear();
    replaceCurrent(index, track, nullptr);
    retire(std::move(track.fading));
}

void AnimationState::clearTracks() {
    const Ref<Object> kept = keepOwner();
    for (auto& [index, track] : tracks) clearTrack(index);
}

void AnimationState::setMix(Str from, Str to, float seconds) {
    mixes[{def.findAnimation(from), def.findAnimation(to)}] = seconds;
}

void AnimationState::replaceCurrent(int index, Track& track, Entry next) {
    if (track.current && !track.ending) {
        track.ending = true;
        tell([&](TrackListener& to) { to.trackEnded(index); });
        track.ending = false;
    }
    retire(std::move(track.fading));
    if (track.current && next) {
        const auto mix = mixes.find({track.current->animation, next->animation});
        if (mix != mixes.end() && mix->second > 0) {
            track.fading = std::move(track.current);
            track.mixLength = mix->second;
            track.mixTime = 0;
        }
    }
    retire(std::move(track.current));
    track.current = std::move(next);
    track.emptyRounds = 0;
    track.advanced = false;
    if (track.current) tell([&](TrackListener& to) { to.trackStarted(index); });
}

void AnimationState::advance(float dt) {
    const Ref<Object> kept = keepOwner();
    if (!telling) retired.clear();
    for (auto& [index, track] : tracks) {
        if (listener && !listener->goesOn()) return;
        advance(index, track, dt * timeScale);
    }
}

void AnimationState::advance(int index, Track& track, float dt) {
    if (!track.current) return;
    if (track.queue.empty() ? isFinished(*track.current) : track.current->lastTime >= track.queue.front()->delay) {
        Entry next;
        if (!track.queue.empty()) {
            next = std::move(track.queue.front());
            track.queue.erase(track.queue.begin());
        }
        replaceCurrent(index, track, std::move(next));
        if (!track.current) return;
    }
    TrackEntry& entry = *track.current;
    entry.lastTime = std::min(entry.lastTime, entry.time);  // somebody may have turned it back
    entry.time += dt * entry.timeScale;
    track.advanced = true;
    if (track.fading) {
        track.fading->time += dt * track.fading->timeScale;
        track.mixTime += dt;
        if (track.mixTime >= track.mixLength) retire(std::move(track.fading));
    }
}

void AnimationState::apply(Skeleton& skeleton) {
    const Ref<Object> kept = keepOwner();
    for (auto& [index, track] : tracks) {
        if (listener && !listener->goesOn()) return;
        if (track.current && track.advanced) apply(index, track, skeleton);
    }
}

void AnimationState::apply(int index, Track& track, Skeleton& skeleton) {
    TrackEntry& entry = *track.current;
    float alpha = 1;
    if (track.fading) {
        const TrackEntry& before = *track.fading;
        before.animation->apply(skeleton, before.time, before.time, before.loop, nullptr);
        alpha = track.mixTime / track.mixLength;
    }
    Fired fired;
    entry.animation->apply(skeleton, entry.lastTime, entry.time, entry.loop, listener ? &fired : nullptr, alpha);
    for (const SkeletonEvent& event : fired) {
        tell([&](TrackListener& to) { to.trackFired(index, event); });
        if (!stillPlays(track, entry)) return;
    }
    complete(index, track, entry);
    if (track.current.get() == &entry) entry.lastTime = entry.time;
}

void AnimationState::complete(int index, Track& track, TrackEntry& entry) {
    const int rounds = endedRounds(track, entry);
    if (rounds == 0 || !listener) return;
    if (const auto onComplete = entry.onComplete) {
        tell([&](TrackListener&) { onComplete(rounds); });
        if (!stillPlays(track, entry)) return;
    }
    tell([&](TrackListener& to) { to.trackCompleted(index, rounds); });
}

// How many rounds are over when one has just ended, else 0.
int AnimationState::endedRounds(Track& track, const TrackEntry& entry) const {
    if (!entry.loop) return entry.lastTime < entry.endTime && entry.time >= entry.endTime ? 1 : 0;
    if (entry.endTime <= 0) return ++track.emptyRounds;
    const int rounds = roundsAt(entry, entry.time);
    return rounds > roundsAt(entry, entry.lastTime) ? rounds : 0;
}

}  // namespace engine
