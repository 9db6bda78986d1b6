// Groups, and the way from the skeleton's calls to the handlers.
#include "Classes/Object/View/AnimationObject.h"

#include <cmath>
#include <set>

#include "Classes/Template/AnimationHandlerTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "base/seek.h"
#include "core/GameObjectManager.h"
#include "world/combat/GameSpell.h"

namespace {

const char* const skipTimer = "skipMissingAnimation";

template <class Table>
auto* handlerIn(const Table& table, const std::string& name, unsigned spellTmplId) {
    typename Table::mapped_type::mapped_type::pointer handler = nullptr;
    if (const auto ofSpell = table.find(spellTmplId); ofSpell != table.end())
        if (const auto found = ofSpell->second.find(name); found != ofSpell->second.end())
            handler = found->second.get();
    return handler;
}

// The spell's own, else the default one.
auto* handlerFor(const auto& table, const std::string& name, unsigned spellTmplId) {
    auto* own = handlerIn(table, name, spellTmplId);
    return own ? own : handlerIn(table, name, 0);
}

}  // namespace

qd::GameSpell* AnimationGroupState::getSpell() const {
    return spellId ? qd::findObject<qd::GameSpell>(spellId) : nullptr;
}

AnimationObject::AnimationObject(SkeletonData* data) : SkeletonNode(data) {
    onStart = [this](int track) { onAnimationStart(track); };
    onEnd = [this](int track) { onAnimationEnd(track); };
    onComplete = [this](int track, int loopCount) { onAnimationComplete(track, loopCount); };
    onEvent = [this](int track, const SkeletonEvent& cue) { onAnimationEvent(track, cue); };
    getSkeleton().updateWorldTransform();  // bones are asked for before the first frame
    AnimationObject::initAnimationHandlers();
}

AnimationObject::~AnimationObject() {
    onStart = onEnd = nullptr;
    hidePopo();
}

AnimationObject* AnimationObject::createWithData(SkeletonData* data) {
    return data ? make<AnimationObject>(data) : nullptr;
}

AnimationObject* AnimationObject::createWithFile(Str skeleton, Str atlas, float scale) {
    return createWithData(SkeletonData::create(skeleton.c_str(), atlas.c_str(), scale, 0, nullptr, 0));
}

void AnimationObject::faceAsOriented() {
    setScaleX(std::abs(getScaleX()) * static_cast<float>(getOriginalOrientation() * getOrientation()));
}

// --- Playing ---

// What a figure lacks is told once, not at each try.
std::string AnimationObject::problemKey(const std::string& name) {
    return std::to_string(reinterpret_cast<uintptr_t>(getSkeleton().def)) + name;
}

bool AnimationObject::hasAnimation(const std::string& name) { return getSkeleton().def->findAnimation(name); }

bool AnimationObject::play(const std::string& name, float speed, qd::GameSpell* spell) {
    remainingCastTime = castBeforeTime;
    const AnimationGroup* found = getAnimationGroup(name);
    if (!found || found->list.empty()) {
        logOnce(problemKey("group " + name), "AnimationObject::play(), group_name %s not found", name.c_str());
        return false;
    }
    const Ref<Node> kept = this;  // a handler may let go of it
    const AnimationGroup group = *found;
    AnimationGroupState state{.spellTmplId = spell ? spell->getTmplId() : 0,
                              .spellId = spell ? spell->getId() : 0,
                              .name = name,
                              .statuses = {group.list.size(), AnimationGroupState::pending}};
    AnimationGroupState& current = groupStates[group.tag];
    if (current.isRunning()) endGroup(current, GROUP_INTERRUPTED);
    timeScale = speed;
    state.serial = ++playSerial;
    state.statuses.front() = AnimationGroupState::playing;
    current = std::move(state);
    return startAnimation(group.tag, group.list.front());
}

bool AnimationObject::playSpell(qd::GameSpell* spell, float speed) {
    return spell && play(spell->getTemplate()->castAnimation, speed, spell);
}

void AnimationObject::reportMissing(const std::string& name, int trackKind) {
    logOnce(problemKey(name), "play animation failed: name=%s, ret=%d, tag=%d", name.c_str(), 0, trackKind);
}

bool AnimationObject::startAnimation(int trackKind, const std::string& name) {
    if (hasAnimation(name)) {
        if (trackKind == mainTrack) return setAnimation(0, name, false);
        if (trackKind == extraTrack && setExtraAnimation(0, name, true)) return true;
        if (trackKind == specialTrack && setSpecialAnimation(0, name, true)) return true;
    }
    reportMissing(name, trackKind);
    if (trackKind != mainTrack) return false;
    getState()->clearTrack(0);
    const auto skip = [this, serial = groupStates[mainTrack].serial](float) {
        const Ref<Node> kept = this;
        AnimationGroupState& state = groupStates[mainTrack];
        if (state.serial != serial || !state.isRunning()) return;
        state.statuses[state.index] = AnimationGroupState::finished;
        advanceGroup(true);
    };
    schedule(skipTimer, skip, {0, 1});
    return false;
}

void AnimationObject::interruptCurrentAnimationGroup() {
    const Ref<Node> kept = this;
    AnimationGroupState& state = groupStates[mainTrack];
    if (state.isRunning()) endGroup(state, GROUP_INTERRUPTED);
}

// The state is idle before the handler hears of the end: whatever it plays then interrupts nothing.
void AnimationObject::endGroup(AnimationGroupState& state, GroupEnd reason) {
    const Ref<qd::GameSpell> spell = state.getSpell();
    auto* handler = handlerFor(groupHandlers, state.name, state.spellTmplId);
    if (handler || reason == GROUP_INTERRUPTED) state = {};
    if (handler) handler->complete(reason, spell);
}

void AnimationObject::advanceGroup(bool toNext) {
    AnimationGroupState& state = groupStates[mainTrack];
    const AnimationGroup* group = getAnimationGroup(state.name);
    if (toNext) state.index = nextAnimationIndex < 0 ? state.index + 1 : std::exchange(nextAnimationIndex, -1);
    if (!group || state.index >= std::ssize(state.statuses) || state.index >= std::ssize(group->list))
        return endGroup(state, GROUP_DONE);
    state.statuses[state.index] = AnimationGroupState::playing;
    startAnimation(mainTrack, group->list[state.index]);
}

bool AnimationObject::ForRules::play(const std::string& name, bool loop, int track) {
    if (view.getAnimationGroup(name) && !loop && track == 0) return view.play(name);
    return view.setAnimation(track, name, loop);
}

qd::Point2D AnimationObject::ForRules::bone(const std::string& name) {
    const Vec2 offset = view.getBonePosition(name) - view.getPosition();
    return {offset.x, offset.y};
}

// --- The skeleton's calls ---

void AnimationObject::onAnimationStart(int track) {
    const TrackEntry* entry = getState()->getCurrent(track);
    if (!entry) return;
    const std::string& name = entry->animation->name;
    if (auto* handler = handlerFor(startHandlers, name, groupStates[mainTrack].spellTmplId))
        handler->handle(track, name);
}

void AnimationObject::onAnimationComplete(int track, int loopCount) {
    AnimationGroupState& state = groupStates[mainTrack];
    const AnimationGroup* group = getAnimationGroup(state.name);
    if (!group || state.index >= std::ssize(state.statuses) || state.index >= std::ssize(group->list)) return;
    state.statuses[state.index] = AnimationGroupState::finished;
    const int serial = state.serial;
    auto* handler = handlerFor(completeHandlers, group->list[state.index], state.spellTmplId);
    const int result = handler ? handler->complete(track, loopCount) : ANIMATION_NEXT;
    if (result != ANIMATION_STOP && state.serial == serial) advanceGroup(result == ANIMATION_NEXT);
}

void AnimationObject::onAnimationEvent(int track, const SkeletonEvent& cue) {
    if (auto* handler = handlerFor(eventHandlers, cue.name, groupStates[mainTrack].spellTmplId))
        handler->handle(track, cue);
    if (cue.name == "singBegin") {
        if (const TrackEntry* entry = getState()->getCurrent(0)) singLoopPoint = *entry;
    } else if (cue.name == "singEnd") {
        onSingEnd();
    } else {
        playSoundCue(cue);
    }
}

void AnimationObject::onSingEnd() {
    const TrackEntry* entry = getState()->getCurrent(0);
    const bool hasSung = singLoopPoint && entry && entry->timeScale > 0 && entry->time > singLoopPoint->time;
    if (hasSung) remainingCastTime -= (entry->time - singLoopPoint->time) / entry->timeScale;
    if (hasSung && remainingCastTime > 0) return loopPlayAnimationEvent(0, *singLoopPoint);
    singLoopPoint.reset();
    remainingCastTime = 0;
}

void AnimationObject::loopPlayAnimationEvent(int track, const TrackEntry& saved) {
    TrackEntry& entry = *getState()->getCurrent(track);
    getSkeleton().time -= entry.time - saved.time;
    entry.delay = saved.delay;
    entry.loop = saved.loop;
    entry.time = saved.time;
    entry.lastTime = saved.lastTime;
    entry.animation->apply(getSkeleton(), entry.lastTime, entry.time, entry.loop, nullptr);
    getSkeleton().updateWorldTransform();
}

// --- Groups ---

bool AnimationObject::addAnimationGroup(const std::string& name, const AnimationGroup& group) {
    return groups.try_emplace(name, group).second;
}

const AnimationObject::AnimationGroup* AnimationObject::getAnimationGroup(const std::string& name) const {
    return base::seek(groups, name);
}

void AnimationObject::clearStatus() {
    for (auto& [kind, state] : groupStates) clearAnimationGroupState(&state);
}

void loadAnimationGroups(const std::string& path, AnimationObject::AnimationGroups& into) {
    static std::set<std::pair<std::string, const void*>> known;
    if (!known.emplace(path, &into).second) return;
    qd::DataFile file(path);
    if (!file.isParsed()) return;
    qd::Row(file.object(), file).each("actionList", [&](qd::Row row) {
        AnimationObject::AnimationGroup group;
        row.integer("tag", group.tag);
        row.plain("list", group.list);
        into.try_emplace(row.text("name"), group);
    });
}

// --- Handlers ---

void AnimationObject::initAnimationHandlers() {
    for (const char* cue : {"onShakeH", "onShakeV"}) installEventHandler(cue, "AnimationObjectAnimationEvent_onShakeH");
}

void AnimationObject::installGroupHandler(const std::string& group, const std::string& handler, unsigned spell) {
    setAnimationGroupHandler(group, AnimationLogicManager::getInstance()->createAnimationGroupHandler(handler, *this),
                             spell);
}

void AnimationObject::installAnimationHandler(const std::string& name, const std::string& handler, unsigned spell) {
    setAnimationHandler(name, AnimationLogicManager::getInstance()->createAnimationHandler(handler, *this), spell);
}

void AnimationObject::installStartHandler(const std::string& name, const std::string& handler, unsigned spell) {
    setAnimationStartHandler(name, AnimationLogicManager::getInstance()->createAnimationStartHandler(handler, *this),
                             spell);
}

void AnimationObject::installEventHandler(const std::string& cue, const std::string& handler, unsigned spell) {
    setAnimationEventHandler(cue, AnimationLogicManager::getInstance()->createAnimationEventHandler(handler, *this),
                             spell);
}

void AnimationObject::installHandlerTemplates(qd::Id fighterId, unsigned fighterTmplId) {
    const auto* records = AnimationHandlerTemplateManager::getInstance()->getAnimationHandlerTemplates(
        qd::GameObject::extractType(fighterId), fighterTmplId);
    if (!records) return;
    for (const AnimationHandlerTemplate* record : *records) {
        const auto& [groupName, groupHandler] = record->groupHandlerName;
        for (const unsigned spell : record->spellTmplId) {
            installGroupHandler(groupName, groupHandler, spell);
            AnimationGroup group{record->animationTag};
            for (const auto& [animation, handler] : record->animationHandlerNames) {
                group.list.push_back(animation);
                if (!handler.empty()) installAnimationHandler(animation, handler, spell);
            }
            addAnimationGroup(groupName, group);
            for (const auto& [cue, handler] : record->eventHandlerNames) installEventHandler(cue, handler, spell);
            for (const auto& [name, handler] : record->startHandlerNames) installStartHandler(name, handler, spell);
        }
    }
}

bool AnimationObject::setAnimationGroupHandler(Str name, std::unique_ptr<AnimationGroupHandler> handler,
                                               unsigned spell) {
    groupHandlers[spell][name] = std::move(handler);
    return true;
}

bool AnimationObject::setAnimationHandler(Str name, std::unique_ptr<AnimationHandler> handler, unsigned spell) {
    completeHandlers[spell][name] = std::move(handler);
    return true;
}

bool AnimationObject::setAnimationStartHandler(Str name, std::unique_ptr<AnimationStartHandler> handler,
                                               unsigned spell) {
    startHandlers[spell][name] = std::move(handler);
    return true;
}

bool AnimationObject::setAnimationEventHandler(Str name, std::unique_ptr<AnimationEventHandler> handler,
                                               unsigned spell) {
    eventHandlers[spell][name] = std::move(handler);
    return true;
}

AnimationGroupHandler* AnimationObject::getAnimationGroupHandler(Str name, unsigned spell) const {
    return handlerIn(groupHandlers, name, spell);
}

AnimationEventHandler* AnimationObject::getAnimationEventHandler(Str name, unsigned spell) const {
    return handlerIn(eventHandlers, name, spell);
}

void AnimationObject::clearHandlers() {
    groupHandlers.clear();
    completeHandlers.clear();
    eventHandlers.clear();
    startHandlers.clear();
}
