#include <gtest/gtest.h>

#include "world/monster/BeTree.h"

using namespace qd;
using namespace qd::bt;

namespace {

// Answers a given row of statuses, the last for ever, and notes how it was treated.
struct Scripted : BeTreeNode {
    std::vector<NodeStatus> answers;
    int ticks = 0, clears = 0;

    explicit Scripted(std::vector<NodeStatus> answers) : answers(std::move(answers)) {}
    NodeStatus update(float) override { return answers[std::min<size_t>(ticks++, answers.size() - 1)]; }
    void clear() override { ++clears; }
};

constexpr auto running = NODESTATUS_RUNNING, success = NODESTATUS_SUCCESS, failure = NODESTATUS_FAILURE;

Ref<Scripted> script(std::vector<NodeStatus> answers) { return Ref<Scripted>::adopt(new Scripted(std::move(answers))); }

template <class Parent, class... Arguments>
Ref<Parent> parentOf(std::vector<Ref<Scripted>> children, Arguments... arguments) {
    auto parent = Ref<Parent>::adopt(new Parent(arguments...));
    for (const auto& child : children) parent->addChild(child);
    return parent;
}

std::vector<NodeStatus> tick(BeTreeNode& node, int times) {
    std::vector<NodeStatus> seen;
    while (times-- > 0) seen.push_back(node.update(0.5f));
    return seen;
}

using Seen = std::vector<NodeStatus>;

TEST(BehaviourTree, composites_end_as_their_children_do) {
    EXPECT_EQ(tick(*parentOf<BeTreeSequence>({}), 1), Seen{success});
    EXPECT_EQ(tick(*parentOf<BeTreeSelector>({}), 1), Seen{failure});
    EXPECT_EQ(tick(*parentOf<BeTreeSequence>({script({success}), script({running, success})}), 2),
              (Seen{running, success}));
    const auto all = BeTreeParallel::PARALLELFUNCTION_ALL, any = BeTreeParallel::PARALLELFUNCTION_ANY;
    EXPECT_EQ(tick(*parentOf<BeTreeParallel>({}, all), 1), Seen{success});
    EXPECT_EQ(tick(*parentOf<BeTreeParallel>({script({success}), script({running, running, success})}, all), 3),
              (Seen{running, running, success}));
    EXPECT_EQ(tick(*parentOf<BeTreeParallel>({script({running}), script({running, success})}, any), 2),
              (Seen{running, success}));
    EXPECT_EQ(tick(*parentOf<BeTreeParallelFlexible>({script({running, failure}), script({running})}, all), 3),
              (Seen{running, running, running}));
}

TEST(BehaviourTree, a_higher_branch_interrupts_a_lower_one) {
    const auto urgent = script({failure, running}), calm = script({running});
    const auto selector = parentOf<BeTreeSelector>({urgent, calm});
    tick(*selector, 2);
    EXPECT_EQ(calm->clears, 1);
    EXPECT_EQ(calm->ticks, 1);
}

TEST(BehaviourTree, waiting_and_time_limits) {
    WaitAction wait(2);
    EXPECT_EQ(tick(wait, 6), (Seen{running, running, running, running, success, running}));
    const auto child = script({running});
    EXPECT_EQ(tick(*parentOf<DecoratorTime>({child}, 1.f), 3), (Seen{running, running, failure}));
    EXPECT_EQ(child->clears, 1);
}

TEST(BehaviourTree, a_reset_asked_on_the_blackboard_interrupts_the_tree_once) {
    struct Tree : BeTree {
        using BeTree::BeTree;
        Ref<Scripted> leaf = script({running});
        void init() override {
            BeTree::init();
            root = parentOf<BeTreeSelector>({leaf});
        }
    };
    BlackBoard board;
    Tree tree(&board);
    tree.awake();
    tree.update(0.1f);
    board.setData("reset", true);
    tree.update(0.1f);
    tree.update(0.1f);
    EXPECT_EQ(tree.leaf->clears, 1);
    EXPECT_FALSE(board.getData("reset").getBoolValue());
}

}  // namespace
