#include "Classes/UI/MainScene/Login/server_rows.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Login/events.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/portraits.h"
#include "net/ServerManager.h"

namespace {

constexpr Color3 yellow{255, 255, 0};

void selectServer(uint32_t serverId) { raise(ev::selectServer, &serverId); }

}  // namespace

void showServer(uint32_t serverId, Text* number, Text* name, Text* state) {
    const ServerManager* servers = ServerManager::getInstance();
    const ServerData* server = servers->getServer(serverId);
    const ServerStateTemplate* look = server ? servers->getState(static_cast<int>(server->state)) : nullptr;
    number->setString(server ? format(getUIString("STR_SERVER_INFO"), {static_cast<int>(serverId)}) : "");
    name->setString(server ? server->name : "");
    if (state) state->setString(look ? look->stateName : "");
    for (Text* text : {number, name, state}) {
        if (text) text->setTextColor(look ? Color3{look->R, look->G, look->B} : Color3{});
    }
}

std::string pageCaption(int page) {
    const PageData* ids = ServerManager::getInstance()->getPageData(page);
    if (!ids) return "";
    if (ids->first == ids->last) return std::to_string(ids->first);
    return format(getUIString("STR_SERVER_PAGE"), {ids->first, ids->last});
}

// --- ServerItemUI ---

void ServerItemUI::initFields() {
    setSelected(false);
    setClickListener([this](Widget*) {
        const Fn<> act = chosen;  // the row may be filled anew meanwhile
        if (act && !highlight->isVisible()) act();
    });
}

void ServerItemUI::setHeading(Str textKey) {
    caption->setString(getUIString(textKey));
    caption->setTextColor(yellow);
}

void ServerItemUI::setPage(int page) { caption->setString(pageCaption(page)); }

// --- ServerInfoUI ---

void ServerInfoUI::initFields() {
    highlight->setVisible(false);
    setTouchListener([this](Widget*, TouchType type) { touched(type); });
}

void ServerInfoUI::setData(uint32_t id) {
    serverId = id;
    showServer(id, number, name, state);
    const ServerData* server = ServerManager::getInstance()->getServer(id);
    isNew->setVisible(server && server->isNew);
}

void ServerInfoUI::touched(TouchType type) {
    if (type == TouchType::moved) return;
    highlight->setVisible(type == TouchType::began);
    const ServerData* server = ServerManager::getInstance()->getServer(serverId);
    const bool isClosed = server && server->state == ServerManager::closed;
    if (type == TouchType::ended && !isClosed) selectServer(serverId);
}

// --- AccountHeadUI ---

void AccountHeadUI::initFields() {
    createCircleIcon(head);
    tap(touchArea, 1, [this] { selectServer(serverId); });
}

void AccountHeadUI::setData(uint32_t id) {
    serverId = id;
    const ServerManager* servers = ServerManager::getInstance();
    const qd::AccountTmp* role = servers->getServer(id) ? servers->getAccount(id) : nullptr;
    setVisible(role != nullptr);
    if (!role) return;
    const auto* portrait = qd::getTemplate<qd::AccountIconTemplate>(role->iconId);
    head->setVisible(portrait != nullptr);
    if (portrait) showFace(head, portrait->icon);
    name->setString(role->name);
    level->setString(writtenLevel(role->level));
    showServer(id, serverNumber, serverName);
}

void AccountRowUI::setData(const std::vector<uint32_t>& serverIds) {
    for (size_t i = 0; i < places; ++i) heads[i]->setData(i < serverIds.size() ? serverIds[i] : 0);
}
