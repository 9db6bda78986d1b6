#pragma once

#include <map>

#include "Classes/Scene/SceneConfig.h"
#include "engine/engine.h"
#include "world/battle_view.h"

class BattleField;
class EnvironParticle;
class GroundEnvironEffect;
class InfiniteParallaxNode;
struct SwitchMapMsg;

// The scrolling field of a battle: its layers, where one may go on it, the camera, and changes of the map.
class Landscape {
 public:
    using Node = engine::Node;
    using Vec2 = engine::Vec2;
    using Size = engine::Size;

    explicit Landscape(BattleField&);
    ~Landscape();

    // --- The layers ---
    bool useMap(int id, Size size = {});  // its own size if none is given; false: there is no such map
    void create();
    Node* battleField() const;                            // what the camera moves
    Node* logicLayer() const { return logic; }            // fighters, bullets, managers
    Node* underLogicLayer() const { return underLogic; }  // what lies on the ground
    Node* frontLayer() const { return front; }            // weather
    void updateLayers();                                  // after the field was moved
    const SceneConfig* getSceneConfig() const { return config; }
    Size getSceneSize() const { return sceneSize; }
    void applySceneShader(Node* view);
    void createOverBrand(float x, float y, const std::string& picture);
    void initEndAniEffect();  // marks the ground that must be held
    void flashWarningArea(int id);

    // --- Another map ---
    void onSwitchMap(const SwitchMapMsg&);
    bool switchMap(int id);
    void changeScene();                          // the scenery around the fighters, once a battle
    void changeSceneTo(const std::string& map);  // to one that a cut scene names

    // --- Places ---
    // How large something is shown at this depth: 0.7 at the lower ground line, down to 0.2.
    float getScaleInScene(float depth, float factor) const;
    static void zoomNode(Node*, float scale);  // each axis keeps its sign
    float getSceneLeftX() const;               // the window's edges in game space
    float getSceneRightX() const;
    Vec2 getMovableLeftDownPoint(float x) const;
    Vec2 getMovableRightUpPoint(float x) const;  // x 0: no end
    base::Rect getCurrentRect(qd::Id avatarId) const;
    bool checkMovable(Vec2 ground) const;
    static bool checkBlock(Vec2 p1, Size s1, Vec2 p2, Size s2);

    // --- The camera ---
    qd::CameraView camera();
    qd::CameraMove moveCamera(qd::Point2D delta);
    void rememberAvatarPosition();  // the camera goes by what it walks from here
    void placeField(Vec2);
    void zoomCamera(float change);
    Vec2 getStandardPosition() const;  // where the hero belongs, in the field's space
    Vec2 getHeroOffset() const;        // from where it is, on the screen
    float getMinScreenScale() const;
    void resetSrcScale();  // pulses and shakes return to the field's present scale
    void shakeScreen(const std::string& handleName);
    void sceneHeartbeatOnce();
    void stopSceneHeartbeat();

    // --- Kept for other callers ---
    Vec2 getEnteringOffset() const;
    void sceneHeartbeat();
    void sceneHeartbeatByXY(float x, float y);
    void sceneHeartbeatByXYOnce(float, float);
    void showSceneShade();
    void hideSceneShade();

 private:
    void useConfig(SceneConfig&, Size);
    void leaveArea();
    void showArea(SceneConfig&);
    void createBattleField();
    Node* createLayer(const SceneLayer&);
    void createSwitchLayer();
    void createFrontLayer();
    static void createEffectAnimation();
    void initEnvironEffect();
    void finishSwitchMap();
    bool beginPulse(engine::Action);

    BattleField& battle;
    int mapId = 0;  // -1 after a change of the area
    const SceneConfig* config = nullptr;
    Size sceneSize;
    Node* rig = nullptr;  // carries the field and takes its shakes, so that the camera goes on meanwhile
    engine::Ref<InfiniteParallaxNode> field;
    engine::Ref<Node> logic;
    engine::Ref<Node> underLogic;
    Node* front = nullptr;
    Node* switchLayer = nullptr;
    engine::Weak<Node> shade;
    engine::Weak<EnvironParticle> environParticle;
    engine::Weak<GroundEnvironEffect> groundEffect;
    std::map<int, engine::Weak<Node>> warningAreas;
    float baseScale = 1;
    bool pulsing = false;
    Vec2 lastAvatarPosition;
};
