// What the partners' moves have in common, and the list of each family of them.
#pragma once

#include "Classes/Object/Handler/Caster.h"
#include "Classes/Object/Handler/HandlerTable.h"
#include "Classes/Object/Handler/shared_moves.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Object/Spell/Cast.h"
#include "Classes/Object/Spell/field.h"

using PartnerHandlers = HandlerTable<Partner>;

void registerPartnerShots(PartnerHandlers&);
void registerPartnerMelee(PartnerHandlers&);
void registerRabbitMoves(PartnerHandlers&);
void registerPartnerElements(PartnerHandlers&);

// The table of handlers hands these moves to partners only.
inline Partner& partnerOf(const Caster& caster) { return static_cast<Partner&>(caster.view); }

inline int loopWhileBusy(Partner& partner) { return partner.isSkillLooping ? ANIMATION_AGAIN : ANIMATION_NEXT; }
inline void clearBusy(const Caster& caster) { caster.view.isSkillLooping = false; }
// The timed part of a move: its loop plays until the steps are done, or its group's end stops them.
void beBusyWith(const Caster&, std::vector<Action> steps);
void stopBeingBusy(const Caster&);

qd::Ref<qd::GeneralGameObject> randomEnemy(const Caster&);  // null when there is none
void castStrikingBuff(const Caster&, const char* key, qd::GeneralGameObject& on);
