#include "Classes/UI/MainScene/Trial/TrialMainUI.h"

#include "Classes/UI/MainScene/Trial/TrialDifficultUI.h"
#include "Classes/UI/MainScene/Trial/events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/KLCreateGLProgram.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "account/trials/AccountTrials.h"
#include "guide/GuideEvent.h"
#include "net/NetHandler.h"

bool renewTrialsOfYesterday() {
    if (!account().trials().getElementInstance().checkCrossDay()) return false;
    raise(ev::hideTrial);
    net().getElementInstance();
    return true;
}

// --- A closed trial ---

void NotOpenTipsUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
}

void NotOpenTipsUI::setData(const qd::ElementStageGroupListTemplate& trial) {
    name->setString(trial.name);
    days->setString(trial.lockDesc);
    description->setString(trial.description);
    for (size_t i = 0; i < std::size(items); ++i) {
        items[i]->setVisible(i < trial.itemList.size());
        if (items[i]->isVisible()) items[i]->setItem(trial.itemList[i], -1);
    }
}

// --- A door ---

void TrialPanel::initFields() {
    sign->setTouchListener([this](Widget*, TouchType type) {
        if (type != TouchType::moved) door->setScale(type == TouchType::began ? 0.95f : 1);
        if (type == TouchType::ended) knock();
    });
}

void TrialPanel::setData(const qd::ElementStageGroupListTemplate& shown) {
    constexpr const char* elements[] = {"wuli", "huoyan", "hanbing", "shandian", "fushi"};
    trial = &shown;
    open = account().trials().getElementInstance().isInstanceOpen(shown.tmplId);
    name->setString(shown.name);
    const char* element = elements[std::clamp(shown.elementType, 1, 5) - 1];
    SpriteFactory::getInstance()->loadTexture(sign, format("ui/adventure/trial_%s.png", {element}));
    setGrey(door, !open);
    light->setVisible(open);
}

void TrialPanel::knock() {
    if (!trial || renewTrialsOfYesterday()) return;
    if (open) {
        return openScreen<TrialDifficultUI>([groupId = trial->tmplId](TrialDifficultUI& screen) {
            screen.setData(groupId);
            screen.show();
        });
    }
    auto* tips = newWidget<NotOpenTipsUI>();
    tips->setData(*trial);
    tips->show();
    tips->setScale(2);
    const Vec2 at = toWorldFromAnchor({0, 0});
    const float half = tips->getContentSize().width;
    tips->setAnchorPoint({0.5f, 0.5f});
    constexpr float resourceBar = 110;
    const float rise = tips->getContentSize().height;
    const Size window = Director::get().getVisibleSize();
    tips->setPosition(std::clamp(at.x, half, std::max(half, window.width - half)),
                      std::min(at.y + rise, window.height - resourceBar - rise));
}

void TrialPanel::guideTrialClick(GuideEvent* step) {
    knock();
    step->onComplete();
}

// --- The screen ---

void TrialMainUI::initFields() {
    refreshOn(qd::ev::getElement);
    setResourcebarShowType(ResourcebarAbove);
}

void TrialMainUI::refresh() {
    constexpr float middle = 480;
    constexpr float mostRoom = 260;
    const auto& trials = *qd::TemplateManager<qd::ElementStageGroupListTemplate>::getInstance();
    const int count = std::min<int>(trials.size(), std::ssize(panels));
    const float step = std::min<float>(mostRoom, ratio(2 * middle, count));
    auto trial = trials.begin();
    for (int i = 0; i < std::ssize(panels); ++i) {
        panels[i]->setVisible(i < count);
        if (i >= count) continue;
        panels[i]->setData(*(trial++)->second);
        panels[i]->setX(middle + (i - (count - 1) / 2.0f) * step);
        if (!guidePanel && panels[i]->isOpen()) guidePanel = panels[i];
    }
}

Node* TrialMainUI::getTrialPanel() const { return guidePanel ? guidePanel->getGuideNode() : nullptr; }

void TrialMainUI::guideTrialClick(GuideEvent* step) {
    guidePanel ? guidePanel->guideTrialClick(step) : step->onComplete();
}
