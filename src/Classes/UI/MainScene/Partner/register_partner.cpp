#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Partner/AchievingAndDescUI.h"
#include "Classes/UI/MainScene/Partner/NewPartnerUI.h"
#include "Classes/UI/MainScene/Partner/PartnerBookUI.h"
#include "Classes/UI/MainScene/Partner/PartnerCardPanel.h"
#include "Classes/UI/MainScene/Partner/PartnerQualityUpUI.h"
#include "Classes/UI/MainScene/Partner/events.h"
#include "Classes/UI/MainScene/Router.h"
#include "account/events.h"

namespace {

Fn<> openingBookOf(ev::BookMode kind) {
    return [kind] { raise(ev::partnerBookUI, ev::BookMode{kind}); };
}

void tellWherePiecesAre(const ItemSource& source) {
    if (!qd::getTemplate<qd::ItemTemplate>(source.itemId))
        return SystemMessageUI::showText(getErrorString(ErrorRow::noSuchThing));
    openScreen<AchievingAndDescUI>([source](AchievingAndDescUI& page) {
        page.setGetItemData(source.itemId, source.needed);
        page.setDescriptionData(source.kind, source.tmplId, source.itemId);
        page.show();
    });
}

}  // namespace

void registerPartnerScreens() {
    registerScreen<AchievingAndDescUI>("AchievingAndDescUI", "csd/partner/AchievingAndDesc.csb");
    registerScreen<PartnerBookUI>("PartnerBookUI", "csd/partner/PartnerBookUI.csb");
    registerScreen<PartnerCardPanel>("PartnerCardPanel", "csd/partner/PartnerCardPanel.csb");
    registerScreen<PartnerQualityUpUI>("PartnerQualityUpUI", "csd/partner/QualityUp.csb");
    registerScreen<PartnerStarUpUI>("PartnerStarUpUI", "csd/partner/PartnerStarUp.csb");
}

void routePartner(Router on) {
    on(ev::EnterPartnerBookUI).run(openingBookOf(ev::BookMode::partners));
    on(ev::EnterAvatarBookUI).run(openingBookOf(ev::BookMode::avatars));
    on(ev::partnerBookUI).open(&PartnerBookUI::setBookKind);
    on(qd::ev::CreatePartnerOrAvatar).fresh().open<NewPartnerUI>([](NewPartnerUI& card, qd::IdInt& joined) {
        card.setData(joined.id, joined.value);
    });
    on(ev::ApproachOfAchievingAndDescription).run(tellWherePiecesAre);
}
