#include "Classes/UI/MainScene/Login/ServerUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Login/events.h"
#include "net/NetHandler.h"
#include "net/ServerManager.h"
#include "net/events.h"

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

std::vector<uint32_t> serversWithRoles() {
    std::vector<uint32_t> ids;
    while (const qd::AccountTmp* role = servers().getAccountByIndex(ids.size())) ids.push_back(role->gameServerId);
    return ids;
}

}  // namespace

void ServerUI::initFields() {
    tap(backdrop, 1, keepChoice);
    tap(closeButton, keepChoice);
    lastServer->hideLine();
    addBoxes();
    roles.fill = &AccountRowUI::setData;

    myTab->setHeading("STR_SERVER_MINE");
    myTab->chosen = [] { raise(ev::accountList); };
    recommendedTab->setHeading("STR_RECOMMEND");
    recommendedTab->chosen = [] { raise(ev::recommendList); };
    pageTabs.fill = [this](ServerItemUI& row, int page) {
        row.setPage(page);
        row.setSelected(page == tab);
        row.chosen = [this, page] { openPage(page); };
    };

    on(ev::accountList, [this] { open(myServers); });
    on(ev::recommendList, [this] { open(recommended); });
    on(qd::ev::subList, [this](int page) { open(page); });
}

void ServerUI::addBoxes() {
    for (size_t i = 0; i < boxes.size(); ++i) {
        boxes[i] = newWidget<ServerInfoUI>();
        boxes[i]->setPosition(20 + i % 2 * 260, 240 - i / 2 * 48);
        content->addChild(boxes[i]);
    }
}

// --- Which tab is open ---

void ServerUI::onEnter() {
    const bool hasPlayed = servers().getAccountCount() > 0;
    tab = hasPlayed ? myServers : recommended;
    if (!hasPlayed) lastCaption->setString(getUIString("STR_RECOMMEND"));
    pageTabs.show(pagesNewestFirst());
    KLWidget::onEnter();
}

void ServerUI::open(int newTab) {
    tab = newTab;
    refresh();
}

// A page that hasn't come yet is asked for; "subList" tells of its arrival.
void ServerUI::openPage(int page) {
    if (servers().getPage(page)) return raise(qd::ev::subList, &page);
    net().getServerList(page);
    open(page);
}

// --- Drawing ---

void ServerUI::refresh() {
    lastServer->setData(servers().lastServer);
    showTabs();
    if (tab == myServers) {
        showRoles();
    } else if (tab == recommended) {
        showServerList(servers().getNewServers(), getUIString("STR_RECOMMEND"));
    } else if (servers().getPage(tab)) {
        showServerList(servers().getServerList(tab), pageCaption(tab));
    }
}

void ServerUI::showTabs() {
    myTab->setSelected(tab == myServers);
    recommendedTab->setSelected(tab == recommended);
    pageTabs.show(pageTabs.getItems());
}

void ServerUI::showRoles() {
    showServerList({}, getUIString("STR_SERVER_MINE"));
    roles.view()->setVisible(true);
    roles.show(inRowsOf(AccountRowUI::places, serversWithRoles()));
}

void ServerUI::showServerList(const std::vector<uint32_t>& ids, Str heading) {
    title->setString(heading);
    roles.view()->setVisible(false);
    for (size_t i = 0; i < boxes.size(); ++i) {
        boxes[i]->setVisible(i < ids.size());
        if (i < ids.size()) boxes[i]->setData(ids[i]);
    }
}
