#pragma once

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/engine.h"

inline std::string pictureOfSheet(base::Str plist) { return plist.substr(0, plist.rfind('.')) + ".png"; }

// Pictures by their names, whichever sprite sheet holds them. A sheet is loaded when one of its pictures is first asked
// for. Screens mostly call loadTexture and go on: the picture appears when its sheet is there.
class SpriteFactory {
 public:
    static SpriteFactory* getInstance();
    SpriteFactory() { readSheets(); }
    void readSheets();  // again, once an update has brought others

    // --- At once ---
    engine::Sprite* createSprite(const std::string& frameName);
    engine::ImageView* createImageView(const std::string& frameName);
    void addSpriteFrames(const std::string& frameName);

    // --- In the background ---
    // Null: the name is empty or the sheet's picture can't be read. False: no sheet holds it, and nobody will answer.
    bool addSpriteFramesAsync(const std::string& frameName, engine::Fn<engine::SpriteFrame*> callback);
    // The target is kept until its picture is there. Asked again meanwhile, it ends with the newest one.
    void loadTexture(engine::ImageView*, const std::string& frameName, engine::Fn<> done = {});
    void loadTexture(engine::Button*, const std::string& frameName, engine::Fn<> done = {});  // for all its states
    void setTexture(engine::Sprite*, const std::string& frameName, engine::Fn<> done = {});

    // Remembers all pictures of a sheet; whether this one is among them.
    bool searchOwnerPlistFile(const std::string& frameName, const std::string& plistPath);

    // --- Kept for other callers ---
    std::string getSuffix() const { return "png"; }

 private:
    std::string ownerOf(const std::string& frameName);  // "": no sheet
    void load(engine::Node* target, const std::string& frameName, engine::Fn<> apply, engine::Fn<> done);

    std::vector<std::string> sheets;
    size_t searched = 0;                                  // so many of them are among the owners
    std::unordered_map<std::string, std::string> owners;  // of a frame
    std::map<engine::Node*, unsigned> newest;             // request of a target that waits
    unsigned requests = 0;
};
