#include "net/AssetUpdater.h"

#include <filesystem>
#include <thread>

#include "base/files.h"
#include "base/log.h"
#include "base/scheduler.h"
#include "engine/system/net.h"
#include "engine/system/settings.h"
#include "net/digest.h"

using namespace engine;

namespace {

const std::string folderName = "pelmorGame_kelvara/";
const std::string versionKey = "current-version-code";
const std::string downloadedKey = "downloaded-version-code";
constexpr int64_t spareBytes = 1 << 20;  // a disk with less is taken for full when something fails

// Hands the work's result to `then`, on the main thread.
template <class Work, class Then>
void inBackground(Work work, Then then) {
    std::thread([work, then] { runOnMainThread([then, result = work()] { then(result); }); }).detach();
}

}  // namespace

template <class Act>
auto AssetUpdater::awaited(Act act) {
    ++outstanding_;
    return [alive = std::weak_ptr(alive_), act](const auto& result) {
        --outstanding_;
        if (!alive.expired()) act(result);
    };
}

AssetUpdater::AssetUpdater(Options options, Delegate& delegate)
    : options_(std::move(options)),
      delegate_(delegate),
      storageFolder_(Files::get().getWritablePath() + folderName),
      downloadFolder_(Files::get().getWritablePath() + "temp-downloaded-dir/") {}

// --- Versions ---

void AssetUpdater::checkForResVersion(const std::string& carried) {
    Files& files = Files::get();
    version_ = Settings::get().getString(versionKey + options_.key);
    if (version_.empty() || std::atoll(carried.c_str()) >= std::atoll(version_.c_str())) {
        storeVersion(carried);
        files.removeDirectory(storageFolder_);
    }
    files.createDirectory(storageFolder_);
    if (!options_.sdCardPath.empty()) files.addSearchPath(options_.sdCardPath + folderName + folderName, true);
    files.addSearchPath(storageFolder_, true);
}

void AssetUpdater::storeVersion(const std::string& version) {
    version_ = version;
    Settings::get().set(versionKey + options_.key, version);
    Settings::get().flush();
}

// --- The check ---

void AssetUpdater::checkUpdate() {
    items_.clear();
    newestVersion_.clear();
    status_ = options_.url.empty() ? Status::noAddress : Status::checking;
    if (status_ == Status::noAddress) return;

    const std::string form = "ver=" + version_ + "&ser=" + options_.serverSelection;
    const HttpRequest request{.url = options_.url,
                              .body = form,
                              .headers = {"Content-Length:  " + std::to_string(form.size()), "Expect:"},
                              .connectSeconds = options_.timeoutSeconds,
                              .totalSeconds = options_.timeoutSeconds};
    inBackground([request] { return HttpClient::perform(request); },
                 awaited([this](const HttpResponse& response) { takeReply(response); }));
}

void AssetUpdater::takeReply(const HttpResponse& response) {
    const auto reply = response.ok ? StringPick::parse(response.body) : std::nullopt;
    if (!reply) {
        log("update check at %s: %s", options_.url.c_str(), response.ok ? "no such answer" : response.error.c_str());
        status_ = Status::failed;
        delegate_.onError(Error::network);
    } else if (reply->err == UpdateReply::outdated) {
        status_ = Status::outdated;
    } else if (reply->items.empty()) {
        status_ = Status::current;
        delegate_.onError(Error::nothingNew);
    } else {
        items_.assign(reply->items.begin(), reply->items.end());
        newestVersion_ = std::to_string(items_.back().version);
        status_ = Status::packages;
    }
}

// --- One package: fetched, verified, unpacked ---

void AssetUpdater::update() {
    if (items_.empty()) return delegate_.onSuccess();
    const UpdateItem& item = items_.front();
    const std::string version = std::to_string(item.version);
    delegate_.onDownload(item.res, version, static_cast<double>(item.size));

    const bool fetchedEarlier = Settings::get().getString(downloadedKey + options_.key) == version;
    if (fetchedEarlier && Files::get().exists(packageFile())) return verify();
    fetch();
}

void AssetUpdater::fetch() {
    const UpdateItem& item = items_.front();
    if (!hasRoomFor(item.size)) return fail(Error::noRoom, "no room");
    percent_ = 0;
    const auto progress = [this, alive = std::weak_ptr(alive_)](int64_t done, int64_t total) {
        if (!alive.expired()) tellProgress(done, total);
    };
    const auto fetched = [this, alive = std::weak_ptr(alive_)](const HttpResponse& response) {
        if (alive.expired()) return;
        if (response.error.starts_with("can't write")) return fail(Error::cantWrite, response.error);
        if (!response.ok) return fail(Error::network, response.error);
        Settings::get().set(downloadedKey + options_.key, std::to_string(items_.front().version));
        Settings::get().flush();
        verify();
    };
    HttpClient::get().download(item.path + item.res, packageFile(), progress, fetched);
}

void AssetUpdater::tellProgress(int64_t done, int64_t total) {
    UpdateItem& item = items_.front();
    if (item.size == 0 && total > 0) {
        item.size = total;
        delegate_.onDownload(item.res, std::to_string(item.version), static_cast<double>(total));
    }
    const int percent = total > 0 ? static_cast<int>(done * 100 / total) : -1;
    if (std::exchange(percent_, percent) == percent) return;
    delegate_.onProgress(percent, static_cast<double>(total), static_cast<double>(done));
}

// Without a digest, the check sums in the archive are all there is.
void AssetUpdater::verify() {
    if (items_.front().sha256.empty()) return unpack();
    const auto compare = [this](const std::string& digest) {
        if (digest != items_.front().sha256) return fail(Error::wrongDigest, "not the package that was announced");
        unpack();
    };
    inBackground([file = packageFile()] { return sha256OfFile(file); }, awaited(compare));
}

void AssetUpdater::unpack() {
    delegate_.onUncompress(items_.front().res);
    const auto unpacked = [this](bool ok) {
        if (ok) return finishPackage();
        fail(hasRoomFor(spareBytes) ? Error::cantUnpack : Error::noRoom, "can't be unpacked");
    };
    unpackZip(packageFile(), storageFolder_, awaited(unpacked));
}

void AssetUpdater::finishPackage() {
    discardPackage();
    storeVersion(std::to_string(items_.front().version));
    items_.pop_front();
    update();
}

void AssetUpdater::fail(Error error, const std::string& why) {
    logError("update %s: %s", items_.front().res.c_str(), why.c_str());
    discardPackage();
    delegate_.onError(error);
}

void AssetUpdater::discardPackage() {
    Settings::get().removeKey(downloadedKey + options_.key);
    Files::get().removeDirectory(downloadFolder_);
}

// Named by its version: what the server calls it never becomes a path.
std::string AssetUpdater::packageFile() const {
    return downloadFolder_ + std::to_string(items_.front().version) + ".zip";
}

bool AssetUpdater::hasRoomFor(int64_t bytes) const {
    if (options_.freeBytes > 0) return bytes <= options_.freeBytes;
    std::error_code unknown;
    const auto space = std::filesystem::space(storageFolder_, unknown);
    return unknown || std::cmp_less_equal(bytes, space.available);
}
