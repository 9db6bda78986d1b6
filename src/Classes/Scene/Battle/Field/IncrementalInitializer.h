#pragma once

#include <functional>
#include <list>
#include <memory>

// A step of work that is put off.
class DeferAction {
 public:
    enum Result { done, more, failed };

    virtual ~DeferAction() = default;
    virtual std::unique_ptr<DeferAction> clone() const = 0;
    virtual Result run() = 0;
};

class DeferCallback : public DeferAction {
 public:
    explicit DeferCallback(std::function<bool()> callback) : callback(std::move(callback)) {}
    std::unique_ptr<DeferAction> clone() const override { return std::make_unique<DeferCallback>(callback); }
    Result run() override { return callback() ? done : failed; }

 private:
    std::function<bool()> callback;
};

// Runs the first of its actions, and lets go of it when that is done.
class DeferActionList : public DeferAction {
 public:
    void add(std::unique_ptr<DeferAction> action) { actions.push_back(std::move(action)); }

    std::unique_ptr<DeferAction> clone() const override {
        auto copy = std::make_unique<DeferActionList>();
        for (const auto& action : actions) copy->add(action->clone());
        return copy;
    }

    Result run() override {
        if (actions.empty()) return done;
        if (const Result result = actions.front()->run(); result != done) return result;
        actions.pop_front();
        return actions.empty() ? done : more;
    }

    // --- Kept for other callers ---
    void clearAllActions() { actions.clear(); }

 private:
    std::list<std::unique_ptr<DeferAction>> actions;
};

// Spreads a set-up over frames, one step for each call of next(). A step that fails ends it for good.
class IncrementalInitializer {
 public:
    void addCallback(std::function<bool()> step) { addDeferAction(std::make_unique<DeferCallback>(std::move(step))); }
    void addDeferAction(std::unique_ptr<DeferAction> step) { steps.add(std::move(step)); }

    void next() {
        if (state == DeferAction::more) state = steps.run();
    }
    bool finished() const { return state == DeferAction::done; }
    bool error() const { return state == DeferAction::failed; }

 private:
    DeferAction::Result state = DeferAction::more;
    DeferActionList steps;
};
