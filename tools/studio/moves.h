#pragma once

#include <filesystem>

#include "move.h"

// A figure's animations, written as text. Angles are degrees clockwise, y grows downwards.
//
//     like guard 0.6                       what another file says; ways there times 0.6
//     optional scarf coat-tail             parts that the figure may lack; any other unknown name is an error
//     sudden trail dust                    unseen parts that don't fade in, but are there at once
//     point gun 44,-14 muzzle spark{1..3}  places on a part, where the game hangs things
//     limb arm = upper-arm lower-arm hand  "arm 10 =0 _" then gives each of them one angle; _ leaves one as it is
//     always 8 wing 20                     sways every 8 frames in all animations but those marked "still"
//     for AR MG … done                     the lines between once for each word, which stands for $
//
//     pose crouch: stand; hips 0,10; body 12      other poses, then parts with any of
//         12  turned   =90  points that way, whatever the parts above do   3,-4  moved   *2 *1,0.5  scaled
//         ~0.5  faded   :open  shows that picture, :none nothing   <>  faces the other way
//         @0,-6  the two parts above bend, so that it is that far from where it is drawn; @gun:20,0 on another part
//
//     stand loop 48 smooth                 an animation of 48 frames. It begins from the drawing, not from the one
//     before
//       0
//       24 crouch; head -4                 a key
//       late 2 scarf                       these follow two frames behind
//       shake 10..20 body 2 1,0            trembles; "shake 10..20/5" every 5 frames
//       cue 12 onFireLoop 3                with a number, a text or both
//       only eyes mouth                    touches nothing else, for it is played over another animation
//
//     castStart = cast cut 0..12           made from another, with any of
//         cut 0..12   speed 1.5   lasts 20   back   loop   still   then OTHER   only PART …
//         as onThrow  in place of its cue onAttack   quiet  without its cues.   Lines with "cue" add to it.
//     also idle wait = stand               the same, for those names that have no animation yet
//
// An animation whose name begins with _ only serves to make others.
using Moves = std::map<std::string, Move>;

// Adds the points to the rig.
Moves readMoves(const std::filesystem::path& file, Rig& rig, const std::string& kind = "");

// The text of the file and of all that it is like.
std::string movesText(const std::filesystem::path& file);
