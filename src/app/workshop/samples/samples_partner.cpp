#include "Classes/UI/MainScene/Partner/AchievingAndDescUI.h"
#include "Classes/UI/MainScene/Partner/PartnerBookUI.h"
#include "Classes/UI/MainScene/Partner/PartnerCardPanel.h"
#include "Classes/UI/MainScene/Partner/PartnerQualityUpUI.h"
#include "account/GameGene.h"
#include "app/workshop/samples/sample_fighters.h"

namespace {

void showBookOf(ev::BookMode kind) {
    showUnderBar<PartnerBookUI>([kind](PartnerBookUI& book) { book.setBookKind(kind); });
}

void showNewStar() {
    showUnderBar<PartnerStarUpUI>([](PartnerStarUpUI& result) {
        const int star = sampleHero().getStar();
        sampleHero().setStar(4);
        result.setGameObject(sampleHero().getId());
        sampleHero().setStar(star);
    });
}

void showPromotion(uint32_t quality) {
    showUnderBar<PartnerQualityUpUI>([quality](PartnerQualityUpUI& result) {
        qd::GameGene& talisman = *sampleHero().getGameGene();
        const uint32_t rank = talisman.getRank();
        talisman.setRank(quality);
        result.setData(sampleHero().getId(), {{1, 40}, {7, 2}, {8, 3}});
        talisman.setRank(rank);
    });
}

void showSourceOf(ItemSource source) {
    showUnderBar<AchievingAndDescUI>([source](AchievingAndDescUI& page) {
        page.setGetItemData(source.itemId, source.needed);
        page.setDescriptionData(source.kind, source.tmplId, source.itemId);
    });
}

}  // namespace

Samples partnerSamples() {
    return {
        {"PartnerBookUI", [] { showBookOf(ev::BookMode::partners); }},
        {"PartnerBookUI.heroes", [] { showBookOf(ev::BookMode::avatars); }},
        {"PartnerCardPanel",
         [] { place<PartnerCardPanel>([](auto& card) { card.setData(samplePartner().getId()); }); }},
        {"AchievingAndDescUI", [] { showSourceOf({10, 1003, 3, ItemSource::avatar}); }},
        {"AchievingAndDescUI.partner", [] { showSourceOf({10, 1012, 2, ItemSource::partner}); }},
        {"AchievingAndDescUI.weapon", [] { showSourceOf({5, 2104, 4, ItemSource::weapon}); }},
        {"PartnerStarUpUI", showNewStar},
        {"PartnerQualityUpUI", [] { showPromotion(2); }},
        {"PartnerQualityUpUI.attributes", [] { showPromotion(6); }},
    };
}
