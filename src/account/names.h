// The names under which code asks for currencies and features; the tables carry the same.
#pragma once

namespace qd {

namespace FinanceName {
// Gives code one spelling for each currency and feature that is otherwise known by text. The
// values are plain C strings, so == between two of them compares addresses; compare the text
// instead. They have to match the tables letter for letter, so changing a value here means
// changing it there too, while a constant can be renamed freely along with its uses.
inline constexpr const char* gold = "gold";
// Login and mails carry this one in a field of its own, apart from the list of finances.
inline constexpr const char* superMoney = "superMoney";
inline constexpr const char* energy = "energy";
inline constexpr const char* code = "code";
// Capitals are not uniform among these: this one, librarymoney, guildmoney and teamexp are all
// lower case, but survivalScore and bundlingMoney are not.
inline constexpr const char* fightexp = "fightexp";
inline constexpr const char* librarymoney = "librarymoney";
inline constexpr const char* guildmoney = "guildmoney";
inline constexpr const char* vigour = "vigour";
inline constexpr const char* teamexp = "teamexp";
inline constexpr const char* survivalScore = "survivalScore";
inline constexpr const char* smelt = "smelt";
inline constexpr const char* competition = "competition";
inline constexpr const char* bundlingMoney = "bundlingMoney";
}  // namespace FinanceName

namespace FunctionName {
// Most values are "Function" followed by the constant's name with a capital, but signIn,
// avatarWeaponStarUp and collectSystem break the pattern, so never build a value from a name.
inline constexpr const char* weaponLvlup = "FunctionWeaponLvlup";
inline constexpr const char* autoFight = "FunctionAutoFight";
inline constexpr const char* equipGene = "FunctionEquipGene";
inline constexpr const char* storyTask = "FunctionStoryTask";
inline constexpr const char* geneUpRank = "FunctionGeneUpRank";
inline constexpr const char* spellLvlup = "FunctionSpellLvlup";
inline constexpr const char* avatarUpStar = "FunctionAvatarUpStar";
inline constexpr const char* weaponRankUp = "FunctionWeaponRankUp";
inline constexpr const char* dailyTask = "FunctionDailyTask";
inline constexpr const char* adventure = "FunctionAdventure";
inline constexpr const char* clothesLvlup = "FunctionClothesLvlup";
inline constexpr const char* generalWeapon = "FunctionGeneralWeapon";
inline constexpr const char* clothesUpRank = "FunctionClothesUpRank";
inline constexpr const char* goldInstance = "FunctionGoldInstance";
inline constexpr const char* elementInstance = "FunctionElementInstance";
inline constexpr const char* climbTower = "FunctionClimbTower";
inline constexpr const char* expInstance = "FunctionExpInstance";
inline constexpr const char* guild = "FunctionGuild";
// Not to be mixed up with FinanceName::competition, whose text lacks the prefix.
inline constexpr const char* competition = "FunctionCompetition";
inline constexpr const char* chip = "FunctionChip";
inline constexpr const char* eliteStage = "FunctionEliteStage";
inline constexpr const char* worldChat = "FunctionWorldChat";
inline constexpr const char* signIn = "FunctionDailySign";
inline constexpr const char* vendor = "FunctionVendor";
// Groups 2 and 3 have names of their own; there is none for a group 1.
inline constexpr const char* chipGroup2 = "FunctionChipGroup2";
inline constexpr const char* chipGroup3 = "FunctionChipGroup3";
inline constexpr const char* dailyReward = "FunctionDailyReward";
inline constexpr const char* partnerWeaponLvlup = "FunctionPartnerWeaponLvlup";
inline constexpr const char* partnerWeaponRankUp = "FunctionPartnerWeaponRankUp";
inline constexpr const char* partnerUpStar = "FunctionPartnerUpStar";
inline constexpr const char* partnerEquipLvlup = "FunctionPartnerEquipLvlup";
inline constexpr const char* partnerEquipUpRank = "FunctionPartnerEquipUpRank";
inline constexpr const char* addExp = "FunctionAddExp";
inline constexpr const char* partnerSpellLvlup = "FunctionPartnerSpellLvlup";
inline constexpr const char* partnerEquipGene = "FunctionPartnerEquipGene";
inline constexpr const char* partnerGeneUpRank = "FunctionPartnerGeneUpRank";
inline constexpr const char* survival = "FunctionSurvival";
inline constexpr const char* partnerTask = "FunctionPartnerTask";
// The text does not mention the avatar, unlike that of avatarUpStar, and the word order is StarUp
// here but UpStar there.
inline constexpr const char* avatarWeaponStarUp = "FunctionWeaponStarUp";
inline constexpr const char* partnerWeaponStarUp = "FunctionPartnerWeaponStarUp";
inline constexpr const char* collectSystem = "FunctionCollect";
}  // namespace FunctionName

}  // namespace qd
