/*
 * Checks the star conditions of the stage templates in two ways and returns the findings as lines
 * of text; an empty list means nothing was found. For the wording check, each star's text and its
 * parameters are both reduced to a multiset of whole numbers, which must be equal, and the text
 * must also contain a partner or weapon name if the parameters yield one. The second check walks
 * the chapters' places and looks up their stages. Both read the template managers, so the
 * templates have to be loaded first.
 */
#include "stars.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <map>
#include <set>

#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/WeaponTemplate.h"

namespace {

using namespace qd;

// Taking unsigned char matters: std::tolower is undefined for negative values, which a plain char
// can hold in non-ASCII text.
std::string lowerCase(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text;
}

// "Win with more than 80%" → 80; "Don't let them hit you four times" → 4.
std::multiset<int> figuresIn(const std::string& words) {
    // "one" is absent, so "defeat one guard" yields no figure, in step with the killCount of 1
    // that figuresOf skips.
    static const std::map<std::string, int> spelled = {{"once", 1},  {"twice", 2}, {"two", 2}, {"three", 3},
                                                       {"four", 4},  {"five", 5},  {"six", 6}, {"seven", 7},
                                                       {"eight", 8}, {"nine", 9},  {"ten", 10}};
    std::multiset<int> figures;
    std::string word;
    // The added space ends the last word, which would otherwise never be looked up.
    for (const char c : lowerCase(words) + " ") {
        if (std::isalnum(static_cast<unsigned char>(c))) {
            word += c;
            continue;
        }
        if (const auto number = spelled.find(word); number != spelled.end()) figures.insert(number->second);
        if (!word.empty() && std::ranges::all_of(word, [](unsigned char c) { return std::isdigit(c); }))
            figures.insert(std::stoi(word));
        word.clear();
    }
    return figures;
}

// One creature or crate needs no figure.
std::multiset<int> figuresOf(const StarEvaluationTemplate& star) {
    std::multiset<int> figures;
    for (const auto& [name, value] : star.params) {
        // Rounding is needed because a fraction may be stored slightly low: 0.29 * 100 comes out
        // just under 29 and would be cut to 28.
        if (name == "remainingBlood") figures.insert(int(std::lround(value.getDoubleValue() * 100)));
        // Integer division drops the remainder, so 2500 is compared as 2.
        if (name == "doubleHitInterval") figures.insert(value.getIntValue() / 1000);
        if (name == "killCount" && value.getIntValue() == 1) continue;
        if (std::ranges::count(std::array{"costTime", "maxDoubleHit", "wounds", "killCount", "starPoint"}, name))
            figures.insert(value.getIntValue());
    }
    return figures;
}

// Whom or what it wants along; any of these names will do.
std::set<std::string> namesOf(const StarEvaluationTemplate& star) {
    std::set<std::string> names;
    for (const auto& [name, value] : star.params) {
        if (name == "partnerTmplId")
            if (const auto* partner = getTemplate<PartnerTemplate>(value.getIntValue())) names.insert(partner->name);
        if (name != "enTypeName") continue;
        // Several weapons can share a type, so the whole table is scanned, and both the type's
        // name and each weapon's own name are accepted.
        for (const auto& [id, weapon] : *TemplateManager<WeaponTemplate>::getInstance()) {
            const auto* type = getTemplate<WeaponTypeTemplate>(weapon->weaponType);
            if (type && type->enTypeName == value.getStringValue()) names.insert({type->name, weapon->name});
        }
    }
    return names;
}

bool isRight(const StarEvaluationTemplate& star) {
    const std::set<std::string> names = namesOf(star);
    const std::string words = lowerCase(star.evaluatName);
    const auto isNamed = [&](const std::string& name) { return words.find(lowerCase(name)) != std::string::npos; };
    // Multisets ignore order but count repeats: "two" said twice does not match a single 2.
    // Without names, the figures alone decide.
    return figuresIn(words) == figuresOf(star) && (names.empty() || std::ranges::any_of(names, isNamed));
}

}  // namespace

std::vector<std::string> whatStarsSayWrongly() {
    std::vector<std::string> faults;
    for (const auto& [id, stage] : *TemplateManager<StageTemplate>::getInstance())
        for (const StarEvaluationTemplate& star : stage->starEvaluations)
            if (!isRight(star))
                faults.push_back("stage " + std::to_string(id) + ", " + stage->name + ": \"" + star.evaluatName + "\"");
    return faults;
}

// Goes by places, not stages, so a stage placed twice is listed twice.
std::vector<std::string> lampsWithStars() {
    std::vector<std::string> faults;
    for (const auto& [id, chapter] : *TemplateManager<StageChapterTemplate>::getInstance())
        for (const StageInfo& place : chapter->stageChapter) {
            const auto* stage = getTemplate<StageTemplate>(place.stageTmplId);
            if (stage && stage->isLamp() && !stage->starEvaluations.empty())
                faults.push_back("stage " + std::to_string(stage->tmplId) + ", " + stage->name);
        }
    return faults;
}
