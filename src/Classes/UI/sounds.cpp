#include "Classes/UI/sounds.h"

#include "Classes/Utils/OptionManager.h"
#include "account/adventure/events.h"
#include "account/bonuses/events.h"
#include "account/chat/events.h"
#include "account/chips/events.h"
#include "account/events.h"
#include "account/guild/events.h"
#include "account/mail/events.h"
#include "account/payments/events.h"
#include "account/raids/events.h"
#include "account/schedules/events.h"
#include "account/shops/events.h"
#include "engine/engine.h"

namespace {

using namespace engine;
using namespace qd::ev;

struct News {
    base::EventName event;
    const char* sound;
};

const News news[] = {
    {GameGoodsSold, "BUY"},
    {MallShellGoodsSold, "BUY"},
    {FundBoughtStateEx, "BUY"},
    {PayGoodsSuccessEvent, "BUY"},
    {costFinaceFinished, "GET_COIN"},
    {onSellItem, "GET_COIN"},
    {getAttachmentOver, "REWARD"},
    {FundRewardGot, "REWARD"},
    {MessageLimitActivityGetReward, "REWARD"},
    {WorshipFinished, "REWARD"},
    {RefreashSignInRewardInfo, "STAMP"},
    {ChangeNameSuccess, "STAMP"},
    {equipChange, "GET_BUFF"},
    {PartnerEquipChange, "GET_BUFF"},
    {onClothesUnlock, "GET_BUFF"},
    {onPartnerEquipUnlock, "GET_BUFF"},
    {onClothesUpgrade, "LEVEL_UPGRADE"},
    {PartnerWeaponChange, "LEVEL_UPGRADE"},
    {PartnerWeaponRankUp, "RANK_UPGRADE"},
    {onItemCompose, "RANK_UPGRADE"},
    {CreateGuildFinished, "FANFARE"},
    {GuildChapterOpened, "WHISTLE"},
    {OpenAdventureSuccess, "WHISTLE"},
    {ShowSysMsg, "HINT"},
};

constexpr std::pair<const char* /*part of its picture's name*/, const char*> buttonSounds[] = {
    {"button-primary", "CONFIRM"}, {"button-close", "BACK"}, {"button-back", "BACK"}, {"/tab", "TAB"}};

// Each kind of button has its own; null for what only takes touches away from the things behind it.
const char* soundOf(const Widget& touched) {
    const auto* button = dynamic_cast<const Button*>(&touched);
    if (!button) {
        const Size area = touched.getContentSize();
        return area.width * area.height > 300 * 300 ? nullptr : "TAP";
    }
    const std::string picture = button->getPicture();
    for (const auto& [kind, sound] : buttonSounds)
        if (picture.find(kind) != std::string::npos) return sound;
    return "TAP";
}

}  // namespace

void connectSounds() {
    static Listeners listeners;
    listeners.clear();
    for (const News& piece : news) {
        listeners.add(piece.event, [&piece](Event&) { OptionManager::playSound(piece.sound); });
    }
    Widget::onAnyClick = [](Widget* touched) {
        if (const char* sound = soundOf(*touched)) OptionManager::playSound(sound);
    };
}
