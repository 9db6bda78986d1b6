#include "Classes/UI/MainScene/Growth/register_growth.h"

#include "Classes/UI/MainScene/Growth/ContentTipsUI.h"
#include "Classes/UI/MainScene/Growth/ItemIconAmount.h"
#include "Classes/UI/MainScene/Growth/WeaponPositionUI.h"
#include "Classes/UI/MainScene/Growth/attribute_rows.h"

void registerGrowthWidgets() {
    registerScreen<ContentTipsUI>("ContentTipsUI", "csd/equipment/ChipTips.csb");
    registerScreen<GeneAttrUI>("GeneAttrUI", "csd/gene/Geneattr.csb");
    registerScreen<GeneAttr2UI>("GeneAttr2UI", "csd/gene/Geneattr1.csb");
    registerScreen<ItemIconAmount>("ItemIconAmount", "csd/item/Itemiconamount.csb");
    registerScreen<PropertyUpRank>("PropertyUpRank", "csd/partner/PropertyUpRank.csb");
    registerScreen<PropertyUpUI>("PropertyUpUI", "csd/avatar/PropertyUp.csb");
    registerScreen<SpecialWeaponPositionUI>("SpecialWeaponPositionUI", "csd/editorcommon/SpecialWeaponPosition.csb");
    registerScreen<SpellButton>("SpellButton", "csd/editorcommon/SpellButton.csb");
    registerScreen<WeaponAttr0>("WeaponAttr0", "csd/weapon/WeaponAttr0.csb");
    registerScreen<WeaponAttr1>("WeaponAttr1", "csd/weapon/WeaponAttr1.csb");
    registerScreen<WeaponIconUI>("WeaponIconUI", "csd/editorcommon/WeaponIcon.csb");
    registerScreen<WeaponLevelAttr>("WeaponLevelAttr", "csd/partner/PartnerWeaponAttr.csb");
    registerScreen<WeaponPositionUI>("WeaponPositionUI", "csd/editorcommon/EquipmentPosition.csb");
    registerScreen<WeaponUpAttr>("WeaponUpAttr", "csd/weapon/weaponLevelAttr.csb");
}
