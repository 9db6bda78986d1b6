#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "engine/skeletons/skeleton_data.h"

namespace engine {

// The pictures of a skeleton, packed on one page. The file has an entry a line:
//   page "hero.png"
//   region "name" x y w h offX offY origW origH rotate
// x and y are the upper left in the page, offX and offY the distance from the untrimmed picture's left and lower edge.
// A region with rotate 1 is packed turned by 90° clockwise and covers h × w.
struct SkeletonAtlas {
    std::map<std::string, Region> regions;

    // The page lies under `picture`. None, with a line in the log, when the file can't be read.
    static std::optional<SkeletonAtlas> read(Str file, Str picture);
};

// Reads the binary form. Any fault in the bytes ends it with a line in the log and null.
struct SkeletonBinary {
    explicit SkeletonBinary(const SkeletonAtlas& atlas) : atlas(atlas) {}

    float scale = 1;  // of all lengths and positions

    std::unique_ptr<SkeletonDef> readSkeletonDataFile(Str path) const;
    std::unique_ptr<SkeletonDef> readSkeletonData(std::span<const uint8_t> bytes, Str name) const;

 private:
    const SkeletonAtlas& atlas;
};

// Turns the JSON form into the binary one; `name` is for the log. Empty when the text has a fault.
std::vector<uint8_t> packSkeleton(std::string_view json, Str name);

}  // namespace engine
