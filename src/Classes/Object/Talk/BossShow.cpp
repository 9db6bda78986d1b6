#include "Classes/Object/Talk/BossShow.h"

#include "Classes/Template/SummonMonsterTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"

void BossShow::setBossShowData(const qd::BossShowTemplate* record) {
    if (!record) return;
    background->setPicture(record->background);
    SpriteFactory::getInstance()->loadTexture(bossName, record->bossName);
    SpriteFactory::getInstance()->loadTexture(description, record->description);
    spineParent->removeAllChildren();
    SkeletonNode* figure = createSkeleton(record->bossSpineId);
    if (!figure) return logError("boss show %u: no skeleton %d", record->tmplId, record->bossSpineId);
    spineParent->addChild(figure);
    figure->setAnimation(0, record->actionName, true);
    figure->setScale(record->scalex, record->scaley);
}
