#pragma once

#include <map>
#include <string>
#include <unordered_map>

#include "engine/skeletons/skeleton_data.h"

namespace engine {
struct SkeletonNode;
struct SkeletonEvent;
}  // namespace engine

// A row of the skeleton catalogue.
struct SkeletonTemplate {
    int tmplId = 0;
    std::string skeletonPath;
    std::string atlasPath;
    float scale = 1;
    int fileType = 1;  // 0 JSON, 1 binary
};

// Hands out the skeletons of the catalogue "template/tpl_spine.json". Each is read at its first request and then shared
// by all nodes that show it. The cache owns one reference to each. What is removed while nodes show it stays until the
// last of them lets go.
class SkeletonResourceManager : public engine::ISkeletonDataStory {
 public:
    static SkeletonResourceManager* getInstance();

    SkeletonResourceManager();
    ~SkeletonResourceManager() override;
    SkeletonResourceManager(const SkeletonResourceManager&) = delete;
    SkeletonResourceManager& operator=(const SkeletonResourceManager&) = delete;

    // Null for an unknown id and for files that can't be read.
    engine::SkeletonData* getSkeletonResource(int id);
    const SkeletonTemplate* getSkeletonTemplate(int id) const;

    // A node lets go of the data and leaves its reference here.
    void removeSkeleton(engine::SkeletonData*) override;
    void removeSkeletonResourceByData(engine::SkeletonData*);

    void removeSkeletonResource(int id);      // with its picture
    void removeSkeletonResourceById(int id);  // the picture stays when nothing shows the skeleton
    void removeUnusedSkeletonResources();     // the pictures stay
    void clearAllSkeletonResources();
    void loadAllSkeletonResources();
    void readCatalogue();  // anew, after an update

 private:
    struct Entry {
        engine::Ref<engine::SkeletonData> data;
        bool isLeaving = false;  // removed, but still shown
    };

    engine::SkeletonData* load(const SkeletonTemplate&);
    void removePicture(int id);

    std::unordered_map<int, SkeletonTemplate> templates;
    std::map<int, Entry> entries;
};

// A new node that shows a skeleton of the catalogue; null when there is none.
// It is heard where its animations have a cue "onPlaySound".
engine::SkeletonNode* createSkeleton(int id);
void playSoundCue(const engine::SkeletonEvent&);
