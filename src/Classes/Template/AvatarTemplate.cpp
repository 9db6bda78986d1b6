#include "Classes/Template/AvatarTemplate.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"

namespace qd {

void read(Row row, UnlockCondition& condition) {
    row.ints("id", condition.id, "value1", condition.value1, "value2", condition.value2);
    row.texts("logicType", condition.logicType, "key1", condition.key1, "key2", condition.key2);
}

void read(Row row, AvatarSpellUnlock& spell) {
    row.ints("unlockQuality", spell.unlockQuality, "levelDictId", spell.levelDictId, "goldDictId", spell.goldDictId,
             "_index", spell._index);
    row.refers<CommonDictTemplate>("levelDictId", "goldDictId");
}

void read(Row row, AvatarTemplate& avatar) {
    row.ints("tmplId", avatar.tmplId, "defaultResourceId", avatar.defaultResourceId, "quality", avatar.quality,
             "index", avatar.index, "price", avatar.price, "unlockPrice", avatar.unlockPrice,
             "levelMax", avatar.levelMax, "defaultLevel", avatar.defaultLevel, "mainAttribute", avatar.mainAttribute,
             "growupAttrDictId", avatar.growupAttrDictId, "specialWeaponId", avatar.specialWeaponId,
             "geneGroupId", avatar.geneGroupId, "levelExpDictId", avatar.levelExpDictId, "favorite", avatar.favorite,
             "geneLineId", avatar.geneLineId);
    row.texts("name", avatar.name, "description", avatar.description, "chooseAudioEffect", avatar.chooseAudioEffect,
              "mainUIAudioEffect", avatar.mainUIAudioEffect, "battleAudioEffect", avatar.battleAudioEffect,
              "animationEquip", avatar.animationEquip, "animationStage", avatar.animationStage, "icon", avatar.icon,
              "avatarIcon", avatar.avatarIcon, "cardIcon", avatar.cardIcon, "attackTypeStr", avatar.attackTypeStr,
              "bodyImage", avatar.bodyImage, "priceType", avatar.priceType);
    row.nums("scaleEquip", avatar.scaleEquip, "scaleStage", avatar.scaleStage, "speed", avatar.speed,
             "gameBoxPositionX", avatar.gameBoxPositionX, "gameBoxPositionY", avatar.gameBoxPositionY,
             "gameBoxSizeX", avatar.gameBoxSizeX, "gameBoxSizeY", avatar.gameBoxSizeY,
             "gameBoxSizeZ", avatar.gameBoxSizeZ, "blockSizeX", avatar.blockSizeX, "blockSizeY", avatar.blockSizeY,
             "blockSizeZ", avatar.blockSizeZ);
    row.flags("isLock", avatar.isLock, "isOpen", avatar.isOpen);
    row.uints("star", avatar.star, "upstarTmplId", avatar.upstarTmplId, "starItemId", avatar.starItemId,
              "itemId", avatar.itemId, "starCollectDict", avatar.starCollectDict,
              "rankCollectDict", avatar.rankCollectDict, "clothesLevelCollectDict", avatar.clothesLevelCollectDict,
              "clothesRankCollectDict", avatar.clothesRankCollectDict, "initialPower", avatar.initialPower);
    row.reals("hatredFactor", avatar.hatredFactor);
    row.rows("unlockConditionList", avatar.unlockConditionList);
    row.each("spells", [&, position = 0](Row entry) mutable {
        AvatarSpellUnlock spell{._index = position++};
        read(entry, spell);
        if (auto id = entry.id("spellTmplId")) avatar.spells.insert_or_assign(*id, spell);
    });
    row.values("clothesList", "clothesId", avatar.clothesList);
    row.refers<GrowUpStarTemplate>("upstarTmplId");
    row.refers<ItemTemplate>("itemId", "starItemId");
    row.refers<WeaponTemplate>("specialWeaponId");
    row.refers<GeneLineTemplate>("geneLineId");
    row.refers<CommonDictTemplate>("levelExpDictId");
    row.refers<AttributeTemplate>("mainAttribute");
    row.refers<AttrGroupDictTemplate>("growupAttrDictId", "starCollectDict", "rankCollectDict",
                                      "clothesLevelCollectDict", "clothesRankCollectDict");
    row.refersIn<SpellTemplate>("spells", "spellTmplId");
    row.refersIn<ClothesTemplate>("clothesList", "clothesId");
}

}  // namespace qd

void LoadAllAvatarTemplates() { qd::loadTable<qd::AvatarTemplate>("template/tpl_avatar.json"); }
