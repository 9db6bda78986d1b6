#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"

#include <algorithm>

#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Payment/patrons.h"
#include "Classes/UI/MainScene/Shop/wares.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/CustomLoader.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "world/partner/GamePartner.h"

void FunctionOpenPanelUI::initFields() {
    showSkeleton(rays, feastLight, "stand", 0.4f);
    tap(backdrop, 1, [this] { card.closeWith([this] { finish(); }); });
}

void FunctionOpenPanelUI::refreashData(uint32_t functionId) {
    announced = {functionId};
    const auto* feature = qd::getTemplate<qd::FunctionOpenTemplate>(functionId);
    if (!feature) return logError("there is no feature %u to announce", functionId);
    setIcon(feature->icon);
    setFunctionName(feature->name);
    use->setString(feature->use);
    addOthers();
}

// The card has room for what two are good for, or for the names of all.
void FunctionOpenPanelUI::addOthers() {
    constexpr size_t mostWithUses = 2;
    std::string uses = name->getString() + ": " + use->getString();
    std::string names = name->getString();
    for (const auto& [id, feature] : *qd::TemplateManager<qd::FunctionOpenTemplate>::getInstance()) {
        if (!feature->isShowFunctionOpenUI || !account().isNewFunction(feature->typeName)) continue;
        account().setFunctionStatus(feature->typeName);
        announced.push_back(feature->tmplId);
        uses += "\n" + feature->name + ": " + feature->use;
        names += ", " + inSentence(feature->name);
    }
    if (announced.size() == 1) return;
    setIcon("kit/icon-gift.png");
    setFunctionName(format(getUIString("UI_FEATURES_OPENED"), {int(announced.size())}));
    use->setString(announced.size() <= mostWithUses ? uses : names);
}

void FunctionOpenPanelUI::setIcon(Str picture) { SpriteFactory::getInstance()->loadTexture(icon, picture); }

void FunctionOpenPanelUI::finish() {
    for (uint32_t tmplId : announced) raise(ev::newFunctionOpen, &tmplId);
    close();
    if (account().getNewFunctionTmplId() == 0) raise(ev::newFunctionOpenEnd);
}

// --- What a closed feature is waiting for ---

namespace {

std::string missingLevel(int reached, int needed, Str textKey) {
    return reached < needed ? format(getUIString(textKey), {needed}) : "";
}

// From 1; 0 when the list doesn't hold the stage.
int numberIn(const std::vector<qd::StageInfo>& stages, int stageId) {
    const auto found = std::ranges::find(stages, stageId, &qd::StageInfo::stageTmplId);
    return found == stages.end() ? 0 : static_cast<int>(found - stages.begin()) + 1;
}

std::string missingStage(const qd::GameAccount& account, int stageId, Str textKey) {
    if (stageId <= 0 || account.isStageFinished(stageId)) return "";
    const auto* stage = qd::getTemplate<qd::StageTemplate>(stageId);
    const auto* chapter = stage ? qd::getTemplate<qd::StageChapterTemplate>(stage->tmpChapterTmplId) : nullptr;
    if (!chapter) return "";
    const int normal = numberIn(chapter->stageChapter, stageId);
    const int elite = normal ? 0 : numberIn(chapter->eliteStageChapter, stageId);
    const std::string difficulty = elite ? getUIString("STR_STAGE_DIFFICULTY_ELITE") : "";
    return format(getUIString(textKey), {difficulty, chapter->index, normal + elite, ""});
}

// In a word or two, the first thing that is missing.
std::string waitsFor(const qd::GameAccount& account, const qd::FunctionOpenTemplate& feature) {
    const std::string missing[] = {
        missingLevel(account.getVipLevel(), feature.vipLevel, "UI_CLOSED_UNTIL_VIP"),
        missingLevel(account.getLevel(), feature.accountLevel, "UI_CLOSED_UNTIL"),
        missingStage(account, feature.stageId, "UI_CLOSED_UNTIL_STAGE"),
        missingLevel(account.getGameAvatarMaxLevel(), feature.avatarLevel, "UI_CLOSED_UNTIL_HERO"),
        missingLevel(account.getMaxLevelGamePartner(), feature.partnerLevel, "UI_CLOSED_UNTIL_PARTNER")};
    const auto first = std::ranges::find_if(missing, [](Str words) { return !words.empty(); });
    return first == std::end(missing) ? "" : *first;
}

// The lock and the words stand in the middle of the button. Without words it is open.
void coverUntil(Button* button, Str when) {
    constexpr float gap = 4;
    if (Node* cover = button->getChildByName("closed")) cover->removeFromParent();
    if (when.empty()) return;
    auto* cover = dynamic_cast<ImageView*>(CustomLoader::createNode("csd/editorcommon/ClosedButton.csb"));
    Node* lock = cover ? cover->getChildByName("lock") : nullptr;
    Text* words = cover ? cover->getChild<Text>("txtLevel") : nullptr;
    if (!lock || !words) return;
    const Size size = button->getContentSize();
    cover->setContentSize(size);
    words->setString(when);
    const float lockWidth = lock->getContentSize().width + gap;
    lock->setX((size.width - lockWidth - words->getContentSize().width) / 2);
    words->setX(lock->getX() + lockWidth);
    button->addChild(cover);
}

}  // namespace

void FunctionOpenPanelUI::coverWhileClosed(Button* button, Str typeName) {
    const qd::FunctionOpenTemplate* feature = qd::getFunctionTmplByTypeName(typeName);
    const bool isClosed = feature && !account().isOpenByFunctionName(typeName);
    coverUntil(button, isClosed ? waitsFor(account(), *feature) : "");
}

void FunctionOpenPanelUI::coverBelow(int needed, int reached, Button* button, Str textKey) {
    coverUntil(button, missingLevel(reached, needed, textKey));
}

void FunctionOpenPanelUI::showFuntionOpenTips(Str typeName) {
    const qd::FunctionOpenTemplate* feature = qd::getFunctionTmplByTypeName(typeName);
    if (!feature) return logError("there is no feature %s", typeName.c_str());
    if (!isPatronOrHearsOfIt(feature->vipLevel)) return;

    std::string hint = typeName == qd::FunctionName::worldChat ? feature->unlockDesc : feature->name + ": ";
    hint += missingLevel(account().getLevel(), feature->accountLevel, "STR_FUNCTION_OPEN_ACCOUNT_LEVEL_ERROR");
    hint +=
        missingLevel(account().getGameAvatarMaxLevel(), feature->avatarLevel, "STR_FUNCTION_OPEN_AVATAR_LEVEL_ERROR");
    hint += missingLevel(account().getMaxLevelGamePartner(), feature->partnerLevel,
                         "STR_FUNCTION_OPEN_PARTNER_LEVEL_ERROR");
    hint += missingStage(account(), feature->stageId, "STR_FUNCTION_OPEN_STAGE_ERROR");
    SystemMessageUI::showText(hint);
}
