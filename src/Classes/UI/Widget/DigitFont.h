/*
 * Maps single letters to picture files through fixed tables. A digit's file name is put together
 * from the stem, while any other letter is looked up in the font's short list. The tables are
 * compile-time constants and pictureOf only reads them, so they need no setting up. A NumericLabel
 * holds a pointer to one font and asks it letter by letter.
 */
#pragma once

#include <string>
#include <utility>

// Letters drawn as pictures: the ten digits under one stem, and what else the font has. Labels keep a pointer to their
// font, so each lives as long as the program.
struct DigitFont {
    const char* stem;
    // Slots that a font leaves out are zeroed and have a null picture. A fifth letter would need a
    // larger array.
    std::pair<char, const char*> others[4]{};

    // "" for a letter that the font lacks.
    std::string pictureOf(char letter) const {
        // Digits are settled before the list is searched, so a list entry for a digit would have
        // no effect. In mainFont '7' gives "ui/main/7.png".
        if (letter >= '0' && letter <= '9') return std::string(stem) + letter + ".png";
        for (const auto& [known, picture] : others) {
            // The null test matters for the letter '\0': it equals the letter of an unused slot,
            // and a string must not be built from a null pointer.
            if (picture && known == letter) return picture;
        }
        return "";
    }
};

namespace digits {

// Being inline, each font has one address in the whole program, and NumericLabel::setFont compares
// these addresses.
inline constexpr DigitFont resourceBarChars{"ui/main/", {{'/', "ui/main/fenhao.png"}}};
inline constexpr DigitFont mainFont{
    "ui/main/", {{'-', "ui/main/jianhao.png"}, {'.', "ui/main/xiaoshudian.png"}, {'%', "ui/main/baifenhao.png"}}};
inline constexpr DigitFont vipChars{"ui/task/vip-", {{'x', "ui/task/vip.png"}}};
// The word is spelt with one picture a letter, so "vip12" takes five.
inline constexpr DigitFont vipFont{
    "ui/common/Text-Vip-",
    {{'v', "ui/common/Text-Vip-v.png"}, {'i', "ui/common/Text-Vip-i.png"}, {'p', "ui/common/Text-Vip-p.png"}}};
inline constexpr DigitFont sceneProgressChars{"ui/mark/JinDu-shuzi-", {{'%', "ui/mark/JinDu-shuzi-baifenbi.png"}}};
inline constexpr DigitFont stageProgressChars{"ui/stage/ProgressBar-Text-",
                                              {{'%', "ui/stage/ProgressBar-Text-baifenbi.png"}}};
inline constexpr DigitFont competitionChars{"ui/common/Text-PaiMing-",
                                            {{'-', "ui/common/Text-JianHao.png"}, {'+', "ui/common/Text-JiaHao.png"}}};
inline constexpr DigitFont rankFont{"ui/common/Text-PaiMing-",
                                    {{'-', "ui/common/Text-JianHao.png"}, {'+', "ui/common/Text-JiaHao.png"}}};
// Valid indices are 0 to 2. These fonts know digits only, so an 'x' or a sign gives "".
inline constexpr DigitFont fightCombo[] = {
    {"ui/fight/Combo--huang-"}, {"ui/fight/Combo--cheng-"}, {"ui/fight/Combo--hong-"}};
inline constexpr DigitFont gunFightDeFen{"ui/fight/Text-DeFen-"};
inline constexpr DigitFont commonWhite{
    "ui/common/gongyong-", {{'x', "ui/common/gongyong-cheng.png"}, {'/', "ui/common/gongyong-xiegang.png"}}};
inline constexpr DigitFont bulletWhite{"ui/common/zidanliang1-", {{'/', "ui/common/zidanliang-xiegang.png"}}};
inline constexpr DigitFont reliveRed{"ui/common/hongseshuzi-", {{'/', "ui/common/hongsexiegang.png"}}};
// The stem runs straight into the digit: '3' gives "ui/common/bai3.png".
inline constexpr DigitFont sctWhite{"ui/common/bai"};
inline constexpr DigitFont bosseliteHp{"ui/common/XueTiaoshuzi-", {{'x', "ui/common/XueTiaoshuzi-x.png"}}};
inline constexpr DigitFont survival{"ui/fight/DaoJiShi-"};
inline constexpr DigitFont accountLvlup{"ui/mark/level-"};
inline constexpr DigitFont chatLevel{"ui/common/Chat-Lv-"};
inline constexpr DigitFont avatarPanelProgressFont{"ui/common/progressBar-Text-",
                                                   {{'/', "ui/common/progressBar-Text-xieGang.png"},
                                                    {'.', "ui/common/progressBar-Text-dian.png"},
                                                    {'%', "ui/common/progressBar-Text-beiFenBi.png"}}};
inline constexpr DigitFont criticalFont{"ui/common/Crit-"};
inline constexpr DigitFont partnerTaskMFRatioFont{"ui/partnertask/Text-jiLv-",
                                                  {{'%', "ui/partnertask/Text-jiLv-baiFenBi.png"}}};
inline constexpr DigitFont recommendFightFont{"ui/climb/Text-PaTaZhanLi-"};
inline constexpr DigitFont skillButtonChars{"ui/fight/text-jineng-"};
inline constexpr DigitFont bossTextChars{"ui/fight/BossText-"};
inline constexpr DigitFont bossTextSmallChars{"ui/fight/BossText-xiao-", {{'x', "ui/fight/BossText-xiao-x.png"}}};
inline constexpr DigitFont reloadAmmoChars{"ui/fight/text-zidan-", {{'/', "ui/fight/text-zidan-xiegang.png"}}};
inline constexpr DigitFont reloadCountChars{
    "ui/fight/zidanshu-", {{'/', "ui/fight/zidanshu-xiegang.png"}, {'m', "ui/fight/zidanshu-man.png"}}};
inline constexpr DigitFont partnerCdChars{"ui/fight/text-lengquetime-", {{'s', "ui/fight/text-lengquetime-S.png"}}};
// Shares its digits with bossTextChars and adds an 'x' whose file lies outside the stem.
inline constexpr DigitFont partnerCountChars{"ui/fight/BossText-", {{'x', "ui/fight/life.png"}}};
inline constexpr DigitFont levelChars{"ui/main/lv-"};  // of the account, in the main scene

}  // namespace digits
