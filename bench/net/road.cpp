// What talking to the server costs. Limits: packing at most 1.1 times what zlib alone needs; a large snapshot becomes
// an account in at most three times the time of a bare parse of it. Each "ratio" is measured against its peer turn by
// turn, so that a busy machine slows both.
#include <benchmark/benchmark.h>
#include <rapidjson/document.h>
#include <zlib.h>

#include <chrono>

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameAccount.h"
#include "base/log.h"
#include "headless_director/HeadlessWorld.h"
#include "net/MessageConvert.h"
#include "proto/json.h"
#include "wire/packing.h"
#include "world/GameWorld.h"
#include "world/partner/GamePartner.h"

using namespace qd;

namespace {

constexpr int items = 2000;
constexpr int stages = 300;
constexpr int firstAddedStage = 50'000;

template <class Template>
std::vector<const Template*> all() {
    std::vector<const Template*> records;
    for (const auto& [id, record] : *TemplateManager<Template>::getInstance()) records.push_back(&*record);
    return records;
}

// The sample game has fewer.
void addStages() {
    for (int id = firstAddedStage; id < firstAddedStage + stages; ++id) {
        auto stage = std::make_unique<StageTemplate>(*getTemplate<StageTemplate>(102));
        stage->tmplId = id;
        TemplateManager<StageTemplate>::getInstance()->addTemplate(id, std::move(stage));
    }
}

void writeItem(Body& body, int number, const ItemTemplate& item) {
    body.put("gId", "GameItem-1-" + std::to_string(1'000'000 + number));
    body.put("accountId", "GameAccount-1-1");
    body.put("itemId", item.tmplId);
    body.put("stack", item.type == ITEM_CHIP ? 1 : 1 + number % 99);
    if (item.type != ITEM_CHIP) return;
    body.obj("baseAttrs", [&] { body.list("3", std::vector{12}); });
    body.obj("mainAttrs", [&] { body.list("5", std::vector{10, 20}); });
    body.obj("extraAttrs", [&] { body.list("7", std::vector{3}); });
}

void writePartner(Body& body, int number, const PartnerTemplate& partner) {
    body.put("gId", "GamePartner-1-" + std::to_string(2'000'000 + number));
    body.put("owner", "GameAccount-1-1");
    body.put("partnerId", partner.tmplId);
    body.put("position", number < 4 ? number + 1 : 0);
    body.put("weaponId", partner.initWeaponTmplId);
    for (const char* key : {"star", "level", "exp", "status", "weaponRank", "weaponLevel", "weaponStar", "power"})
        body.put(key, 2);
    body.arr("equips", [&] {
        for (const auto piece : partner.equipTmplIds)
            body.item([&] {
                body.put("tmplId", piece);
                for (const char* key : {"rank", "level"}) body.put(key, 1);
            });
    });
    body.arr("spells", [&] {
        for (int index = 0; const auto& spell : partner.partnerSpellList)
            body.item([&] {
                body.put("spellId", spell.spellTmplId);
                body.put("index", index++);
                body.put("level", 1);
            });
    });
}

void writeStage(Body& body, int number) {
    body.put("stageId", firstAddedStage + number);
    for (const char* key : {"star", "todayTimes", "totalTimes", "costCount", "costCountDate"}) body.put(key, 3);
}

void writeData(Body& body, int partners) {
    const auto list = [&](const char* key, int count, auto write) {
        body.arr(key, [&] {
            for (int i = 0; i < count; ++i) body.item([&] { write(i); });
        });
    };
    body.put("sysTime", 1'700'000'000);
    body.obj("account", [&] {
        body.put("gId", "GameAccount-1-1");
        body.put("name", "Mara");
        for (const char* key : {"status", "level", "exp", "vipLevel", "vipPoints", "superMoney"}) body.put(key, 9);
    });
    auto things = all<ItemTemplate>();
    std::erase_if(things, [](const auto* item) { return item->ownCap > 0; });  // the bag would turn some away
    const auto friends = all<PartnerTemplate>();
    list("items", items, [&](int i) { writeItem(body, i, *things[i % things.size()]); });
    list("partners", partners, [&](int i) { writePartner(body, i, *friends[i % friends.size()]); });
    list("stages", stages, [&](int i) { writeStage(body, i); });
}

std::string snapshot(int partners) {
    base::setLogSink([](const char*) {});
    static HeadlessWorld headless({SOURCE_DIR "/content"});
    if (!getTemplate<StageTemplate>(firstAddedStage)) addStages();
    Body body;
    body.put("err", 0);
    body.put("op", 202);
    body.obj("data", [&] { writeData(body, partners); });
    return body.text();
}

double secondsOf(auto work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The ratio is that of the middle turn.
template <class Ours, class Peer>
void compare(benchmark::State& state, Ours ours, Peer peer, void (*tidy)() = [] {}) {
    std::vector<double> ratios;
    for (auto _ : state) {
        tidy();
        const double seconds = secondsOf(ours);
        state.SetIterationTime(seconds);
        ratios.push_back(seconds / secondsOf(peer));
    }
    std::ranges::sort(ratios);
    state.counters["ratio"] = ratios[ratios.size() / 2];
}

void packing(benchmark::State& state) {
    setPackingKey("ABCDEFGH");
    const std::string text = snapshot(0).substr(0, state.range(0));
    std::vector<Bytef> room(compressBound(text.size()));
    compare(
        state, [&] { benchmark::DoNotOptimize(packText(text)); },
        [&] {
            uLongf size = room.size();
            compress(room.data(), &size, reinterpret_cast<const Bytef*>(text.data()), text.size());
        });
}

void snapshotToAccount(benchmark::State& state) {
    const size_t partners = state.range(0);
    const std::string text = snapshot(int(partners));
    compare(
        state, [&] { GameWorld::getInstance()->handleMessage(MessageConvert::convertMessage(text.c_str())); },
        [&] { benchmark::DoNotOptimize(rapidjson::Document().Parse(text.c_str()).HasParseError()); },
        [] { GameWorld::getInstance()->removeAllGameObject(); });
    const GameAccount* account = getCurrentGameAccount();
    if (!account || account->getGameItemList().size() != items || account->getGamePartnerList().size() != partners ||
        !account->isStageFinished(firstAddedStage + stages - 1))
        state.SkipWithError("the account is not complete");
}

}  // namespace

BENCHMARK(packing)->Arg(300)->Arg(200'000)->UseManualTime()->Unit(benchmark::kMicrosecond);
// Partners are whole fighters, with an effect for each piece they wear: the second figure tells their share.
BENCHMARK(snapshotToAccount)->ArgName("partners")->Arg(60)->Arg(0)->UseManualTime()->Unit(benchmark::kMicrosecond);
