#pragma once

#include "workshop.h"

// Sounds from a few lines of text. content/sound/tap.wav.tune becomes sound/tap.wav:
//     tempo 240                      steps a minute
//     voice bell triangle 2 300 0.5  name, wave, attack and decay in ms, loudness; then, as wanted:
//                                    slide -12 (semitones a second), drop 24 (begins so much higher and falls at once),
//                                    shake 0.3 (semitones), dark 0.2 (0..1), wide 12 (two of it, so many cents apart,
//                                    left and right), side -0.4 (-1..1)
//     let A = A3+C4 . E4 .           a name for some steps
//     play bell: C5 - . E5+G5 A …    one step each: notes, - held on, . silence; | only helps the eye
//     play drum x4: C3 . . C3        the line four times over
//     room 0.2                       how much of it comes back from the walls; nothing at first
//     volume 0.5                     the loudest moment of the whole; 1 at first
//     loop                           what still sounds at the end comes in again at the start
// Waves: sine triangle square saw, string (plucked), bell, metal, noise; a noise's note is its brightness.
void addSounds(Workshop& workshop);
