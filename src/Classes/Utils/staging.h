// What pages and celebrations put on their stage.
#pragma once

#include "engine/engine.h"

inline constexpr int feastLight = 109723;                                    // the skeleton behind whatever was won
inline constexpr const char* ribbonOfTheKnown = "ui/summon/known-text.png";  // for whoever was won once more

// Makes a child of a screen as large as the window, however tall that is.
void coverWindow(engine::Node*);

// Empties the holder and shows a skeleton of the catalogue in it, looping. Null when there is no such skeleton.
engine::SkeletonNode* showSkeleton(engine::Node* holder, int id, engine::Str loop, float scale = 1);
// The same after an animation that plays once.
engine::SkeletonNode* showSkeleton(engine::Node* holder, int id, engine::Str first, engine::Str loop);

// Takes the room that a short list leaves empty out of its pop-up: what surrounds the list shrinks with it, what stands
// above comes down.
void shrinkAround(engine::ScrollView& list, float listHeight);

// Lets a node fall into its place from a little above.
void dropIn(engine::Node*, float height, float seconds, float after = 0);
// The ribbon drops, and what was won springs up.
void celebrate(engine::Node* ribbon, engine::Node* prize);
