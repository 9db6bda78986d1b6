// Small tools that many screens use.
#pragma once

#include <rapidjson/fwd.h>

#include <deque>
#include <string>

#include "core/AnyValue.h"
#include "core/geometry.h"
#include "engine/engine.h"

namespace qd {
struct AttributeTemplate;
}

// --- Later ---

// Runs the callback on the node's stage after a while; never when the node is gone or off the stage. The name is for
// stopDelayDo.
void delayDo(engine::Node*, engine::Fn<> callback, float delaySeconds, const std::string& name = "");
void stopDelayDo(engine::Node*, const std::string& name);

// Runs one queued action a frame, for what would be too slow at once, like the cells of a long panel.
class EachFrameAnAction : public engine::Node {
 public:
    void addAnAction(const engine::Fn<>& action);
    void update(float) override;

 private:
    std::deque<engine::Fn<>> actions;
};

// --- Nodes ---

namespace KLUIHelper {

// The root itself or the first below it, depth first; null when there is none.
engine::Node* seekNodeByName(engine::Node* root, const std::string& name);
engine::Node* seekNodeByTag(engine::Node* root, int tag);

}  // namespace KLUIHelper

namespace UITools {

// A hidden red dot at this share of the node's size, named "noticeIcon"; one a node.
void addNotice(engine::Node*, float xRatio, float yRatio);
void showStar(engine::Node*, int count);
// Wraps a text to the width of the view that holds it, lets the view scroll as far as it goes, and shows its start.
void fitScrollingText(engine::ScrollView*, engine::Text*);

}  // namespace UITools

// Clip an icon where it stands.
void createCircleIcon(engine::Node* icon);
void createHexagonIcon(engine::Node* icon);
engine::ClipNode* createClippingNode(engine::Node* content, engine::Node* stencil);
engine::DrawNode* getCircleNode(const engine::Node*);

std::string clockText(int64_t seconds);    // "01:02:05"
std::string minutesText(int64_t seconds);  // "62:05"

// A text with its shadow below it.
void setStandardLabelString(engine::Text* shadow, engine::Text* label, const std::string& text);

// The first of the files FOLDER/00001.png …; what moves it is its user object, to be run by the caller.
engine::Sprite* createSequenceFrameAnimation(const std::string& folder, int first, int last, float scale, float speed);

// --- Numbers, colours, values ---

std::string number2EnglishFormat(long long number, char separator);
int RandomInt(int low, int high);          // both ends; for decoration only
float RandomFloat(float low, float high);  // likewise
engine::Color3 getColorFromInt(int rgb);
void replaceSpecificCharStr(const std::string& source, std::string& target, char from, char to);
engine::Value getValueFromBaseValue(const qd::AnyValue&);
engine::Value jsonValueToValue(const rapidjson::Value&);  // null becomes ""

// An attribute as all screens write it, whole or with one decimal: "12", "10%~25%", "1.5s". And what a step adds to
// that: empty when the same will stand there afterwards.
struct ValueAndGain {
    std::string value;
    std::string gain;
};
ValueAndGain valueAndGain(const qd::AttributeTemplate&, std::pair<float, float> now, std::pair<float, float> next);
std::string getAttrValueString(unsigned attrId, float low, float high);
bool isRangeAttribute(const qd::AttributeTemplate&);  // else the second number is without meaning
// "12.5%", "1.5s": cut, not rounded, so that nothing reads 100% before its end.
std::string writtenValue(double value, const char* unit, bool isWhole = false);
std::string writtenLevel(int level);            // "Lv.5"
std::string writtenRanks(int first, int last);  // "1", "2-10"

// --- Game space on the screen ---

inline constexpr float groundFactor = qd::groundFactor;
engine::Vec2 ConvertFromGameSpaceToWorldSpace(engine::Vec2 ground);
engine::Vec2 ConvertFromGameSpaceToWorldSpace(const qd::GamePosition&);
engine::Vec2 ConvertFromWorldSpaceToGameSpace(engine::Vec2 screen);
qd::GamePosition ConvertPositionToGameSpace(const qd::GamePosition& screenWithHeight);
