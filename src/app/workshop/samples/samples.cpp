/*
 * Joins the sample lists of the areas into one map by name and opens a sample from it, in a fresh
 * scene or over the running one. A name without a sample goes to showScreen, so a class that has
 * just a layout opens by the same call. The map is built anew for each listing or opening. Both
 * ways of opening end in openOn, which leaves the work to an action of the scene.
 */
#include "app/workshop/samples/samples.h"

#include <algorithm>
#include <map>
#include <set>

#include "Classes/UI/Dialog/NetUI.h"

// Each in a file of its own.
Samples activitySamples();
Samples adventureSamples();
Samples bagSamples();
Samples bonusSamples();
Samples chatSamples();
Samples chipSamples();
Samples codedWidgetSamples();
Samples collectionSamples();
Samples drawSamples();
Samples errandSamples();
Samples guildSamples();
Samples heroSamples();
Samples itemSamples();
Samples lobbySamples();
Samples loginSamples();
Samples mailSamples();
Samples panelSamples();
Samples partnerSamples();
Samples paymentSamples();
Samples raidSamples();
Samples rankingSamples();
Samples scheduleSamples();
Samples shopSamples();
Samples stageSamples();
Samples survivalSamples();
Samples taskSamples();
Samples towerSamples();
Samples trialSamples();
Samples weaponSamples();
Samples widgetSamples();

namespace {

const Color3 dusk{81, 103, 158};

std::map<std::string, Sample> allSamples() {
    const Samples areas[] = {
        activitySamples(), adventureSamples(),   bagSamples(),        bonusSamples(),   chatSamples(),
        chipSamples(),     codedWidgetSamples(), collectionSamples(), drawSamples(),    errandSamples(),
        guildSamples(),    heroSamples(),        itemSamples(),       lobbySamples(),   loginSamples(),
        mailSamples(),     panelSamples(),       partnerSamples(),    paymentSamples(), raidSamples(),
        rankingSamples(),  scheduleSamples(),    shopSamples(),       stageSamples(),   survivalSamples(),
        taskSamples(),     towerSamples(),       trialSamples(),      weaponSamples(),  widgetSamples(),
    };
    std::map<std::string, Sample> byName;
    // emplace leaves an entry that is already there, so of two samples with one name the one from
    // the earlier area stays and the later is just logged.
    for (const Samples& area : areas)
        for (const Sample& sample : area)
            if (!byName.emplace(sample.name, sample).second)
                logOnce(sample.name, "two samples are named %s", sample.name);
    return byName;
}

Scene* makeEmptyScene() {
    Scene* scene = make<Scene>();
    scene->addChild(ColorLayer::create(dusk));
    Node* root = make<Node>();
    scene->addChild(root);
    scene->addChild(make<NetUI>());
    MainSceneUIManager::getInstance()->hideAll();
    // placeAt adds to whatever root the manager holds, so it has to be this scene's before a
    // sample runs.
    MainSceneUIManager::getInstance()->setRootNode(root);
    return scene;
}

// In its next step: some are added to the running scene. Answers the seconds until it is worth a picture.
float openOn(Scene* scene, const std::string& name) {
    const auto samples = allSamples();
    const auto sample = samples.find(name);
    const bool isFilled = sample != samples.end();
    // The map is gone when the action runs, so the action holds copies: the function pointer, or
    // the name.
    scene->runAction(call(isFilled ? Fn<>(sample->second.show) : Fn<>([name] { showScreen(name); })));
    return isFilled ? sample->second.seconds : Sample().seconds;
}

}  // namespace

std::vector<std::string> sampleNames(const std::string& beginning) {
    const bool isRange = beginning.size() == 3 && beginning[1] == '-';
    const auto isElsewhere = [&](const std::string& name) {
        // For "A-F" a name stays if its first character lies from A to F, both included. Case
        // counts, so "bagUI" is left out.
        return isRange ? name[0] < beginning[0] || name[0] > beginning[2] : !name.starts_with(beginning);
    };
    // A class with both a sample and a layout is listed once, and the set gives the order.
    std::set<std::string> names;
    for (const auto& [name, sample] : allSamples()) names.insert(name);
    for (const auto& [name, layout] : classToResourcePath) names.insert(name);
    std::erase_if(names, isElsewhere);
    return {names.begin(), names.end()};
}

float showSample(const std::string& name) {
    Scene* scene = makeEmptyScene();
    // The scene is handed on directly, so openOn need not ask which one runs by now.
    Director::get().replaceScene(scene);
    return openOn(scene, name);
}

float addSample(const std::string& name) { return openOn(Director::get().getRunningScene(), name); }
