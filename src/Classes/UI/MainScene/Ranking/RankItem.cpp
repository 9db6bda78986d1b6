/*
 * Fills the rows of the rankings. A row's setData passes the common values to its RankItem, which
 * shows a medal or a number for the place, and then adds the value of its own kind of board. The
 * label for the number exists only while no medal is shown, and the layout of the player's own row
 * depends on that, so the rank must be set before showMyRank.
 */
#include "Classes/UI/MainScene/Ranking/RankItem.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/portraits.h"
#include "proto/ranking_messages.h"

using namespace ResourceName;

namespace {

constexpr uint32_t medals = 3, lastNumber = 1000;
constexpr const char* medalPictures[medals] = {pictureRankBoardNo1Icon, pictureRankBoardNo2Icon,
                                               pictureRankBoardNo3Icon};
constexpr const char* crownPictures[medals] = {pictureRankBoardNo1CrownIcon, pictureRankBoardNo2CrownIcon,
                                               pictureRankBoardNo3CrownIcon};

// Removes whatever stood in the place first, so a pointer kept to an old child must be dropped or
// replaced by the caller.
void showOnly(Node* place, Node* shown) {
    place->removeAllChildren();
    place->addChild(shown);
}

Node* pictureFromLeft(Str name) {
    ImageView* picture = SpriteFactory::getInstance()->createImageView(name);
    picture->setAnchorPoint({0, 0.5f});
    return picture;
}

}  // namespace

// The place's first position is remembered because showMyRank shifts from it; repeated calls then
// don't add up.
void RankItem::initFields() {
    level = addNumber(levelPlace, digits::chatLevel);
    rankNodeX = rankPlace->getX();
    createCircleIcon(portrait);
}

// Rank 0 must not reach showMedal, which uses rank - 1 as an index; it goes to showNumber and
// becomes a dash.
void RankItem::setRank(uint32_t rank) { rank >= 1 && rank <= medals ? showMedal(rank) : showNumber(rank); }

// showOnly is about to remove the label from rankPlace, so the pointer to it is cleared.
void RankItem::showMedal(uint32_t rank) {
    number = nullptr;
    showOnly(rankPlace, pictureFromLeft(medalPictures[rank - 1]));
    showOnly(crownPlace, pictureFromLeft(crownPictures[rank - 1]));
}

// A label already in place is used again; a new one is made only at first or after a medal.
void RankItem::showNumber(uint32_t rank) {
    crownPlace->removeAllChildren();
    if (!number) {
        number = make<NumericLabel>(Align::left, &digits::rankFont);
        number->setAnchorPoint({0, 0.5f});
        showOnly(rankPlace, number);
    }
    // 0 gives "-", 1000 gives "1000", and 1001 gives "1000+".
    number->setString(rank == 0 ? "-" : rank > lastNumber ? "1000+" : std::to_string(rank));
}

void RankItem::setLevel(uint32_t value) { level->setString(std::to_string(value)); }

void RankItem::setHeadIcon(uint32_t iconId) {
    if (const auto* face = qd::getTemplate<qd::AccountIconTemplate>(iconId)) showFace(portrait, face->icon);
}

// For another player's row only the background changes and the panel is hidden. For the player's
// own, a change of -3 shows the fallen arrow with 3; the text "-3" set in placesWon stays unseen,
// since its parent is hidden.
void RankItem::showMyRank(int change, bool isMine) {
    changes->setVisible(isMine);
    SpriteFactory::getInstance()->loadTexture(background, isMine ? pictureRankBoardMyRank : pictureRankBoardOther);
    if (!isMine) return;
    portraitFrame->setScale(0.7f);
    background->setScale(1.02f, 1);
    changeCaption->setString(changeStr);
    risen->setVisible(change > 0);
    fallen->setVisible(change < 0);
    // Without a caption for the change, a zero isn't mentioned either.
    unchanged->setVisible(change == 0 && !changeStr.empty());
    placesWon->setString(std::to_string(change));
    placesLost->setString(std::to_string(-change));
    // A number is centred on its anchor and moved 10 to the right; a medal keeps the place's first
    // position.
    if (number) number->setAnchorPoint({0.5f, 0.5f});
    rankPlace->setX(rankNodeX + (number ? 10 : 0));
    crownPlace->removeAllChildren();
}

// --- Rows ---

void BaseRankItem::setData(const qd::RankData& row, bool isMine) {
    rankItem->setUserName(row.name);
    rankItem->setLevel(row.level);
    rankItem->setRank(row.rank);
    rankItem->setHeadIcon(row.iconId);
    // Comes after setRank, which decides whether there is a number to move.
    rankItem->showMyRank(row.change, isMine);
}

// The row's actual type picks the caption and the value; a row of none of these types leaves both
// texts as they were.
void ClimbRankItem::setData(const qd::RankData& row, bool isMine) {
    BaseRankItem::setData(row, isMine);
    const auto show = [this](const char* captionKey, uint32_t number) {
        caption->setString(getUIString(captionKey));
        value->setString(std::to_string(number));
    };
    if (const auto* climber = dynamic_cast<const qd::ClimbRankData*>(&row))
        show("STR_CLIMB_TOP_SCORE", climber->maxScore);
    if (const auto* team = dynamic_cast<const qd::TeamPowerRankData*>(&row)) show("STR_RANK_TEAM_POWER", team->value);
    if (const auto* run = dynamic_cast<const qd::GoldInstanceRankData*>(&row)) show("STR_RANK_GOLD", run->maxScore);
}

void StarRankItem::setData(const qd::RankData& row, bool isMine) {
    BaseRankItem::setData(row, isMine);
    if (const auto* team = dynamic_cast<const qd::TeamStarRankData*>(&row))
        stars->setString(std::to_string(team->value));
}
