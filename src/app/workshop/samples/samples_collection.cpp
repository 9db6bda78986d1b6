/*
 * Opens the album on a chosen tab, the details of a bonus and a single row of values. The screens
 * go through openScreen and are shown by the sample itself, because the album is shown before its
 * tab is picked while the details are filled before they are shown.
 */
#include "Classes/UI/MainScene/Collection/CollectUI.h"
#include "Classes/UI/MainScene/Collection/collect_rows.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "app/workshop/samples/samples.h"
#include "world/partner/GamePartner.h"

namespace {

template <CollectMode mode>
void showSampleAlbum() {
    openScreen<CollectUI>([](CollectUI& album) {
        album.show();
        album.showTab(mode);
    });
}

void showSampleBonusDetails() {
    openScreen<CollectDetails>([](CollectDetails& details) {
        // The account must own partner 1, as the result is used without a check. The view is
        // refreshed after this, once it has its id.
        details.setGidAndType(account().findGamePartner(1)->getId(), CollectMode::partner);
        details.refreshView();
        details.show();
    });
}

}  // namespace

Samples collectionSamples() {
    return {
        {"CollectDetails", showSampleBonusDetails},
        {"CollectUI", showSampleAlbum<CollectMode::info>},
        {"CollectUI.partners", showSampleAlbum<CollectMode::partner>},
        {"CollectUI.weapons", showSampleAlbum<CollectMode::weapon>},
        {"PartnerProperItem",
         [] { place<PartnerProperItem>([](PartnerProperItem& row) { row.setData("120", "135"); }); }},
    };
}
