#include "player/townsfolk.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "base/clock.h"
#include "player/newcomer.h"

namespace server {

using namespace qd;

namespace {

constexpr int population = 60;
constexpr int lowestLevel = 2, highestLevel = 36;
constexpr uint32_t folkSeed = 1871;

// Most are low: ten of the sixty are beyond the story's end.
int levelOfTownsperson(int number) {
    const double share = double(number) / (population - 1);
    return lowestLevel + int(std::lround((highestLevel - lowestLevel) * std::pow(share, 2.2)));
}

template <class Template>
std::vector<uint32_t> someKinds(size_t count, base::Random& luck) {
    std::vector<uint32_t> kinds;
    for (const auto& [id, kind] : *TemplateManager<Template>::getInstance()) kinds.push_back(id);
    while (kinds.size() > count) kinds.erase(kinds.begin() + luck.next() % kinds.size());
    return kinds;
}

std::string freeName(Store& store, const Json& words, base::Random& luck) {
    const auto oneOf = [&](const char* list) -> std::string {
        return words.at(list).at(luck.next() % words[list].size());
    };
    std::string name;
    for (int tries = 0; tries < 20 && (name.empty() || !store.ownerOfName(Account::kind, name).empty()); ++tries) {
        name = oneOf("first");
        name += " " + oneOf("second");
    }
    return name;
}

void formTeam(Player& person, base::Random& luck) {
    const int level = person.account.level;
    const auto lagging = [&] { return std::max(1, level - int(luck.next() % 3)); };
    Hero& hero = person.addHero(someKinds<AvatarTemplate>(1, luck).at(0));
    hero.level = level;
    hero.star += level / 9;
    person.weapon(hero.specialWeaponId).level = lagging();
    person.updatePower(hero);
    for (int slot = 1; const uint32_t kind : someKinds<PartnerTemplate>(level < 7 ? 2 : 4, luck)) {
        Partner& partner = person.addPartner(kind);
        partner.position = slot++;
        partner.level = lagging();
        partner.weaponLevel = partner.level;
        partner.star += level / 12;
        person.updatePower(partner);
    }
}

// One stage a level, as the story goes.
void walkTheStory(Player& person, base::Random& luck) {
    int left = person.account.level - 1;
    for (const auto& [id, chapter] : *TemplateManager<StageChapterTemplate>::getInstance())
        for (const StageInfo& stage : chapter->stageChapter)
            if (left-- > 0) person.stage(stage.stageTmplId) = {.star = 2 + int(luck.next() % 2), .totalTimes = 1};
}

}  // namespace

void noteDoing(Player& person, int64_t time) {
    if (person.account.isTownsfolk) person.account.loginTime = std::max(person.account.loginTime, time);
}

std::vector<std::string> makeTownsfolk(Turn& turn) {
    const Json words = readServerFile("names.json");
    base::Random luck(folkSeed);
    std::vector<std::string> accounts;
    for (int number = 0; number < population; ++number) {
        Player& person = turn.open(accounts.emplace_back(turn.newId("GameAccount")));
        christen(person, freeName(turn.store, words, luck));
        Account& account = person.account;
        account.isTownsfolk = true;
        account.upNameStatus = 0;
        account.level = levelOfTownsperson(number);
        account.vipLevel = luck.next() % 4 == 0 ? account.level / 8 : 0;
        account.createTime = now() - account.level * secondsADay;
        for (const uint32_t face : someKinds<AccountIconTemplate>(1, luck)) account.faceNow = face;
        formTeam(person, luck);
        walkTheStory(person, luck);
        turn.erase<Tallies>(person.id);
    }
    return accounts;
}

}  // namespace server
