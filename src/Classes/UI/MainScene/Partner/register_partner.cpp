#include "Classes/UI/MainScene/Partner/NewPartnerUI.h"
#include "Classes/UI/MainScene/Partner/events.h"
#include "Classes/UI/MainScene/Route.h"
#include "account/events.h"

void registerPartnerScreens() {}

void routePartner(Router on) {
    on(ev::EnterPartnerBookUI).open("PartnerBookUI");
    on(ev::EnterAvatarBookUI).open("PartnerBookUI");
    on(ev::partnerBookUI).open("PartnerBookUI");
    on(qd::ev::CreatePartnerOrAvatar).open<NewPartnerUI>([](NewPartnerUI& card, qd::IdInt& joined) {
        card.setData(joined.id, joined.value);
    });
    on(ev::ApproachOfAchievingAndDescription).open("AchievingAndDescUI");
}
