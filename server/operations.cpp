#include "operations.h"

#include <map>

const Operation* findOperation(int op) {
    static const auto all = [] {
        std::map<int, Operation> byOp;
        for (const auto& theme : {stageOperations(), moneyOperations(), lobbyOperations(), fighterOperations()})
            for (const Operation& operation : theme) byOp[operation.op] = operation;
        return byOp;
    }();
    const auto found = all.find(op);
    return found == all.end() ? nullptr : &found->second;
}
