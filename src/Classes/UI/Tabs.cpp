#include "Classes/UI/Tabs.h"

Tabs::Tabs(KLWidget* screen, const std::vector<std::string>& paths) {
    for (const std::string& path : paths) buttons.emplace_back(screen, path);
    screen->atBind([this] { open(now); });
}

void Tabs::open(int tab) {
    now = tab;
    for (int number = 0; Widget * button : buttons) {
        const bool isOpen = number == now;
        const auto hear = KLWidget::tapHandler([this, number] { tapped(number); }, 1);
        button->setTouchListener(isOpen ? nullptr : hear);
        button->setTouchEnabled(true);  // so that no tap on the open one reaches what lies behind
        button->setTag(tag);
        show(number, "chosen", isOpen);
        show(number, "plain", !isOpen);
        ++number;
    }
}

void Tabs::show(int tab, Str part, bool isShown) {
    if (Node* node = buttons[tab]->getChildByName(part)) node->setVisible(isShown);
}
