#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// Pictures and fonts that several screens share, by name.
namespace ResourceName {

using PictureLists = std::vector<std::vector<std::string>>;

// Network wait and battle HUD
inline constexpr const char* pictureTipsBg = "ui/common/tishikuang.png";
inline constexpr const char* pictureRedScreen = "ui/common/redScreen.png";
inline constexpr const char* pictureLampBtnIcon = "ui/buttons/lamp.png";
inline constexpr const char* pictureBombNormal = "ui/buttons/Grenade1.png";
inline constexpr const char* pictureSkillBtnBgNormal = "ui/buttons/skillBtnBG.png";
inline constexpr const char* pictureSkillBtnBgPress = "ui/buttons/skillBtnBGPress.png";
inline constexpr const char* pictureBox = "ui/buttons/xiangzi.png";
inline constexpr const char* pictureBoxBackground = "ui/buttons/xiangzidi.png";
inline constexpr const char* pictureComboBackground = "ui/framesets/combo_bg.png";
inline constexpr const char* pictureComboProgress = "ui/framesets/combo_progress.png";
inline constexpr const char* pictureComboProgressBG = "ui/framesets/combo_progress_bg.png";
inline constexpr const char* pictureComboStar = "ui/framesets/combo_star2.png";
inline constexpr const char* pictureChatPopoBG = "ui/common/paopaokuang.png";
inline constexpr const char* pictureBossAppear = "ui/fight/tishi-hong.png";
inline constexpr const char* pictureEliteAppear = "ui/fight/tishi-cheng.png";
inline constexpr const char* pictureNormalAppear = "ui/fight/tishi-lan.png";

// Stage count-down
inline constexpr const char* pictureTimeNumber[] = {
    "ui/fight/text-tiaozhantime-0.png", "ui/fight/text-tiaozhantime-1.png",     "ui/fight/text-tiaozhantime-2.png",
    "ui/fight/text-tiaozhantime-3.png", "ui/fight/text-tiaozhantime-4.png",     "ui/fight/text-tiaozhantime-5.png",
    "ui/fight/text-tiaozhantime-6.png", "ui/fight/text-tiaozhantime-7.png",     "ui/fight/text-tiaozhantime-8.png",
    "ui/fight/text-tiaozhantime-9.png", "ui/fight/text-tiaozhantime-maoHao.png"};

// Damage feedback on fighters
inline constexpr const char* picturePhysicalResist = "ui/fight/text_wulimianyi.png";
inline constexpr const char* pictureFireResist = "ui/fight/text_huoyanmianyi.png";
inline constexpr const char* pictureColdResist = "ui/fight/text_hanbingmianyi.png";
inline constexpr const char* pictureLightingResist = "ui/fight/text_shandianmianyi.png";
inline constexpr const char* pictureAcidResist = "ui/fight/text_fushimianyi.png";
inline constexpr const char* pictureDamageDodge = "ui/fight/text_shanbi.png";
inline constexpr const char* pictureBloodOnFloor = "bloodOnFloor.png";
inline constexpr const char* pictureBloodInAir = "bloodInAir.png";

// Elite and boss HP bars
// Each list begins with the fills and goes on with what trails behind them.
inline const PictureLists pictureEliteHpBar3 = {
    {"ui/framesets/JingYingxuetiao-xie1.png", "ui/framesets/JingYingxuetiao-xie2.png",
     "ui/framesets/JingYingxuetiao-xie3.png"},
    {"ui/framesets/JingYingxuetiao-zhi1.png", "ui/framesets/JingYingxuetiao-zhi1.png",
     "ui/framesets/JingYingxuetiao-zhi1.png"}};
inline const PictureLists pictureBossHPFores = {
    {"ui/framesets/BOSSxuetiao-xie0.png", "ui/framesets/BOSSxuetiao-xie1.png", "ui/framesets/BOSSxuetiao-xie2.png",
     "ui/framesets/BOSSxuetiao-xie3.png", "ui/framesets/BOSSxuetiao-xie4.png", "ui/framesets/BOSSxuetiao-xie5.png",
     "ui/framesets/BOSSxuetiao-xie6.png"},
    {"ui/framesets/BOSSxuetiao-zhi2.png", "ui/framesets/BOSSxuetiao-zhi3.png", "ui/framesets/BOSSxuetiao-zhi4.png",
     "ui/framesets/BOSSxuetiao-zhi2.png", "ui/framesets/BOSSxuetiao-zhi3.png"}};
inline const PictureLists pictureBossHPForeEffects = pictureBossHPFores;

// Fonts
inline constexpr const char* fontWQYWMH = "fonts/wqywmh.ttc";
inline constexpr const char* fontCutScreenProcessBar = "fonts/whitenumbers.fnt";

// Main scene buttons
inline constexpr const char* pictureMenuNormal = "ui/main/button-xuanzhuan1.png";
inline constexpr const char* pictureMenuDown = "ui/main/button-xuanzhuan2.png";
inline constexpr const char* pictureMainMall1 = "ui/main/main_mall.png";
inline constexpr const char* pictureMainMall2 = "ui/main/main_mall_down.png";
inline constexpr const char* pictureMainActivity = "ui/main/main_activity.png";
inline constexpr const char* pictureMainActivityDown = "ui/main/main_activity_down.png";
inline constexpr const char* pictureMainQuest = "ui/main/main_quest.png";
inline constexpr const char* pictureMainQuestDown = "ui/main/main_quest_down.png";
inline constexpr const char* pictureMainStorehouse = "ui/main/main_storehouse.png";
inline constexpr const char* pictureMainStorehousetDown = "ui/main/main_storehouse_down.png";
inline constexpr const char* pictureMainChip = "ui/main/main_chip.png";
inline constexpr const char* pictureMainChipDown = "ui/main/main_chip_down.png";
inline constexpr const char* pictureMainPartner = "ui/main/main_partner.png";
inline constexpr const char* pictureMainPartnerDown = "ui/main/main_partner_down.png";
inline constexpr const char* pictureMainAvatar = "ui/main/main_avatar.png";
inline constexpr const char* pictureMainAvatarDown = "ui/main/main_avatar_down.png";
inline constexpr const char* pictureMainCollect = "ui/main/main_collect.png";
inline constexpr const char* pictureMainCollectDown = "ui/main/main_collect_down.png";
inline constexpr const char* pictureMainTalk = "ui/main/main_talk.png";

// Main scene activity buttons
inline constexpr const char* pictureMainFirstPay = "ui/main/main_first.png";
inline constexpr const char* pictureMainFirstPay1 = "ui/main/main_first1.png";
inline constexpr const char* pictureMainRecharge = "ui/main/main_recharge.png";
inline constexpr const char* pictureMainRecharge1 = "ui/main/main_recharge1.png";
inline constexpr const char* pictureMainDaily = "ui/main/main_daily.png";
inline constexpr const char* pictureMainDaily1 = "ui/main/main_daily1.png";
inline constexpr const char* pictureMainSign = "ui/main/main_sign.png";
inline constexpr const char* pictureMainSign1 = "ui/main/main_sign1.png";
inline constexpr const char* pictureMainOpenServer = "ui/main/main_kaifu.png";
inline constexpr const char* pictureMainOpenServer1 = "ui/main/main_kaifu1.png";
inline constexpr const char* pictureMainLimitActivity = "ui/main/main_jingcaihuodong.png";
inline constexpr const char* pictureMainLimitActivity1 = "ui/main/main_jingcaihuodong1.png";
inline constexpr const char* pictureMainFund1 = "ui/main/main_touzi.png";
inline constexpr const char* pictureMainFund2 = "ui/main/main_touzi1.png";

// Red-dot notice
inline constexpr const char* pictureTiXing = "ui/common/tixing.png";

// Item and equipment slots
inline constexpr const char* pictureItemLockFrame = "ui/button/item_1.png";
inline constexpr const char* pictureJia = "ui/button/button-jiahao.png";
inline constexpr const char* pictureHeadGround = "ui/slot/head-ground.png";  // the paper behind a face
inline constexpr const char* pictureFragmentMark = "ui/button/huobanxinxi_0.png";
inline constexpr const char* pictureSoulStoneMark = "ui/button/huobanxinxi_00.png";
inline constexpr const char* equipLocks[] = {  // what an empty equipment position shows
    "ui/icon/equipment/erji_0.png",     "ui/icon/equipment/yanjing_0.png", "ui/icon/equipment/shoutao_0.png",
    "ui/icon/equipment/fuzhuang_0.png", "ui/icon/equipment/xie_0.png",     "ui/icon/equipment/zhanshudiannao_0.png"};

// Stage selection
inline constexpr const char* pictureStageNodeStarFull = "ui/common/xingxing.png";
inline constexpr const char* pictureStageInfoFrame = "ui/stage/stagexinxikuang.png";
inline constexpr const char* pictureStageXingXing = "ui/common/stage_xingxingdi.png";
inline constexpr const char* pictureStageNormalBg = "ui/background/stage_map.png";
inline constexpr const char* pictureStageEliteBg = "ui/background/stage_map1.png";
inline const PictureLists pictureStageNodeRes = {  // normal, elite, boss
    {"ui/button/nandu-guan.png", "ui/button/nandu-guansuo.png", "ui/button/nandu-guan1.png"},
    {"ui/button/nandu-jingying.png", "ui/button/nandu-jingying1.png", "ui/button/nandu-jingyingsuo.png"},
    {"ui/button/nandu-boss.png", "ui/button/nandu-boss1.png", "ui/button/nandu-bosssuo.png"}};

// Climbing tower
inline constexpr const char* pictureClimbNormalStage = "ui/climb/icon-jingYing-1.png";
inline constexpr const char* pictureClimbBossStage = "ui/climb/icon-BOSS-1.png";
inline constexpr const char* pictureClimbWinNormalStage = "ui/climb/icon-jingYing-2.png";
inline constexpr const char* pictureClimbWinBossStage = "ui/climb/icon-BOSS-2.png";
inline constexpr const char* pictureClimbNormalBox = "ui/common/Baoxiang-xiao-1.png";
inline constexpr const char* pictureClimbCurNormalBox = "ui/common/Baoxiang-xiao-2.png";
inline constexpr const char* pictureClimbOpenNormalBox = "ui/common/Baoxiang-xiao-3.png";
inline constexpr const char* pictureClimbBossBox = "ui/common/Baoxiang-da-1.png";
inline constexpr const char* pictureClimbCurBossBox = "ui/common/Baoxiang-da-2.png";
inline constexpr const char* pictureClimbOpenBossBox = "ui/common/Baoxiang-da-3.png";
inline constexpr const char* pictureClimbFinalBox = "ui/common/Baoxiang-guandi-1.png";
inline constexpr const char* pictureClimbCurFinalBox = "ui/common/Baoxiang-guandi-2.png";
inline constexpr const char* pictureClimbOpenFinalBox = "ui/common/Baoxiang-guandi-3.png";

// Trials
inline constexpr const char* pictrueTrialDifficultList[] = {"ui/adventure/Text-lv-1.png", "ui/adventure/Text-lv-2.png",
                                                            "ui/adventure/Text-lv-3.png"};
inline constexpr const char* pictureTrialTypeList[] = {  // by element
    "ui/adventure/trial_wuli.png", "ui/adventure/trial_huoyan.png", "ui/adventure/trial_hanbing.png",
    "ui/adventure/trial_shandian.png", "ui/adventure/trial_fushi.png"};

// Rankings
inline constexpr const char* pictureBigBtnNormalIcon = "ui/competition/button-lan-da-1.png";
inline constexpr const char* pictureBigBtnSelectedIcon = "ui/competition/button-lan-da-2.png";
inline constexpr const char* pictureSmallBtnNormalIcon = "ui/competition/button-lan-xiao-1.png";
inline constexpr const char* pictureSmallBtnSelectedIcon = "ui/competition/button-lan-xiao-2.png";
inline constexpr const char* pictureRankBtnBgIcon = "ui/competition/iamge-xuanZhong-di.png";
inline constexpr const char* pictureRankBoardNo1Icon = "ui/common/No.1.png";
inline constexpr const char* pictureRankBoardNo2Icon = "ui/common/No.2.png";
inline constexpr const char* pictureRankBoardNo3Icon = "ui/common/No.3.png";
inline constexpr const char* pictureRankBoardNo1CrownIcon = "ui/common/icon-ranKing-1.png";
inline constexpr const char* pictureRankBoardNo2CrownIcon = "ui/common/icon-ranKing-2.png";
inline constexpr const char* pictureRankBoardNo3CrownIcon = "ui/common/icon-ranKing-3.png";
inline constexpr const char* pictureRankBoardOther = "ui/common/image-Kuang-RenWuXinXi1.png";
inline constexpr const char* pictureRankBoardMyRank = "ui/common/huidi.png";

// Partner book
inline constexpr const char* pictureAvatarBeckon = "ui/avatarpanel/image-Tu1.png";
inline constexpr const char* picturePartnerBeckon = "ui/avatarpanel/image-Tu.png";

// Scroll bars of list screens
inline constexpr const char* pictureScrollBar = "ui/common/Slider-tiao.png";
inline constexpr const char* pictureScrollBarBg = "ui/common/Slider-di.png";
inline constexpr const char* pictureScrollBarIcon = "ui/common/Slider-tuAn.png";
inline constexpr const char* pictureScrollBar2 = "ui/common/slider-GunDong-tiao.png";
inline constexpr const char* pictureScrollBarBg2 = "ui/common/slider-GunDong-di.png";

// The promotion labels of the mall, by goods tag.
inline const std::map<uint16_t, const char*> g_pictureGoodsTagMap = {
    {1, "ui/mall/Text-1Zhe.png"},     {2, "ui/mall/Text-2Zhe.png"},   {3, "ui/mall/Text-3Zhe.png"},
    {4, "ui/mall/Text-4Zhe.png"},     {5, "ui/mall/Text-5Zhe.png"},   {10, "ui/mall/Text-BiMai.png"},
    {11, "ui/mall/Text-ChaoZhi.png"}, {12, "ui/mall/Text-HuoBao.png"}};
std::string getGoodsTagIcon(uint16_t tag);  // "" when the tag has none

// By the digit.
extern const std::vector<std::string> vipDigitPictures;

// Boss hp bar: layer n is drawn with picture n behind picture n + 1.
inline const std::vector<std::string> g_bossHpLayerPictures = {
    "ui/fight/jindutiao-Boss-zi.png",   "ui/fight/jindutiao-Boss.png",    "ui/fight/jindutiao-Boss-jin.png",
    "ui/fight/jindutiao-Boss-lan.png",  "ui/fight/jindutiao-Boss-zi.png", "ui/fight/jindutiao-Boss-lv.png",
    "ui/fight/jindutiao-Boss-cheng.png"};

// Bars of three pieces: fills and backgrounds by style, then by colour.
struct BarPictures {
    std::string left;
    std::string middle;
    std::string right;
};
using BarStyles = std::vector<std::vector<BarPictures>>;
extern const BarStyles g_hp_fores_types;
extern const BarStyles g_hp_bgs_types;

}  // namespace ResourceName
