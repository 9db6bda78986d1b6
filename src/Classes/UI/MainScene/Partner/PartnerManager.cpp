#include "Classes/UI/MainScene/Partner/PartnerManager.h"

#include <algorithm>
#include <tuple>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

const qd::ServerConfigTemplate& rosterRules() { return *qd::ServerConfigTemplate::getInstance(); }

bool passes(uint8_t filter, const qd::PartnerTemplate& partner) { return filter == 0 || partner.mainProp == filter; }
bool passes(uint8_t filter, const qd::AvatarTemplate& avatar) { return filter == 0 || avatar.mainAttribute == filter; }

bool owns(const qd::GameAccount& account, const qd::PartnerTemplate& it) { return account.findGamePartner(it.tmplId); }
bool owns(const qd::GameAccount& account, const qd::AvatarTemplate& it) { return account.findGameAvatar(it.tmplId); }

// The table is in the order of its ids already.
template <class Record>
std::vector<const Record*> notOwned(uint8_t filter, int fragmentsByStar, bool summonable) {
    std::vector<const Record*> found;
    for (const auto& [id, record] : *qd::TemplateManager<Record>::getInstance()) {
        if (owns(account(), *record) || !passes(filter, *record)) continue;
        const long long needed = qd::getCommonDictValue(fragmentsByStar, record->star);
        if ((account().getItemStack(record->starItemId) >= needed) == summonable) found.push_back(record.get());
    }
    return found;
}

template <class Fighter>
auto strengthOf(const Fighter* fighter) {
    return std::tuple(fighter->getPower(), fighter->getQuality(), fighter->getStar(), fighter->getLevel(),
                      fighter->getTmplId());
}

const qd::AttributeMap& bundleOf(int dictId, long long key) {
    static const qd::AttributeMap none;
    const auto* dict = qd::getTemplate<qd::AttrGroupDictTemplate>(dictId);
    return dict ? dict->getAttrList(static_cast<uint16_t>(key)) : none;
}

void addAttribute(qd::AttributeMap& sum, uint16_t id, std::pair<float, float> value) {
    sum[id].first += value.first;
    sum[id].second += value.second;
}

void addAttributes(qd::AttributeMap& sum, const qd::AttributeMap& more) {
    for (const auto& [id, value] : more) addAttribute(sum, id, value);
}

void addAttributes(qd::AttributeMap& sum, const qd::AttributeMap& more, const std::vector<unsigned>& only) {
    for (const unsigned id : only) {
        if (const auto found = more.find(id); found != more.end()) addAttribute(sum, id, found->second);
    }
}

// A star scales only what the levels have added to the base.
void scaleAboveBase(qd::AttributeMap& values, const qd::AttributeMap& base, float factor) {
    for (auto& [id, value] : values) {
        const auto found = base.find(id);
        const auto [low, high] = found == base.end() ? std::pair(0.0f, 0.0f) : found->second;
        value = {low + (value.first - low) * factor, high + (value.second - high) * factor};
    }
}

void addFeatures(qd::AttributeMap& sum, const qd::PartnerWeaponTemplate& weapon, int rank) {
    const auto atRank = weapon.rankList.find(rank);
    if (atRank == weapon.rankList.end()) return;
    for (const auto& [id, level] : atRank->second.levelList) {
        const auto feature = weapon.featureLogicList.find(id);
        if (feature == weapon.featureLogicList.end()) continue;
        const auto first = feature->second.levels.find(1);
        if (first == feature->second.levels.end()) continue;
        addAttributes(sum, bundleOf(first->second.param1.getIntValue(), level));
    }
}

}  // namespace

PartnerManager* PartnerManager::getInstance() {
    static PartnerManager only;
    return &only;
}

// --- Owned ---

void PartnerManager::getInstList(std::vector<qd::GamePartner*>& out, uint8_t mainProp) const {
    out.clear();
    account().forEachGamePartner([&](qd::GamePartner* partner) {
        if (passes(mainProp, *partner->getTemplate())) out.push_back(partner);
    });
    std::ranges::sort(out, sortGamePartner);
}

std::vector<qd::GameAvatar*> PartnerManager::getAvatarInstList(uint8_t mainAttribute) const {
    std::vector<qd::GameAvatar*> owned;
    account().forEachGameAvatar([&](qd::GameAvatar* avatar) {
        if (passes(mainAttribute, *avatar->getTemplate())) owned.push_back(avatar);
    });
    std::ranges::sort(owned, sortGameAvatar);
    return owned;
}

qd::GamePartner* PartnerManager::getPartner(unsigned tmplId) const { return account().findGamePartner(tmplId); }

// --- Not owned ---

std::vector<const qd::PartnerTemplate*> PartnerManager::getBeckonTmplList(uint8_t mainProp) const {
    return notOwned<qd::PartnerTemplate>(mainProp, rosterRules().partnerStarComposeDictId, true);
}

std::vector<const qd::PartnerTemplate*> PartnerManager::getTmplList(uint8_t mainProp) const {
    return notOwned<qd::PartnerTemplate>(mainProp, rosterRules().partnerStarComposeDictId, false);
}

std::vector<const qd::AvatarTemplate*> PartnerManager::getAvatarBeckonTmplList(uint8_t mainAttribute) const {
    return notOwned<qd::AvatarTemplate>(mainAttribute, rosterRules().avatarStarComposeDictId, true);
}

std::vector<const qd::AvatarTemplate*> PartnerManager::getAvatarTmplList(uint8_t mainAttribute) const {
    return notOwned<qd::AvatarTemplate>(mainAttribute, rosterRules().avatarStarComposeDictId, false);
}

// --- Ranks and levels ---

unsigned PartnerManager::getQuailtyByRank(unsigned rank) const {
    for (const auto& [id, quality] : *qd::TemplateManager<qd::PartnerQualityTemplate>::getInstance()) {
        if (quality->equipRank == rank) return id;
    }
    return 0;
}

uint8_t PartnerManager::getEquipMaxRank() const {
    uint8_t highest = 0;
    for (const auto& [id, quality] : *qd::TemplateManager<qd::PartnerQualityTemplate>::getInstance()) {
        highest = std::max(highest, quality->equipRank);
    }
    return highest;
}

unsigned PartnerManager::getEquipMaxLevel(const qd::PartnerTemplate& partner) const {
    unsigned highest = 0;
    const auto* levels = qd::getTemplate<qd::CommonDictTemplate>(partner.levelDictId);
    if (!levels) return highest;
    levels->dict.forEach([&highest](const qd::AnyValue& level, const qd::AnyValue&) {
        highest = std::max<unsigned>(highest, level.getIntValue());
        return false;
    });
    return highest;
}

// --- Previews ---

qd::AttributeMap PartnerManager::getEquipNextAttr(const qd::ClothesTemplate& clothes, int rank, int level) const {
    const long long levelKey = qd::getCommonDictValue(rosterRules().PartnerEquipLevelDict, level);
    const long long rankKey = qd::getCommonDictValue(rosterRules().partnerEquipRankDict, rank);
    qd::AttributeMap sum;
    addAttributes(sum, bundleOf(clothes.levelUpAttrGroupDictId, levelKey), clothes.levelAttrList);
    addAttributes(sum, bundleOf(clothes.stepUpAttrGroupDictId, rankKey), clothes.stepAttrList);
    return sum;
}

qd::AttributeMap PartnerManager::getWeaponNextAttr(const qd::PartnerWeaponTemplate& weapon, int rank, int level,
                                                   int star) const {
    const auto* starRatios = qd::getTemplate<qd::CommonDictTemplate>(rosterRules().parWeaponStarRatioDictId);
    const qd::AnyValue listed = starRatios ? starRatios->getValue(unsigned(star)) : qd::AnyValue::Null;
    const float starRatio = listed.isNull() ? 1 : listed.getFloatValue();
    qd::AttributeMap sum = bundleOf(weapon.levelAttrDict, level);
    scaleAboveBase(sum, bundleOf(weapon.levelBaseAttr, 1), starRatio);
    addAttributes(sum, bundleOf(weapon.rankAttrDict, rank));
    addFeatures(sum, weapon, rank);
    return sum;
}

// --- Orders ---

bool PartnerManager::sortPartnerTemplate(const qd::PartnerTemplate* a, const qd::PartnerTemplate* b) {
    return a->tmplId < b->tmplId;
}

bool PartnerManager::sortAvatarTemplate(const qd::AvatarTemplate* a, const qd::AvatarTemplate* b) {
    return a->tmplId < b->tmplId;
}

bool PartnerManager::sortGamePartner(const qd::GamePartner* a, const qd::GamePartner* b) {
    return strengthOf(a) > strengthOf(b);
}

bool PartnerManager::sortGameAvatar(const qd::GameAvatar* a, const qd::GameAvatar* b) {
    return strengthOf(a) > strengthOf(b);
}
