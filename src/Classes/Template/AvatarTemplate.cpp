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
    row.integer("id", condition.id);
    row.integer("value1", condition.value1);
    row.integer("value2", condition.value2);
    row.text("logicType", condition.logicType);
    row.text("key1", condition.key1);
    row.text("key2", condition.key2);
}

void read(Row row, AvatarSpellUnlock& spell) {
    row.integer("unlockQuality", spell.unlockQuality);
    row.integer("levelDictId", spell.levelDictId);
    row.integer("goldDictId", spell.goldDictId);
    row.integer("_index", spell._index);
    row.refers<CommonDictTemplate>("levelDictId", "goldDictId");
}

void read(Row row, AvatarTemplate& avatar) {
    row.integer("tmplId", avatar.tmplId);
    row.integer("defaultResourceId", avatar.defaultResourceId);
    row.integer("quality", avatar.quality);
    row.integer("index", avatar.index);
    row.integer("price", avatar.price);
    row.integer("unlockPrice", avatar.unlockPrice);
    row.integer("levelMax", avatar.levelMax);
    row.integer("defaultLevel", avatar.defaultLevel);
    row.integer("mainAttribute", avatar.mainAttribute);
    row.integer("growupAttrDictId", avatar.growupAttrDictId);
    row.integer("specialWeaponId", avatar.specialWeaponId);
    row.integer("geneGroupId", avatar.geneGroupId);
    row.integer("levelExpDictId", avatar.levelExpDictId);
    row.integer("favorite", avatar.favorite);
    row.integer("geneLineId", avatar.geneLineId);
    row.text("name", avatar.name);
    row.text("description", avatar.description);
    row.text("chooseAudioEffect", avatar.chooseAudioEffect);
    row.text("mainUIAudioEffect", avatar.mainUIAudioEffect);
    row.text("battleAudioEffect", avatar.battleAudioEffect);
    row.text("animationEquip", avatar.animationEquip);
    row.text("animationStage", avatar.animationStage);
    row.text("icon", avatar.icon);
    row.text("avatarIcon", avatar.avatarIcon);
    row.text("cardIcon", avatar.cardIcon);
    row.text("attackTypeStr", avatar.attackTypeStr);
    row.text("bodyImage", avatar.bodyImage);
    row.text("priceType", avatar.priceType);
    row.number("scaleEquip", avatar.scaleEquip);
    row.number("scaleStage", avatar.scaleStage);
    row.number("speed", avatar.speed);
    row.number("gameBoxPositionX", avatar.gameBoxPositionX);
    row.number("gameBoxPositionY", avatar.gameBoxPositionY);
    row.number("gameBoxSizeX", avatar.gameBoxSizeX);
    row.number("gameBoxSizeY", avatar.gameBoxSizeY);
    row.number("gameBoxSizeZ", avatar.gameBoxSizeZ);
    row.number("blockSizeX", avatar.blockSizeX);
    row.number("blockSizeY", avatar.blockSizeY);
    row.number("blockSizeZ", avatar.blockSizeZ);
    row.flag("isLock", avatar.isLock);
    row.flag("isOpen", avatar.isOpen);
    row.natural("star", avatar.star);
    row.natural("upstarTmplId", avatar.upstarTmplId);
    row.natural("starItemId", avatar.starItemId);
    row.natural("itemId", avatar.itemId);
    row.natural("starCollectDict", avatar.starCollectDict);
    row.natural("rankCollectDict", avatar.rankCollectDict);
    row.natural("clothesLevelCollectDict", avatar.clothesLevelCollectDict);
    row.natural("clothesRankCollectDict", avatar.clothesRankCollectDict);
    row.natural("initialPower", avatar.initialPower);
    row.fraction("hatredFactor", avatar.hatredFactor);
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
