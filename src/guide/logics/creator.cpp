// From a number in the data to a logic.
#include <algorithm>

#include "Classes/UI/player.h"
#include "core/log.h"
#include "guide/GuideLogicCreator.h"
#include "guide/GuideSystemManager.h"
#include "guide/logics/rows.h"
#include "guide/pieces/pieces.h"

using namespace engine;

namespace guide {

// --- Waiting ---

void Wait::go(Act act) {
    const Ref<GuideEvent> kept = step.get();
    stop();
    if (kept) (*kept.*act)();
}

void Wait::stop() {
    listeners.clear();
    if (timer) timer->removeFromParent();
    timer = nullptr;
}

void Wait::after(float seconds) {
    Scene* scene = Director::get().getRunningScene();
    if (!scene) return;
    Node* clock = engine::make<Node>();
    const auto ring = [waiting = step, act = act] {
        if (const Ref<GuideEvent> kept = waiting.get()) (*kept.*act)();
    };
    clock->runAction(sequence(delay(seconds), call(ring), removeSelf()));
    scene->addChild(clock);
    timer = clock;
}

void Wait::untilNamed(const char* eventKey, const char* numberKey) {
    const auto hear = [this, numberKey](Event& event) {
        const int* sent = numberKey ? event.as<int>() : nullptr;
        if (!numberKey || (sent && *sent == number(numberKey))) go();
    };
    listeners.add((*this)[eventKey].asText(), hear, turn);
}

void Wait::forNumber(qd::Ev<int> event, const char* key) {
    until(event, [this, key](int sent) { return sent == number(key); });
}

void Wait::forScreen(qd::Ev<std::string> event, const char* key) {
    until(event, [this, key](const std::string& screen) { return screen == (*this)[key].asText(); });
}

// --- The logics ---

Node* nothingToShow(GuideEvent& step) {
    if (step.getOwnerBlock()) step.getOwnerBlock()->stopSwallowLayer();
    return nullptr;
}

namespace {

void stopWaiting(const std::shared_ptr<Wait>& wait, const auto& row) {
    if (wait) wait->stop();
    if (row.farewell) qd::DebugLog("%s-removeEventListener: %s", row.name, row.farewell);
}

class RowTrigger : public GuideTriggerConditionLogic {
 public:
    explicit RowTrigger(const TriggerRow& row) : row(row) {}
    bool init(GuideEvent* step) override {
        const int rank = GuideSystemManager::getInstance()->getRank(step->getOwnerBlock()->getTmplId());
        const int turn = Wait::afterAllOthers + rank;
        wait = std::make_shared<Wait>(*step, &GuideEvent::getTriggerParam, &GuideEvent::run, turn);
        const std::shared_ptr<Wait> kept = wait;  // the step may be over before this returns
        row.begin(*kept);
        return step->hasStarted();
    }
    void destroy() override { stopWaiting(wait, row); }

 private:
    const TriggerRow& row;
    std::shared_ptr<Wait> wait;
};

class RowComplete : public GuideCompleteLogic {
 public:
    explicit RowComplete(const CompleteRow& row) : row(row) {}
    int init(GuideEvent* step) override {
        if (!row.begin) return atOnce;
        if (row.already && row.already(*step)) return reached;
        wait = std::make_shared<Wait>(*step, &GuideEvent::getCompleteParam, &GuideEvent::onComplete);
        row.begin(*wait);
        return waiting;
    }
    void destroy() override { stopWaiting(wait, row); }

 private:
    const CompleteRow& row;
    std::shared_ptr<Wait> wait;
};

class RowContent : public GuideContentLogic {
 public:
    explicit RowContent(const ContentRow& row) : row(row) {}
    void run(GuideEvent* running) override {
        const Ref<GuideEvent> kept = running;  // it may end in here
        step = running;
        const Show* show = std::get_if<Show>(&row.content);
        Node* piece = show ? (*show)(*running) : point(std::get<Pointer>(row.content), *running);
        if (running->isOver()) return GuidePiece::remove(piece);
        shown = piece;
        isShowing = piece;
    }
    void destroy() override {
        if (!std::exchange(isShowing, false)) return;
        if (row.undo && step) row.undo(*step);
        GuidePiece::remove(shown);
    }

 private:
    void complain(const Pointer& pointer) const {
        if (!pointer.screen.empty() && !MainSceneUIManager::getInstance()->findNode(pointer.screen))
            return logError("%s %s can't not be found", row.name, pointer.screen.c_str());
        if (!pointer.lack.empty()) logError("%s %s", row.name, pointer.lack.c_str());
    }

    Node* point(const Pointer& pointer, GuideEvent& running) const {
        const Target target = pointer.find(running);
        if (running.isOver()) return nullptr;
        if (!target.widget) {
            complain(pointer);
            return nothingToShow(running);
        }
        auto* piece = CommonButtonForceGuide::create(&running);
        if (target.size.width > 0) piece->setAppointContentSize(target.size);
        piece->setTouchEndHandler(target.tap);
        piece->setFindAgain([piece, &pointer, lesson = Weak<GuideEvent>(&running)]() -> Node* {
            const Target found = lesson ? pointer.find(*lesson) : Target{};
            if (found.widget) piece->setTouchEndHandler(found.tap);
            return found.widget;
        });
        piece->bindToNode(target.widget);
        return piece;
    }

    const ContentRow& row;
    Weak<Node> shown;
    Weak<GuideEvent> step;
    bool isShowing = false;
};

class RowBlockComplete : public GuideBlockCompleteLogic {
 public:
    explicit RowBlockComplete(const BlockCompleteRow& row) : row(row) {}
    bool init(GuideBlock* block) override {
        const auto* account = qd::getCurrentGameAccount();
        return account && row.isMet(*account, *block);
    }

 private:
    const BlockCompleteRow& row;
};

template <class Row>
std::vector<Row> joined(std::initializer_list<std::vector<Row>> lists) {
    std::vector<Row> all;
    for (const auto& list : lists) all.insert(all.end(), list.begin(), list.end());
    return all;
}

template <class Made, class Base, class Row>
std::unique_ptr<Base> make(const std::vector<Row>& rows, int type) {
    const auto row = std::ranges::find(rows, type, &Row::type);
    if (row == rows.end()) return nullptr;
    return std::make_unique<Made>(*row);
}

}  // namespace
}  // namespace guide

std::unique_ptr<GuideTriggerConditionLogic> GuideLogicCreator::generateGuideTriggerConditionLogic(int type) {
    static const auto rows = guide::joined<guide::TriggerRow>({guide::eventTriggers(), guide::townTriggers()});
    return guide::make<guide::RowTrigger, GuideTriggerConditionLogic>(rows, type);
}

std::unique_ptr<GuideContentLogic> GuideLogicCreator::generateGuideContentLogic(int type) {
    static const auto rows =
        guide::joined<guide::ContentRow>({guide::battleContents(), guide::fighterPoints(), guide::outingPoints(),
                                          guide::pagePoints(), guide::stagings(), guide::townPoints()});
    return guide::make<guide::RowContent, GuideContentLogic>(rows, type);
}

std::unique_ptr<GuideCompleteLogic> GuideLogicCreator::generateGuideCompleteLogic(int type) {
    static const auto rows = guide::completeLogics();
    return guide::make<guide::RowComplete, GuideCompleteLogic>(rows, type);
}

std::unique_ptr<GuideBlockCompleteLogic> GuideLogicCreator::generalGuideBlockCompleteLogic(int type) {
    static const auto rows = guide::blockCompleteLogics();
    return guide::make<guide::RowBlockComplete, GuideBlockCompleteLogic>(rows, type);
}
