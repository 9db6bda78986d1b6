#include "Classes/Scene/UpgradeUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"

namespace {

constexpr int walkerSkeleton = 109711;
constexpr size_t longestLine = 39;  // bytes

// Keys of the string table. They are texts themselves, for an installation whose table is still to come.
const std::string checkingText = "正在检测是否有版本";
const std::string downloadText = "正在更新版本 %s (%0.1f%s)";
const std::string unpackingText = "正在解压文件%s";
const std::string loadingText = "正在加载游戏文件...";
const std::string outdatedText = "有大版本更新，请退出游戏进行更新！";
const std::string currentText = "当前版本: ";
const std::string newestText = "最新版本: ";

struct Unit {
    double bytes;
    const char* letter;
};

Unit unitFor(double bytes) { return bytes / 1024 < 102.4 ? Unit{1024, "K"} : Unit{1024 * 1024, "M"}; }

std::string dotted(std::string version) {
    if (version.size() < 5) version.insert(0, 5 - version.size(), '0');
    return version.insert(1, ".").insert(4, ".");
}

// Cut between two letters, never inside one.
std::string line(Str text, const std::vector<Value>& arguments) {
    std::string filled = format(getUIString(text), arguments);
    size_t end = std::min(filled.size(), longestLine);
    while (end > 0 && (filled[end] & 0xc0) == 0x80) --end;
    filled.resize(end);
    return filled;
}

}  // namespace

void UpgradeUI::initFields() {
    setScale(2);
    auto* figure = make<SkeletonNode>(SkeletonResourceManager::getInstance()->getSkeletonResource(walkerSkeleton));
    figure->setAnimation(0, "stand", true);
    runner = figure;
    runner->setY(track->getContentSize().height / 2);
    track->addChild(runner);

    setPercentage(100);
    setNewInfo("");
    status->setString(getUIString(checkingText) + "...");
    progress->setString("");
}

void UpgradeUI::showChecking(int dots) { status->setString(getUIString(checkingText) + " " + std::string(dots, '.')); }

void UpgradeUI::showDownload(Str version, double bytes) {
    const Unit unit = unitFor(bytes);
    status->setString(line(downloadText, {dotted(version), bytes / unit.bytes, unit.letter}));
}

void UpgradeUI::showProgress(int percent, double total, double done) {
    const Unit unit = unitFor(total);
    progress->setString(
        line("%d%%(%.1f%s/%.1f%s)", {percent, done / unit.bytes, unit.letter, total / unit.bytes, unit.letter}));
    setPercentage(percent);
}

void UpgradeUI::showUnpacking(Str name) { progress->setString(line(unpackingText, {name.substr(0, name.rfind('.'))})); }

void UpgradeUI::showLoading() { status->setString(getUIString(loadingText)); }

void UpgradeUI::showOutdated() { status->setString(getUIString(outdatedText)); }

void UpgradeUI::setCurInfo(Str version) { current->setString(getUIString(currentText) + dotted(version)); }

void UpgradeUI::setNewInfo(Str version) {
    newest->setString(version.empty() ? "" : getUIString(newestText) + dotted(version));
}

void UpgradeUI::setPercentage(int percent) {
    bar->setPercent(static_cast<float>(percent));
    runner->setVisible(percent > 2 && percent < 98);
    runner->setX(bar->getContentSize().width * 0.01f * static_cast<float>(percent));
}
