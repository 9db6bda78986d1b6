#include "Classes/UI/MainScene/Login/ServerUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Login/events.h"
#include "net/NetHandler.h"
#include "net/ServerManager.h"

namespace {

ServerManager& servers() { return *ServerManager::getInstance(); }

void keepChoice() {
    uint32_t chosen = servers().chosenServer;
    raise(ev::selectServer, &chosen);
}

std::vector<int> pagesNewestFirst() {
    std::vector<int> pages;
    for (int page = static_cast<int>(servers().getPageCount()) - 1; page >= 0; --page) pages.push_back(page);
    return pages;
}

}  // namespace

void ServerUI::initFields() {
    sheet->setTouchEnabled(true);  // only a tap beside it closes
    tap(backdrop, keepChoice, 1);
    tap(closeButton, keepChoice);
    lastServer->hideLine();
    addBoxes();

    myEntry->setHeading("STR_SERVER_MINE");
    myEntry->chosen = [this] { choose(myServers); };
    recommendedEntry->setHeading("STR_RECOMMEND");
    recommendedEntry->chosen = [this] { choose(recommended); };
    pages.fill = [this](ServerItemUI& row, int page) {
        row.setPage(page);
        row.setSelected(page == selected);
        row.chosen = [this, page] { choose(page); };
    };
    roles.fill = [](AccountRowUI& row, size_t firstRole) { row.setData(firstRole); };

    on(ev::accountList, [this] { showRoles(); });
    on(ev::recommendList, [this] { showRecommended(); });
    on(qd::ev::subList, [this](int page) { showServerList(servers().getServerList(page), pageCaption(page)); });
}

void ServerUI::addBoxes() {
    for (size_t i = 0; i < boxes.size(); ++i) {
        boxes[i] = newWidget<ServerInfoUI>();
        boxes[i]->setPosition(20 + i % 2 * 260, 240 - i / 2 * 48);
        right->addChild(boxes[i]);
    }
}

void ServerUI::refresh() {
    lastServer->setData(servers().lastServer);
    pages.show(pagesNewestFirst());
    if (servers().getAccountCount() > 0) {
        select(myServers);
        showRoles();
    } else {
        select(recommended);
        showRecommended();
        lastCaption->setString(getUIString("STR_RECOMMEND"));
    }
}

// A page that hasn't come yet is asked for, and shown when it arrives.
void ServerUI::choose(int entry) {
    if (entry == myServers) {
        raise(ev::accountList);
    } else if (entry == recommended) {
        raise(ev::recommendList);
    } else if (servers().getPage(entry)) {
        raise(qd::ev::subList, &entry);
    } else {
        NetHandler::getInstance()->getServerList(entry);
    }
    select(entry);
}

void ServerUI::select(int entry) {
    selected = entry;
    myEntry->setSelected(entry == myServers);
    recommendedEntry->setSelected(entry == recommended);
    pages.show(pages.getItems(), true);
}

void ServerUI::showRoles() {
    showServerList({}, getUIString("STR_SERVER_MINE"));
    std::vector<size_t> firstRoles{0};
    while (firstRoles.back() + AccountRowUI::width < servers().getAccountCount()) {
        firstRoles.push_back(firstRoles.back() + AccountRowUI::width);
    }
    roles.view()->setVisible(true);
    roles.show(firstRoles);
}

void ServerUI::showRecommended() { showServerList(servers().getNewServers(), getUIString("STR_RECOMMEND")); }

void ServerUI::showServerList(const std::vector<uint32_t>& ids, Str heading) {
    title->setString(heading);
    roles.view()->setVisible(false);
    for (size_t i = 0; i < boxes.size(); ++i) {
        boxes[i]->setVisible(i < ids.size());
        if (i < ids.size()) boxes[i]->setData(ids[i]);
    }
}
