// How the screens of heroes, partners and weapons draw what they have in common.
#pragma once

#include <functional>

#include "Classes/UI/looks.h"

namespace qd {
struct AttributeTemplate;
struct PartnerQualityTemplate;
}  // namespace qd

// A plain white one for a quality that the table lacks.
const qd::PartnerQualityTemplate& qualityRow(unsigned quality);
const qd::PartnerQualityTemplate& qualityOfRank(unsigned rank);
void showInQuality(Text*, Str text, const qd::PartnerQualityTemplate&);  // in its colour and outline
void colourPrice(Text*, uint64_t gold);                                  // red when it can't be paid

const qd::AttributeTemplate& attributeRow(unsigned id);  // an empty one for an unknown id
unsigned attributeIdOf(Str typeName);                    // 0 when there is none

// Why a grade can't rise: at which level its bearer lets it, or the words for the very top. `limitAt` gives the highest
// grade at a bearer's level.
std::string noteOnLimit(Str nextKey, Str topKey, Str bearer, int grade, const std::function<int(int)>& limitAt);
// What a fighter whose experience is full waits for.
std::string noteOnFullExperience(int level, int levelLimit);
