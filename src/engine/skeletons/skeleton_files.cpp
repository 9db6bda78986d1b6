/*
 * Loads a skeleton from its files: the atlas text becomes named regions on one page texture, and
 * the skeleton file becomes a definition read with those regions at hand. JSON is first packed
 * into the binary form, so both file types end in the same reader. The atlas is read before the
 * skeleton, and a failure in either returns null before the shared object is made.
 */
#include "engine/skeletons/skeleton_files.h"

#include <iomanip>
#include <sstream>

#include "base/files.h"
#include "base/log.h"

namespace engine {

namespace {

// Reads what follows the word "region".
bool readRegion(std::istream& line, Texture& page, std::map<std::string, Region>& regions) {
    std::string name;
    float x = 0;
    float y = 0;
    Region region;
    line >> std::quoted(name) >> x >> y >> region.width >> region.height;
    line >> region.offX >> region.offY >> region.origWidth >> region.origHeight >> region.rotate;
    // A failed read leaves the stream failed, so one test covers all the fields.
    if (!line) return false;
    region.texture = &page;
    if (!page.standIn) {  // else every region shows the whole box
        region.u = x / page.pixels.width;
        region.v = y / page.pixels.height;
        // A turned region 40 wide and 100 high at x 10 covers 100 across, so on a page 200 wide u
        // is 0.05 and u2 is 0.55.
        region.u2 = (x + (region.rotate ? region.height : region.width)) / page.pixels.width;
        region.v2 = (y + (region.rotate ? region.width : region.height)) / page.pixels.height;
    }
    // The first region of a name stays; a later one with the same name is dropped.
    regions.emplace(name, region);
    return true;
}

}  // namespace

std::optional<SkeletonAtlas> SkeletonAtlas::read(Str file, Str picture) {
    std::istringstream text(Files::get().readText(file));
    SkeletonAtlas atlas;
    Texture* page = nullptr;
    std::string line;
    for (int number = 1; std::getline(text, line); ++number) {
        std::istringstream words(line);
        std::string kind;
        if (!(words >> kind)) continue;
        if (kind == "page" && !page) {
            page = Textures::get().load(picture);
            if (!page) page = Textures::get().standIn(picture);
            page->keepSmallerCopies();
        } else if (kind != "region" || !page || !readRegion(words, *page, atlas.regions)) {
            // Also reached by a second page line or by a region before the page.
            logError("Atlas %s refused at line %d", file.c_str(), number);
            return std::nullopt;
        }
    }
    if (page) return atlas;
    logError("Atlas %s is missing or has no page", file.c_str());
    return std::nullopt;
}

// Cuts at the first dot: "hero.a.json" gives "hero.png".
std::string skeletonPicture(Str skeletonFile) { return skeletonFile.substr(0, skeletonFile.find('.')) + ".png"; }

SkeletonData* SkeletonData::create(const char* skeletonFile, const char* atlasFile, float scale, int id,
                                   ISkeletonDataStory* story, int fileType) {
    if (fileType != 0 && fileType != 1) {
        logError("Skeleton %s has the unknown file type %d", skeletonFile, fileType);
        return nullptr;
    }
    const auto atlas = SkeletonAtlas::read(atlasFile, skeletonPicture(skeletonFile));
    if (!atlas) return nullptr;
    // The reader keeps a reference to the atlas, which therefore has to outlive it.
    SkeletonBinary reader(*atlas);
    reader.scale = scale;
    std::unique_ptr<SkeletonDef> def;
    if (fileType == 1) {
        def = reader.readSkeletonDataFile(skeletonFile);
    } else if (const auto packed = packSkeleton(Files::get().readText(skeletonFile), skeletonFile); !packed.empty()) {
        def = reader.readSkeletonData(packed, skeletonFile);
    }
    if (!def) return nullptr;
    auto* data = make<SkeletonData>();
    data->def = std::move(def);
    data->id = id;
    data->story = story;
    return data;
}

void SkeletonData::releaseSelf() {
    if (story) {
        story->removeSkeleton(this);
    } else {
        release();
    }
}

}  // namespace engine
