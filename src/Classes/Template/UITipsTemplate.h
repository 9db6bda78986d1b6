#pragma once
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

struct UIWorld {
    int id = 0;
    std::string word;
};

// Tips to show while something loads. Loading a stage uses the group with id 1.
struct UITipsTemplate {
    unsigned tmplId = 0;
    std::vector<UIWorld> tipsList;
};

}  // namespace qd

void LoadAllUITipsTemplates();
