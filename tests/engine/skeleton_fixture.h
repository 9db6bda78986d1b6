/*
 * Gives the skeleton tests a catcher for log lines, a small atlas and a figure as JSON.
 * readSkeleton() packs such JSON into bytes and reads them back with the atlas, so one call goes
 * through both the writer and the reader. The tests compare exact numbers and cut pieces out of
 * fullSkeleton, so a change to the figure or the atlas has to be carried over to them.
 */
#pragma once

#include <string>
#include <vector>

#include "base/log.h"
#include "engine/skeletons/skeleton_files.h"

namespace engine {

// Collects what is logged as long as it lives. The sink is shared by the program and keeps a
// pointer to this object, so use one at a time and don't copy it: lines would still go to the
// first.
struct LogLines {
    std::vector<std::string> lines;
    LogLines() {
        setLogSink([this](const char* line) { lines.emplace_back(line); });
    }
    // Takes the sink away before lines is destroyed. It clears it and doesn't restore an earlier
    // one.
    ~LogLines() { setLogSink({}); }
};

// One picture of 20×10 points on the left half of its page, and the same with its edges trimmed off and turned.
inline SkeletonAtlas testAtlas() {
    SkeletonAtlas atlas;
    Region whole;
    // The right edge lies at half the width of the page.
    whole.u2 = 0.5;
    whole.width = whole.origWidth = 20;
    whole.height = whole.origHeight = 10;
    atlas.regions["box"] = whole;
    // Starts as a copy and so keeps the original size of 20 by 10, from which an attachment can
    // place the smaller rest.
    Region trimmed = whole;
    trimmed.rotate = true;
    // With 10 by 8 left over, 5 are cut off on each side in x, and 2 on one side only in y, as 2 +
    // 8 is already 10.
    trimmed.offX = 5;
    trimmed.offY = 2;
    trimmed.width = 10;
    trimmed.height = 8;
    atlas.regions["trimmed"] = trimmed;
    return atlas;
}

// Returns null when either step fails: packSkeleton() gives no bytes for JSON it refuses, and the
// reader gives no definition for bytes it refuses. Atlas and reader last only for the call, while
// the definition belongs to the caller.
inline std::unique_ptr<SkeletonDef> readSkeleton(const std::string& json, float scale = 1) {
    const SkeletonAtlas atlas = testAtlas();
    SkeletonBinary reader(atlas);
    // The scale acts on reading only; the packed bytes hold the lengths as the JSON has them.
    reader.scale = scale;
    const auto bytes = packSkeleton(json, "test");
    return bytes.empty() ? nullptr : reader.readSkeletonData(bytes, "test");
}

// A figure with everything in it that a file can hold.
inline const std::string fullSkeleton = R"({
  "hash": "h", "version": "1", "width": 100, "height": 200,
  "bones": [
    {"name": "root"},
    {"name": "arm", "parent": "root", "x": 10, "length": 10},
    {"name": "hand", "parent": "arm", "x": 10, "length": 10},
    {"name": "goal", "parent": "root", "x": 20, "y": 10}
  ],
  "ik": [{"name": "reach", "bones": ["arm", "hand"], "target": "goal"}],
  "slots": [
    {"name": "a", "bone": "arm", "color": "FF8000FF", "attachment": "picture"},
    {"name": "b", "bone": "hand", "attachment": "cloth", "additive": true},
    {"name": "c", "bone": "root", "attachment": "skin"},
    {"name": "d", "bone": "root", "attachment": "area"}
  ],
  "skins": {
    "default": {
      "a": {"picture": {"path": "box", "width": 20, "height": 10}},
      "b": {"cloth": {"type": "mesh", "path": "box", "uvs": [0,1, 0,0, 1,0], "triangles": [0,1,2],
                      "vertices": [0,0, 0,10, 10,10], "hull": 3}},
      "c": {"skin": {"type": "skinned", "path": "trimmed", "uvs": [0,1, 0,0, 1,0], "triangles": [0,1,2],
                     "vertices": [1, 0,1,2,1,  2, 0,0,4,0.5, 3,0,0,0.5,  1, 3,5,5,1], "hull": 3}},
      "d": {"area": {"type": "box", "vertices": [0,0, 5,0, 5,5]}}
    },
    "winter": {"a": {"picture": {"name": "coat", "path": "trimmed", "width": 20, "height": 10}}}
  },
  "events": {"step": {"int": 3, "float": 0.5, "string": "left"}, "blow": {}},
  "animations": {
    "walk": {
      "slots": {"a": {"attachment": [{"time": 0, "name": "picture"}, {"time": 0.5}],
                      "color": [{"time": 0, "color": "000000FF"}, {"time": 1, "color": "FFFFFF00"}]}},
      "bones": {"root": {"rotate": [{"time": 0, "angle": 0, "curve": [0.25, 0, 0.75, 1]}, {"time": 1, "angle": 90}],
                         "translate": [{"time": 0}, {"time": 1, "x": 10, "y": 20}],
                         "scale": [{"time": 0, "curve": "stepped"}, {"time": 1, "x": 2, "y": 2}],
                         "flipX": [{"time": 0.5, "value": true}], "flipY": [{"time": 0.75, "value": true}]}},
      "ik": {"reach": [{"time": 0, "mix": 0}, {"time": 1, "mix": 1, "bend": -1}]},
      "deform": {"default": {"b": {"cloth": [{"time": 0}, {"time": 1, "start": 2, "values": [4, 8]}]},
                             "c": {"skin": [{"time": 0, "values": [1, 1]}]}}},
      "drawOrder": [{"time": 0.5, "offsets": [{"slot": "b", "offset": 2}]}],
      "events": [{"time": 0, "name": "blow"}, {"time": 0.5, "name": "step"}, {"time": 1, "name": "step", "int": 4, "string": "right"}]
    },
    "wave": {"bones": {"arm": {"rotate": [{"time": 0, "angle": 30}, {"time": 0.5, "angle": 60}]}}}
  }
})";

}  // namespace engine
