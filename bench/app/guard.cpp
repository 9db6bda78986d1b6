// The screens of heroes, partners and weapons, for a guard of 60 partners with 100 weapons and 2,000 chips.
#include <benchmark/benchmark.h>

#include "../rounds.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/player.h"
#include "OpenGame.h"
#include "account/GameAccount.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr unsigned firstMadeUpId = 900'000;

template <class Template>
const Template& copyOfRow(unsigned model, unsigned id) {
    auto row = std::make_unique<Template>(*qd::getTemplate<Template>(model));
    row->tmplId = id;
    qd::TemplateManager<Template>::getInstance()->addTemplate(id, std::move(row));
    return *qd::getTemplate<Template>(id);
}

void enlargeGuard() {
    const auto idOf = [](const char* kind, unsigned number) {
        return std::string(kind) + "-1-" + std::to_string(number);
    };
    for (unsigned id = firstMadeUpId; account().getGamePartnerList().size() < 60 && id < firstMadeUpId + 60; ++id) {
        const auto& row = copyOfRow<qd::PartnerTemplate>(1 + id % 8, id);
        qd::PartnerTmp partner{.gId = idOf("GamePartner", id), .partnerId = id, .star = 1, .level = 20};
        partner.weaponId = row.initWeaponTmplId;
        partner.weaponRank = partner.weaponLevel = partner.weaponStar = 1;
        account().createGamePartner(partner);
    }
    for (unsigned id = firstMadeUpId; id < firstMadeUpId + 100; ++id) {
        copyOfRow<qd::WeaponTemplate>(2 + id % 7, id);
        account().createGameWeapon({.gId = idOf("GameWeapon", id), .weaponId = id, .rank = 1, .level = 1, .star = 1});
    }
    const auto& items = *qd::TemplateManager<qd::ItemTemplate>::getInstance();
    const int chip = std::ranges::find(items, qd::ITEM_CHIP, [](const auto& row) { return row.second->type; })->first;
    for (unsigned id = firstMadeUpId; id < firstMadeUpId + 2000; ++id)
        account().addGameItem({.itemId = chip, .stack = 1, .gId = idOf("GameItem", id)}, false);
}

struct LargeGuard : OpenGame {
    LargeGuard() { enlargeGuard(); }

    static void count(benchmark::State& state) {
        state.counters["partners"] = static_cast<double>(account().getGamePartnerList().size());
        state.counters["weapons"] = static_cast<double>(account().getGameWeaponList().size());
        state.counters["items"] = static_cast<double>(account().getGameItemList().size());
        state.counters["limit_ms"] = 16;
    }
};

// Includes an empty scene and the bar with money and energy.
void openForGuard(benchmark::State& state, const char* screen) {
    LargeGuard guard;
    guard.open(screen);
    guard.frames.pass(1);
    for (auto _ : state) guard.open(screen);
    LargeGuard::count(state);
}

void redrawForGuard(benchmark::State& state, const char* screen) {
    LargeGuard guard;
    KLWidget& shown = guard.open(screen);
    guard.frames.pass(1);
    for (auto _ : state) {
        shown.refresh();
        guard.draw();
    }
    LargeGuard::count(state);
}

#define GUARD_SCREEN(name)                                                                               \
    BENCHMARK_CAPTURE(openForGuard, name, #name)->Iterations(rounds(20))->Unit(benchmark::kMillisecond); \
    BENCHMARK_CAPTURE(redrawForGuard, name, #name)->Iterations(rounds(20))->Unit(benchmark::kMillisecond)

GUARD_SCREEN(PartnerBookUI);
GUARD_SCREEN(AvatarPanelUI);
GUARD_SCREEN(AvatarUpgradeUI);
GUARD_SCREEN(WeaponUI);
GUARD_SCREEN(WeaponLibraryUI);

}  // namespace
