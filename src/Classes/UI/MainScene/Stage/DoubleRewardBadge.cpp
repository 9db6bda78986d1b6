#include "Classes/UI/MainScene/Stage/DoubleRewardBadge.h"

#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/schedules/AccountSchedules.h"

void DoubleRewardBadge::showFor(qd::DoubleRewardType type) {
    const auto festival = [type] { return account().schedules().getActContentTmplByStageId(type); };
    button->setVisible(festival() != nullptr);
    button->setTouchListener([this, festival](Widget*, TouchType touch) {
        if (touch == TouchType::moved) return;
        button->setScale(touch == TouchType::began ? 0.9f : 1);
        if (touch != TouchType::began) return;
        if (const auto* content = festival()) words.say(content->contentDes);
    });
}
