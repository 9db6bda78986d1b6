// Scenes that scroll, the town and the stages' maps, as their files describe them; and what a battle starts with.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/math.h"

struct SceneLayerImage {
    float x = 0;
    float y = 0;
    int zIndex = 0;
    float scale = 1;
    std::string path;
    std::string leadsTo;  // a sign in the town: a press goes to the entrance with that tag
};

// A particle file.
using SceneLayerParticle = SceneLayerImage;

// A skeleton that plays, such as a flag or a passer-by.
struct SceneLayerEffect {
    float x = 0;
    float y = 0;
    int zIndex = 0;
    float scale = 1;
    std::string animationName;
    std::vector<std::string> specialAnimations;  // played now and then
    int minInterval = -1;                        // seconds between two of them; -1: never
    int maxInterval = -1;
    int skeletonId = -1;
    int orientation = 1;  // -1: mirrored
    float speed = 1;
    int afterStage = 0;  // in the town: there once the player has won that stage
};

// A building of the town that opens something.
struct SceneFunctionEnter {
    std::string tag;  // the event that a tap raises
    std::string name;
    float x = 0;
    float y = 0;
    float nameX = 0;
    float nameY = 0;
    int labelSkeletonId = 0;
    int skeletonId = 0;
    std::string labelAnimation;
    std::string standby;
    std::string idle;
    std::string special;
    std::string click;
    std::string clickSound;
    float interval = 0;
    float scale = 1;
    float labelScale = 1;
    float speed = 1;
    std::string specialEventHappen;
    std::string specialEventDisappear;
    float noticeX = 0;
    float noticeY = 0;
    std::string noticeEvent;
};

struct SceneLayer {
    int zIndex = 0;
    float width = 0;
    float height = 0;
    bool isGroundLayer = false;
    bool isLogicLayer = false;  // people and fighters walk here
    int tag = 0;
    std::vector<SceneLayerImage> images;
    std::vector<SceneLayerEffect> effects;
    std::vector<SceneLayerParticle> particles;
    std::vector<SceneFunctionEnter> functionEnters;
};

struct SceneArea {
    enum Type : int8_t { rectangle = 1, circle = 2 };

    int id = 0;
    int8_t type = 0;
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
    float radius = 0;
};

struct SceneConfig {
    float scale = 1;
    float width = 1920;
    float height = 1080;
    float minLayerWidth = 1920;
    float minLayerHeight = 1080;
    float groundDownY = 50;
    float groundUpY = 750;
    int cellX = 20;
    int cellY = 10;
    float cameraScale = 1;
    float initPosX = 0;
    float initPosY = 0;
    std::string vertexShader;
    std::string fragmentShader;
    std::vector<SceneLayer> layers;
    std::vector<SceneArea> areas;
    bool areaIsBlock = false;  // else the areas are where one may walk
    bool infinite = false;

    // The town: entrances and passers-by. False, with a line in the log, when the file can't be read; `music` is what
    // it wants to hear.
    bool readTown(const std::string& path, std::string& music);
    // A stage's map: areas, shader, camera.
    bool readStageMap(const std::string& path);
};

// What a battle starts with.
struct StageInfo {
    int tmplId = 0;
    std::string name;
    std::string map;
    std::string music;
    std::string battleMusic;
    bool touchHurt = false;  // monsters hurt by touching
    int touchHurtSpellId = 2001;
    bool autoRun = false;
    base::Vec2 startPoint;
    std::map<int, SceneConfig> scenes;                // by the scene's index in the stage
    std::map<int, SceneConfig> switchScenes;          // what a scene changes into
    std::map<std::string, SceneConfig> cutSceneMaps;  // where its cut scenes lead, by path
};
