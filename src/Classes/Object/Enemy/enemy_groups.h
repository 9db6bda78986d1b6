// The groups of animations that every creature has, and every boss. Their own moves come from the handler table.
#pragma once

#include "Classes/Object/View/AnimationObject.h"

const AnimationObject::AnimationGroups& enemyGroups();
const AnimationObject::AnimationGroups& bossGroups();
