// Automatic fighting is two trees over one blackboard. The first looks at the battle and decides: it
// raises flags and sets a target or a destination. The second reads them and moves, shoots and animates.
#pragma once

#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/BeTree.h"

namespace qd {

class AvatarDecisionAI : public BeTree {
 public:
    AvatarDecisionAI(GameAvatar* avatar, bt::BlackBoard* board) : BeTree(board), avatar(avatar) {}

    void init() override;
    void initBlackBoard();
    void resetData() override;  // lowers every flag before each tick
    void dump() override;

 private:
    GameAvatar* const avatar;
};

class AvatarExecuteTree : public BeTree {
 public:
    AvatarExecuteTree(GameAvatar* avatar, bt::BlackBoard* board) : BeTree(board), avatar(avatar) {}

    void init() override;
    void reset() override;  // also forgets what the legs are playing

 private:
    GameAvatar* const avatar;
};

// A question about the avatar.
class AvatarCondition : public bt::BeTreeCondition {
 public:
    explicit AvatarCondition(GameAvatar* avatar) : avatar(avatar) {}

 protected:
    GameAvatar* const avatar;
};

}  // namespace qd

namespace qd::bt {

inline GeneralGameObject* targetOn(const BlackBoard& board) {
    return GameWorld::getInstance()->getGeneralGameObject(board.getData("targetId").getLongValue());
}

// Something the avatar does.
class AvatarAction : public BeTreeAction {
 public:
    explicit AvatarAction(GameAvatar* avatar) : avatar(avatar) {}
    GeneralGameObject* getOwner() const override { return avatar; }

 protected:
    GameScene& scene() const { return *avatar->getScene(); }
    GameInstance& instance() const { return *scene().getInstance(); }
    GeneralGameObject* target() const { return targetOn(*blackBoard); }
    float x() const { return avatar->getGamePosition().x; }

    GameAvatar* const avatar;
};

// Words to write trees with.

using Nodes = std::vector<Ref<BeTreeNode>>;

template <class Node, class... Arguments>
Ref<Node> node(Arguments&&... arguments) {
    return Ref<Node>::adopt(new Node(std::forward<Arguments>(arguments)...));
}

template <class Parent, class... Arguments>
Ref<Parent> parentOf(const Nodes& children, Arguments... arguments) {
    auto parent = node<Parent>(arguments...);
    for (const auto& child : children) parent->addChild(child);
    return parent;
}

inline Ref<BeTreeParentNode> inTurn(const Nodes& children) { return parentOf<BeTreeSequence>(children); }
inline Ref<BeTreeParentNode> firstOf(const Nodes& children) { return parentOf<BeTreeSelector>(children); }
inline Ref<BeTreeParentNode> untilAll(const Nodes& children) {
    return parentOf<BeTreeParallel>(children, BeTreeParallel::PARALLELFUNCTION_ALL);
}
inline Ref<BeTreeParentNode> untilAny(const Nodes& children) {
    return parentOf<BeTreeParallel>(children, BeTreeParallel::PARALLELFUNCTION_ANY);
}
inline Ref<BeTreeParentNode> ifElse(const Nodes& children) { return parentOf<BeTreeIfElse>(children); }
inline Ref<BeTreeParentNode> always(Ref<BeTreeNode> child) {
    return parentOf<DecoratorAlwaysRunning>({std::move(child)});
}

inline Ref<BeTreeParentNode> when(Ref<BeTreeCondition> condition, Ref<BeTreeParentNode> parent) {
    parent->addConNode(std::move(condition));
    return parent;
}

}  // namespace qd::bt
