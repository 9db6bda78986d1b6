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
    row.FIELDS(condition.id, condition.value1, condition.value2, condition.logicType, condition.key1, condition.key2);
}

void read(Row row, AvatarSpellUnlock& spell) {
    row.FIELDS(spell.unlockQuality, spell.levelDictId, spell.goldDictId, spell._index);
    row.refers<CommonDictTemplate>("levelDictId", "goldDictId");
}

void read(Row row, AvatarTemplate& avatar) {
    row.FIELDS(avatar.tmplId, avatar.defaultResourceId, avatar.quality, avatar.index, avatar.price, avatar.unlockPrice,
               avatar.levelMax, avatar.defaultLevel, avatar.mainAttribute, avatar.growupAttrDictId,
               avatar.specialWeaponId, avatar.geneGroupId, avatar.levelExpDictId, avatar.favorite, avatar.geneLineId,
               avatar.name, avatar.description, avatar.chooseAudioEffect, avatar.mainUIAudioEffect,
               avatar.battleAudioEffect, avatar.animationEquip, avatar.animationStage, avatar.icon, avatar.avatarIcon,
               avatar.cardIcon, avatar.attackTypeStr, avatar.bodyImage, avatar.priceType, avatar.scaleEquip,
               avatar.scaleStage, avatar.speed, avatar.gameBoxPositionX, avatar.gameBoxPositionY, avatar.gameBoxSizeX,
               avatar.gameBoxSizeY, avatar.gameBoxSizeZ, avatar.blockSizeX, avatar.blockSizeY, avatar.blockSizeZ,
               avatar.isLock, avatar.isOpen);
    row.natural("star", avatar.star);
    row.natural("upstarTmplId", avatar.upstarTmplId);
    row.natural("starItemId", avatar.starItemId);
    row.natural("itemId", avatar.itemId);
    row.natural("starCollectDict", avatar.starCollectDict);
    row.natural("rankCollectDict", avatar.rankCollectDict);
    row.natural("clothesLevelCollectDict", avatar.clothesLevelCollectDict);
    row.natural("clothesRankCollectDict", avatar.clothesRankCollectDict);
    row.natural("initialPower", avatar.initialPower);
    row.FIELDS(avatar.hatredFactor);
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
