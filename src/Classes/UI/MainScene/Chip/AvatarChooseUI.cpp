#include "Classes/UI/MainScene/Chip/AvatarChooseUI.h"

#include "Classes/UI/MainScene/Chip/events.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "world/avatar/GameAvatar.h"

void AvatarChooseUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    tap(backdrop, 1, [this] { body.close(); });
    heads.rowPosition = {57.5f, 70};
    heads.before = leftArrow;
    heads.after = rightArrow;
    heads.addScrollBar(true);
    heads.fill = [this](HeadButton& head, uint64_t id) {
        head.setDataWithAvatar(account().getGameAvatar(id));
        head.setSelected(id == selectedAvatarId);
        tap(head.getButton(), 1, [this, id] {
            uint64_t chosen = id;
            raise(ev::ChangeAvatarComplete, &chosen);
            body.close();
        });
        head.getButton()->setTouchEnabled(id != selectedAvatarId);
    };
}

void AvatarChooseUI::refresh() {
    std::vector<uint64_t> ids;
    for (const qd::GameAvatar* avatar : PartnerManager::getInstance()->getAvatarInstList(0))
        ids.push_back(avatar->getId());
    heads.show(std::move(ids));
}
