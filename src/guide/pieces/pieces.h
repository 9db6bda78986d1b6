// The pieces that lessons are made of. Each says what a tap on its target does, and one beside it.
#pragma once

#include "Classes/UI/KLWidget.h"
#include "Classes/UI/Widget/TalkConversation.h"
#include "guide/pieces/GuidePiece.h"

// --- They point at a widget, and let nothing else be tapped unless they are "free" ---

// The tap goes through to the widget, whose screen ends the step.
struct UIFunctionWidgetGuide : PointingPiece {
    using PointingPiece::PointingPiece;
    static UIFunctionWidgetGuide* create(GuideEvent* step) { return engine::make<UIFunctionWidgetGuide>(step); }
    bool claims(Vec2 point) override { return PointingPiece::claims(point) && !hits(point); }
};

// The step is over, then "eventName" is raised.
struct UISpineClickForceGuide : PointingPiece {
    using PointingPiece::PointingPiece;
    static UISpineClickForceGuide* create(GuideEvent* step) { return engine::make<UISpineClickForceGuide>(step); }
    void onTapInside() override;
};

// The step is over, then the map opens at "stageTmpId".
struct UIChooseStageForceGuide : PointingPiece {
    using PointingPiece::PointingPiece;
    static UIChooseStageForceGuide* create(GuideEvent* step) { return engine::make<UIChooseStageForceGuide>(step); }
    void onTapInside() override;
};

// "eventName" is raised, with the number "type" if there is one; then the step is over.
struct MainSceneButtonForceGuide : PointingPiece {
    using PointingPiece::PointingPiece;
    static MainSceneButtonForceGuide* create(GuideEvent* step) { return engine::make<MainSceneButtonForceGuide>(step); }
    void onTapInside() override;
};

// A handler is called with the step, once. "canSkip" false: the lesson can't be skipped here.
struct CommonButtonForceGuide : PointingPiece {
    using PointingPiece::PointingPiece;
    static CommonButtonForceGuide* create(GuideEvent* step) { return engine::make<CommonButtonForceGuide>(step); }
    void setAppointContentSize(const engine::Size& size) { appointed = size; }  // in place of the widget's
    void setTouchEndHandler(engine::Fn<GuideEvent*> act) { handler = std::move(act); }

 protected:
    engine::Rect measure(const Node& widget) const override;
    void onTapInside() override;
    bool countsStrayTaps() const override { return param("canSkip").isNull() || param("canSkip").asBool(); }

 private:
    engine::Size appointed;
    engine::Fn<GuideEvent*> handler;
};

// --- They explain ---

// A hand that moves to and fro beside a text. Any tap goes on.
struct CommonDescriptionForceGuide : PointingPiece {
    using PointingPiece::PointingPiece;
    static CommonDescriptionForceGuide* create(GuideEvent* step) {
        return engine::make<CommonDescriptionForceGuide>(step);
    }

 protected:
    void doLayout() override;
    void onTap(const engine::Touch&) override { complete(); }
};

// Somebody speaks: "name", "words", "path" and "direction". Any tap goes on.
struct CommonTalkForceGuide : GuidePiece {
    using GuidePiece::GuidePiece;
    static CommonTalkForceGuide* create(GuideEvent* step) { return engine::make<CommonTalkForceGuide>(step); }
    void show();
    void hangBelow(float barHeight) { talk->hangBelow(barHeight); }
    bool speaks() const override { return true; }

 protected:
    virtual std::string words() const { return param("words").asText(); }
    void addTalk(const std::string& words);

 private:
    TalkConversation* talk = nullptr;
};

// The words call the player's team by its name.
struct TeamNameTalkForceGuide : CommonTalkForceGuide {
    using CommonTalkForceGuide::CommonTalkForceGuide;
    static TeamNameTalkForceGuide* create(GuideEvent* step) { return engine::make<TeamNameTalkForceGuide>(step); }

 protected:
    std::string words() const override;
};

// A talk box as a widget of its own, for whoever wants one outside a lesson.
struct UIGuideDialog : KLWidget {
    static UIGuideDialog* create(int direction, const std::string& path, const std::string& name,
                                 const std::string& words);
};

// --- In a battle ---

// A picture over the dimmed battle, which "pause" holds meanwhile. Any tap goes on.
struct UIGuideSketchMap : GuidePiece {
    using GuidePiece::GuidePiece;
    static UIGuideSketchMap* create(GuideEvent* step) { return engine::make<UIGuideSketchMap>(step); }
    void show();

 protected:
    void onTap(const engine::Touch&) override;
};

namespace GIUG {

// Points at a button of the HUD, with two pictures. Only that can be tapped.
struct ButtonForceGuide : PointingPiece {
    using PointingPiece::PointingPiece;
    static ButtonForceGuide* create(GuideEvent* step) { return engine::make<ButtonForceGuide>(step); }

 protected:
    engine::Rect measure(const Node& widget) const override;
    void doLayout() override;
    Vec2 besideWords() const override { return {0, 20}; }
    bool claims(Vec2 point) override { return PointingPiece::claims(point) && !hits(point); }
    bool countsStrayTaps() const override { return false; }
};

// The same, but everything can be tapped.
struct ButtonUnForceGuide : ButtonForceGuide {
    using ButtonForceGuide::ButtonForceGuide;
    static ButtonUnForceGuide* create(GuideEvent* step) { return engine::make<ButtonUnForceGuide>(step); }

 protected:
    bool claims(Vec2) override { return false; }
};

// Somebody speaks over a battle that waits. Any tap goes on.
struct ConversationGuide : CommonTalkForceGuide {
    using CommonTalkForceGuide::CommonTalkForceGuide;
    static ConversationGuide* create(GuideEvent* step) { return engine::make<ConversationGuide>(step); }
    bool init() override;

 protected:
    void onTap(const engine::Touch&) override;
};

}  // namespace GIUG
