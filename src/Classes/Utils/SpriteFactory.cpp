#include "Classes/Utils/SpriteFactory.h"

#include <rapidjson/document.h>

#include "core/log.h"

using namespace engine;

namespace {

constexpr const char* sheetList = "template/tpl_allplistfiles.json";

}  // namespace

SpriteFactory* SpriteFactory::getInstance() {
    static auto* only = new SpriteFactory;
    return only;
}

void SpriteFactory::readSheets() {
    sheets.clear();
    owners.clear();
    searched = 0;
    rapidjson::Document list;
    list.Parse(Files::get().readText(sheetList).c_str());
    if (list.HasParseError() || !list.IsArray()) return;
    for (const auto& row : list.GetArray()) {
        if (!row.IsObject() || !row.HasMember("fileName") || !row["fileName"].IsString()) continue;
        const std::string plist = row["fileName"].GetString();
        if (!plist.ends_with(".plist")) continue;
        const bool atStart = row.HasMember("static") && row["static"].IsBool() && row["static"].GetBool();
        if (atStart) {
            SpriteFrames::get().removeSheet(plist);
            Textures::get().remove(pictureOfSheet(plist));
            SpriteFrames::get().addSheet(plist);
        }
        sheets.push_back(plist);
    }
}

bool SpriteFactory::searchOwnerPlistFile(Str frameName, Str plistPath) {
    bool found = false;
    const Value plist = Files::get().readPropertyList(plistPath);
    for (const auto& [name, frame] : plist["frames"].asMap()) {
        owners[name] = plistPath;
        found |= name == frameName;
    }
    return found;
}

std::string SpriteFactory::ownerOf(Str frameName) {
    if (const auto known = owners.find(frameName); known != owners.end()) return known->second;
    while (searched < sheets.size()) {
        const std::string& sheet = sheets[searched++];
        if (searchOwnerPlistFile(frameName, sheet)) return sheet;
    }
    if (!Files::get().exists(frameName)) qd::DebugLog("no file:%s", frameName.c_str());
    return "";
}

// --- At once ---

void SpriteFactory::addSpriteFrames(Str frameName) {
    if (frameName.empty() || SpriteFrames::get().find(frameName)) return;
    if (const std::string sheet = ownerOf(frameName); !sheet.empty()) SpriteFrames::get().addSheet(sheet);
}

Sprite* SpriteFactory::createSprite(Str frameName) {
    addSpriteFrames(frameName);
    return Sprite::create(frameName);
}

ImageView* SpriteFactory::createImageView(Str frameName) {
    addSpriteFrames(frameName);
    return ImageView::create(frameName);
}

// --- In the background ---

bool SpriteFactory::addSpriteFramesAsync(Str frameName, Fn<SpriteFrame*> callback) {
    SpriteFrame* known = frameName.empty() ? nullptr : SpriteFrames::get().find(frameName);
    if (known || frameName.empty()) {
        callback(known);
        return true;
    }
    const std::string sheet = ownerOf(frameName);
    if (sheet.empty()) return false;
    Textures::get().loadAsync(pictureOfSheet(sheet), [sheet, frameName, callback](Texture* picture) {
        if (picture) {
            SpriteFrames::get().addSheet(sheet, picture);
        } else {
            log("async load error %s", sheet.c_str());
        }
        callback(picture ? SpriteFrames::get().find(frameName) : nullptr);
    });
    return true;
}

void SpriteFactory::load(Node* target, Str frameName, Fn<> apply, Fn<> done) {
    const unsigned request = newest[target] = ++requests;
    const auto answer = [this, kept = Ref<Node>(target), request, apply, done](SpriteFrame* frame) {
        const auto waiting = newest.find(kept);
        if (waiting != newest.end() && waiting->second == request) {
            newest.erase(waiting);
            if (frame) apply();
        }
        if (frame && done) done();
    };
    if (addSpriteFramesAsync(frameName, answer)) return;
    newest.erase(target);
    apply();  // a file of its own, or the box that stands for a missing picture
    if (done && Files::get().exists(frameName)) done();
}

void SpriteFactory::loadTexture(ImageView* view, Str frameName, Fn<> done) {
    load(view, frameName, [view, frameName] { view->setPicture(frameName); }, std::move(done));
}

void SpriteFactory::loadTexture(Button* button, Str frameName, Fn<> done) {
    load(
        button, frameName, [button, frameName] { button->setPictures(frameName, frameName, frameName); },
        std::move(done));
}

void SpriteFactory::setTexture(Sprite* sprite, Str frameName, Fn<> done) {
    load(sprite, frameName, [sprite, frameName] { sprite->setPicture(frameName); }, std::move(done));
}
