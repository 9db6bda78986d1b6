#include "InTown.h"

namespace server {
namespace {

using Path = Json::json_pointer;

struct Spoiling {
    std::string key;
    Json request;
};

Json without(Json request, const Path& path) {
    request[path.parent_pointer()].erase(path.back());
    return request;
}

std::vector<Json> badValuesFor(const Json& good, const Json& anothers) {
    std::vector<Json> bad = {good.is_string() ? Json(7) : Json("7"), nullptr};
    if (good.is_number()) bad.insert(bad.end(), {-7, INT32_MAX, int64_t(1) << 40, UINT64_MAX, 1.5});
    if (good.is_string()) bad.push_back(std::string(5000, 'x'));
    if (good.is_array() && !good.empty()) bad.push_back(Json(5000, good[0]));
    if (good.is_string() && anothers != good) bad.push_back(anothers);
    return bad;
}

// `anothers` is the same request as the other player would make it.
void spoil(const Json& good, const Json& anothers, const Path& path, const std::string& key,
           std::vector<Spoiling>& all) {
    const Json& value = good[path];
    if (!path.empty()) {
        if (good[path.parent_pointer()].is_object()) all.push_back({key, without(good, path)});
        for (const Json& bad : badValuesFor(value, anothers.contains(path) ? anothers[path] : value))
            all.emplace_back(Spoiling{key, good}).request[path] = bad;
    }
    if (!value.is_structured()) return;
    for (const auto& [inner, unused] : value.items())
        if (inner != "op") spoil(good, anothers, path / inner, value.is_object() ? inner : key, all);
}

}  // namespace

void PrintTo(const Good& good, std::ostream* out) { *out << good.op << " " << good.keys; }

TEST_P(Spoilt, aKeyAtATime) {
    const Good& good = GetParam();
    if (good.before) good.before(*this);
    const Json sound = with(request(me, good.op, good.keys), good.moreKeys ? good.moreKeys(*this) : Json());
    std::vector<Spoiling> spoilings;
    spoil(sound, request(other, good.op, good.keys), Path(), "", spoilings);

    const std::string before = stored();
    for (const auto& [key, spoilt] : spoilings) {
        SCOPED_TRACE(spoilt.dump().substr(0, 200));
        if (!good.lenient.contains(key)) {
            ASSERT_LT(town->answer(me, spoilt)["err"], -Refused::unknown);
            ASSERT_TRUE(stored() == before);
            continue;
        }
        // It is tried inside a transaction that is then undone.
        const auto attempt = [&](Store&) {
            if (town->answer(me, spoilt)["err"] == 0) {
                EXPECT_LT(stored().size(), before.size() + 4000);
                EXPECT_EQ(refusal(202), 0);
            }
            throw Refused{Refused::unknown};
        };
        EXPECT_THROW(town->transact(attempt), Refused);
    }
    const std::string suite = testing::UnitTest::GetInstance()->current_test_info()->test_suite_name();
    spoilReplyTo(*this, sound, suite.substr(0, suite.find('/')));
}

}  // namespace server
