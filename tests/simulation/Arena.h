// A world without stages, for tests of fighters: a clock moved by hand and records made in the test.
#pragma once

#include <gmock/gmock.h>

#include <memory>
#include <string>
#include <vector>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "account/GameAccount.h"
#include "base/clock.h"
#include "core/MonsterData.h"
#include "core/Platform.h"
#include "core/log.h"
#include "world/GameWorld.h"
#include "world/combat/BattleActionManager.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/fighter/GeneralGameObject.h"
#include "world/fighter/growth.h"
#include "world/strategies.h"

namespace qd {

// What guns, clothes and chips add to whoever carries them.
struct Carried : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        if (effect->attributes) addAttributes(*host, *effect->attributes);
    }
};

struct Arena : testing::Test {
    base::ManualClock clock{1'000'000'000'000};
    std::unique_ptr<GameWorld> world;
    base::Listeners listeners;
    std::vector<std::string> heard;

    Arena() {
        base::Clock::set(&clock);
        base::Random::get().seed(5);
        EnginePlatform::initializeInstance(1, [](unsigned) {});
        SetLoggingLevel(0);
        world = std::make_unique<GameWorld>(
            std::make_unique<MessageScheduler>(std::make_unique<GeneralGameMessageDeliverer>()));
        GameWorld::setInstance(world.get());
    }
    ~Arena() override {
        world->removeAllGameObject();
        GameWorld::setInstance(nullptr);
        base::Clock::set(nullptr);
        SetLoggingLevel(0);
    }

    void pass(int ms) {
        for (constexpr int step = 10; ms > 0; ms -= step) {
            clock.ns += step * 1'000'000;
            world->update(step / 1000.f);
        }
    }

    void hear(std::initializer_list<const char*> names) {
        for (const char* name : names) listeners.add(name, [this, name](base::Event&) { heard.push_back(name); });
    }

    // A fresh record under an id, to be filled in.
    template <class T>
    static T& record(unsigned id) {
        auto* table = TemplateManager<T>::getInstance();
        table->removeTemplate(id);
        auto fresh = std::make_unique<T>();
        fresh->tmplId = id;
        T& filled = *fresh;
        table->addTemplate(id, std::move(fresh));
        return filled;
    }

    // The record of an effect that only carries attributes, or nothing.
    static unsigned carriedEffect(unsigned id = 60, int type = STATIC_EFFECT) {
        Strategies<EffectLogic>::getInstance().add<Carried>("CarriedOfTheTest");
        auto& tmpl = record<EffectTemplate>(id);
        tmpl.logicType = "CarriedOfTheTest";
        tmpl.type = uint8_t(type);
        tmpl.duration = tmpl.interval = -1;
        return id;
    }

    template <class T>
    Ref<T> registered(Ref<T> object) {
        world->addGameObject(object);
        return object;
    }

    GameAccount& account(int level = 10) {
        auto& tmpl = record<AccountTemplate>(1);
        tmpl.accountLevelInfoTable[level] = {uint16_t(level), uint16_t(level), uint16_t(level)};
        auto made = registered(GameAccount::create(world->newId(ObjectKind::Account), "", "", &tmpl));
        world->accountId = made->getId();
        made->setLevel(level);
        return *made;
    }
};

// A fighter with nothing but attributes and hp.
struct Dummy : GeneralGameObjectTmpl<MonsterData> {
    explicit Dummy(GameWorld& world) : GeneralGameObjectTmpl(world.newId(ObjectKind::Monster)) {
        setEventContainer(Platform::getInstance()->createEventContainer());
        data->sunderAmor->setBaseValue(100);
        for (const auto& sunder : {data->sunderPhysicalResist, data->sunderFireResist, data->sunderColdResist,
                                   data->sunderLightingResist, data->sunderAcidResist})
            sunder->setBaseValue(100);
        data->damage->setBaseValue({100, 100});
        for (const auto& whole : {data->treatmentEffectPercent, data->beTreatmentEffectPercent}) whole->setBaseValue(1);
        data->hpMax->setBaseValue(1000);
    }
    static Ref<Dummy> create(GameWorld& world) { return Ref<Dummy>::adopt(new Dummy(world)); }

    void set(const char* attribute, float value) { setAttributePart(get(attribute), AttributePart::Base, value); }

    float getHp() const override { return hp; }
    void setHp(float value, bool) override { hp = value; }
    int getLevel() const override { return 1; }
    bool isActive() const override { return hp > 0; }

    float hp = 1000;
};

}  // namespace qd
