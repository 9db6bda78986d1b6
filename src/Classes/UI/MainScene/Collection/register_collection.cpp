#include "Classes/UI/MainScene/Collection/CollectUI.h"
#include "Classes/UI/MainScene/Collection/collect_rows.h"
#include "Classes/UI/MainScene/Collection/events.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"

void registerCollectionScreens() {
    registerScreen<CollectAttribute>("CollectAttribute", "csd/collect/Attribute.csb");
    registerScreen<CollectAttributeArt>("CollectAttributeArt", "csd/collect/AttributeArt.csb");
    registerScreen<CollectDetails>("CollectDetails", "csd/collect/Details.csb");
    registerScreen<CollectPartner>("CollectPartner", "csd/collect/CollectPartner.csb");
    registerScreen<CollectTitle>("CollectTitle", "csd/collect/title.csb");
    registerScreen<CollectUI>("CollectUI", "csd/collect/CollectPanel.csb");
    registerScreen<PartnerProperItem>("PartnerProperItem", "csd/partner/PartnerProperItem.csb");
}

void routeCollection(Router on) {
    on(MsgName::enterCollectPage).open("CollectUI");
    on(qd::ev::initialPower).run([] { net().initialPower(); });
    on(qd::ev::createWeapon).run([] {  // the one newcomer whose reply doesn't tell what the collection is worth
        if (account().isOpenByFunctionName(qd::FunctionName::collectSystem)) net().initialPower();
    });
}
