#include "Classes/Action/VibrationScreenAction.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>

#include <algorithm>
#include <limits>

#include "Classes/Utils/UITools.h"

using namespace engine;

namespace {

// Where a change stands now; it is over once its time is.
template <class Change>
auto advanceChange(std::optional<Change>& running, float elapsed) {
    const Change change = *running;
    const float passed = elapsed - change.start;
    if (passed >= change.length) running.reset();
    const float share = passed / std::max(change.length, std::numeric_limits<float>::epsilon());
    return change.from + change.by * std::min(1.f, share);
}

}  // namespace

VibrationScreenAction* VibrationScreenAction::createWithValue(const ValueMap& script) {
    auto* action = make<VibrationScreenAction>();
    return action->initWithValue(script) ? action : nullptr;
}

VibrationScreenAction* VibrationScreenAction::createWithFile(const std::string& path) {
    auto* action = make<VibrationScreenAction>();
    return action->initWithFile(path) ? action : nullptr;
}

bool VibrationScreenAction::initWithValue(const ValueMap& map) {
    const Value script(map);
    const int rate = script["framesPerSeconds"].asInt();
    contents = script["contents"].asList();
    if (rate <= 0 || contents.empty()) return false;
    secondsPerFrame = 1.f / rate;
    return initWithDuration(script["totalFrames"].asInt() * secondsPerFrame);
}

bool VibrationScreenAction::initWithFile(const std::string& path) {
    const std::string text = Files::get().readText(path);
    if (text.empty()) return false;
    rapidjson::Document json;
    if (json.Parse(text.c_str()).HasParseError()) {
        log("VibrationScreenAction::createWithFile load %s failed: %s", path.c_str(),
            rapidjson::GetParseError_En(json.GetParseError()));
        return false;
    }
    const auto hasWhole = [&](const char* key) { return json.HasMember(key) && json[key].IsInt(); };
    if (!json.IsObject() || !hasWhole("framesPerSeconds") || !hasWhole("totalFrames")) return false;
    if (!initWithValue(jsonValueToValue(json).asMap())) return false;
    std::ranges::stable_sort(contents, {}, [](const Value& event) {
        return event["frame"].isNull() ? std::numeric_limits<int>::max() : event["frame"].asInt();
    });
    return true;
}

void VibrationScreenAction::startWithTarget(Node* node) {
    IntervalAction::startWithTarget(node);
    startPosition = node->getPosition();
    initialScale = node->getScale();
    eventIndex = 0;
}

void VibrationScreenAction::update(float t) {
    const float elapsed = t * getDuration();
    while (eventIndex < contents.size() && elapsed >= startOf(contents[eventIndex])) openNextEvent();
    if (moving) updateMoving(elapsed);
    if (scaling) updateScaling(elapsed);
}

void VibrationScreenAction::openNextEvent() {
    const Value& event = contents[eventIndex++];
    const int type = event["eventType"].asInt();
    const float length = secondsPerFrame * event["durationFrame"].asInt();
    if (type == moveFromHere || type == moveFromStart) {
        const Vec2 here = getTarget()->getPosition();
        const float x = event["offsetX"].asFloat() + event["offsetX_var"].asFloat() * RandomFloat(-1, 1);
        const float y = event["offsetY"].asFloat() + event["offsetY_var"].asFloat() * RandomFloat(-1, 1);
        const Vec2 goal = (type == moveFromHere ? here : startPosition) + Vec2(x, y);
        moving = Change<Vec2>{startOf(event), length, here, goal - here};
    } else if (type == zoom) {
        const float now = getTarget()->getScale();
        scaling = Change<float>{startOf(event), length, now, initialScale * event["scale"].asFloat() - now};
    }
}

void VibrationScreenAction::updateMoving(float elapsed) {
    getTarget()->setPosition(advanceChange(moving, elapsed));
    if (afterMove) afterMove();
}

void VibrationScreenAction::updateScaling(float elapsed) { getTarget()->setScale(advanceChange(scaling, elapsed)); }
