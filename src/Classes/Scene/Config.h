#pragma once

#include <cstdint>
#include <string>

// How the game starts, from "config.json". What the file doesn't name keeps its value.
class Config {
 public:
    static Config* getInstance();  // loaded by the first call
    Config() = default;

    void load();
    void reload() { load(); }

    uint8_t versionMajor = 0;
    uint8_t versionMinor = 0;
    uint8_t versionPatch = 0;
    uint8_t versionHotfix = 0;
    int buildNumber = 0;
    std::string versionDisplay;

    // The window, where the platform hasn't made one: width × scale by height × scale.
    float screenWidth = 1920;
    float screenHeight = 1080;
    float designScale = 0.5f;

    std::string sdkType = "GameSDKHelper";
    std::string startPicName = "HelloWorld.png";
    std::string startHealthPicName = "healthboard.png";
    std::string startVideoName = "startVideo.mp4";

    float battleFieldHeight = 1080;
    float battleFieldWidth = 1920;
    bool openGuideIndexRecord = false;  // the tutorial reports each finished step
};
