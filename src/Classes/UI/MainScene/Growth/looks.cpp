#include "Classes/UI/MainScene/Growth/looks.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"

const qd::PartnerQualityTemplate& qualityRow(unsigned quality) {
    static const qd::PartnerQualityTemplate plain{.r = 255, .g = 255, .b = 255};
    const auto* row = qd::getTemplate<qd::PartnerQualityTemplate>(quality);
    return row ? *row : plain;
}

const qd::PartnerQualityTemplate& qualityOfRank(unsigned rank) {
    return qualityRow(PartnerManager::getInstance()->getQuailtyByRank(rank));
}

void showInQuality(Text* label, Str text, const qd::PartnerQualityTemplate& quality) {
    label->setString(text);
    label->setTextColor({quality.r, quality.g, quality.b, 255});
    label->setOutline({quality.outlineR, quality.outlineG, quality.outlineB, 255}, 1);
}

void colourPrice(Text* price, uint64_t gold) {
    price->setTextColor(account().getGold() < gold ? Color4{166, 0, 0, 255} : Color4{79, 79, 79, 255});
}

const qd::AttributeTemplate& attributeRow(unsigned id) {
    static const qd::AttributeTemplate unknown;
    const auto* row = qd::getTemplate<qd::AttributeTemplate>(id);
    return row ? *row : unknown;
}

unsigned attributeIdOf(Str typeName) {
    for (const auto& [id, row] : *qd::TemplateManager<qd::AttributeTemplate>::getInstance()) {
        if (row->typeName == typeName) return id;
    }
    return 0;
}

std::string noteOnLimit(Str nextKey, Str topKey, Str bearer, int grade, const std::function<int(int)>& limitAt) {
    const int highest = qd::ServerConfigTemplate::getInstance()->accountLevelLimit;
    for (int level = 1; level <= highest; ++level) {
        if (limitAt(level) > grade) return format(getUIString(nextKey), {bearer, level});
    }
    return getUIString(topKey);
}

std::string noteOnFullExperience(int level, int levelLimit) {
    if (level < levelLimit) return getUIString("UI_EXP_READ");
    return getUIString(account().getUpgradeExp() ? "UI_EXP_HELD" : "STR_MAX_LEVEL");  // 0 at the account's highest
}
