// What a player who has run out is offered for gems. Each asks first, or says why there is no more today.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

struct StageCountOffer;

// Buys after a yes, or offers gems when there are too few.
void askToPay(const std::string& question, int64_t price, std::function<void()> buy);

bool hasEnergyOrOffersIt(int64_t needed);

// The question has marks for the price, the amount and today's purchases.
void offerEnergy(const std::string& question);
void offerVigour(const std::string& question);
void offerStageCount(const StageCountOffer&);

// A patrol, paid with passes or with gems; and the question whether to pay with gems.
struct SweepOffer;
void sendPatrol(const SweepOffer&, bool withGems);
void offerPatrol(const SweepOffer&);
