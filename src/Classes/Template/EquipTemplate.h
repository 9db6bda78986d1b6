#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// A piece of equipment (a chip); its item has the same id.
struct EquipTemplate {
    unsigned tmplId = 0;
    uint8_t equipPosition = 0;
    int baseAttrId = 0;
    int mainAttrLibId = 0;
    int extraAttrLibId = 0;  // without effect
    int groupEffectTmplId = 0;
};

struct EquipPositionTemplate {
    unsigned tmplId = 0;
    uint16_t inlayCount = 0;  // without effect
    std::string name;
    std::string icon;
};

// What wearing `count` pieces of a group gives.
struct GroupEffect {
    unsigned count = 0;
    uint8_t targetType = 0;
    int targetTmplId = 0;
    int effectInfoTmplId = 0;
    int spellTmplId = 0;  // without effect
    std::vector<ParamInfo> params;
    std::string desc;
};

// Pieces that do more when they are worn together.
struct ChipGroupEffectTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string prefix;              // of the names of its pieces
    std::vector<unsigned> chipList;  // without effect
    std::vector<GroupEffect> effectList;
};

struct AttrListTmpl {
    unsigned tmplId = 0;
    std::string prefix;
    std::vector<unsigned> tmpAttrList;  // attribute ids
};

// Main attributes of which a chip gets one set.
struct ChipMainAttrTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::map<unsigned, AttrListTmpl> tmpList;
};

// The genes that a hero or partner grows through.
struct GeneLineTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string icon;
    std::string namePath;
    std::string description;
    std::map<unsigned, unsigned> rankList;  // gene by rank
    int rankAttrDict = 0;
};

// An item that a gene asks for.
struct GeneEquipData {
    unsigned geneEquipId = 0;
    uint16_t count = 1;
    uint16_t level = 0;
    int demandLevel = 0;
    std::vector<unsigned> attrList;  // attribute ids
};

struct GeneTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string description;
    std::string icon;  // without effect
    std::vector<GeneEquipData> geneEquipList;
};

}  // namespace qd

void LoadAllEquipTemplate();
void LoadAllEquipPositionTemplate();
void LoadAllChipGroupEffectTemplate();
void LoadAllChipMainAttrTemplate();
void LoadAllGeneTemplates();
