#include "operations.h"

#include <map>

#include "base/files.h"

Json readServerFile(const std::string& name) {
    const std::string text = base::Files::get().readText("server/" + name);
    return text.empty() ? Json::object() : Json::parse(text);
}

const Operation* findOperation(int op) {
    static const auto all = [] {
        std::map<int, Operation> byOp;
        for (const auto& theme :
             {stageOperations(), moneyOperations(), lobbyOperations(), fighterOperations(), profileOperations()})
            for (const Operation& operation : theme) byOp[operation.op] = operation;
        return byOp;
    }();
    const auto found = all.find(op);
    return found == all.end() ? nullptr : &found->second;
}
