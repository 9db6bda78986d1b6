#include "Classes/UI/MainScene/Account/AccountIconChooseUI.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/KLCreateGLProgram.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "net/NetHandler.h"

namespace {

using Face = qd::AccountIconTemplate;

bool isInUse(uint32_t faceId) { return account().getFaceNow() == faceId; }

bool isUnlocked(uint32_t faceId) { return account().getUnLockFaceIds().contains(faceId); }

bool canChoose(uint32_t faceId) { return isUnlocked(faceId) || isInUse(faceId); }

}  // namespace

// --- A row ---

void AccountIconRowUI::setFaces(const std::vector<uint32_t>& faceIds, Fn<uint32_t> tapped) {
    for (size_t i = 0; i < places; ++i) {
        faces[i].panel->setVisible(i < faceIds.size());
        if (i >= faceIds.size()) continue;
        showFace(faces[i], faceIds[i]);
        tap(faces[i].panel, [tapped, id = faceIds[i]] { tapped(id); });
    }
}

void AccountIconRowUI::showFace(Place& place, uint32_t faceId) {
    SpriteFactory::getInstance()->loadTexture(place.portrait, qd::getTemplate<Face>(faceId)->icon);
    setGrey(place.portrait, !canChoose(faceId));
    place.lock->setVisible(!canChoose(faceId));
    place.inUse->setVisible(isInUse(faceId));
}

// --- The grid ---

void AccountIconChooseUI::initFields() {
    body.closeBy(closeButton, backdrop);
    grid.fill = [this](AccountIconRowUI& row, const std::vector<uint32_t>& faceIds) {
        row.setFaces(faceIds, [this](uint32_t id) { choose(id); });
    };
}

void AccountIconChooseUI::refresh() {
    std::vector<uint32_t> faceIds;
    for (const auto& [id, face] : *qd::TemplateManager<Face>::getInstance()) faceIds.push_back(id);
    std::ranges::stable_partition(faceIds, isUnlocked);
    grid.show(inRowsOf(AccountIconRowUI::places, faceIds));
}

void AccountIconChooseUI::choose(uint32_t faceId) {
    if (!canChoose(faceId)) return SystemMessageUI::showText(qd::getTemplate<Face>(faceId)->unlockDesc);
    body.closeWith([this, faceId] {
        net().changeAccountIcon(faceId);
        close();
    });
}
