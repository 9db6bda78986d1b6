#include "net/AssetUpdater.h"

#include <filesystem>
#include <thread>

#include "base/files.h"
#include "base/log.h"
#include "base/scheduler.h"
#include "engine/system/net.h"
#include "engine/system/settings.h"
#include "wire/digest.h"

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

auto AssetUpdater::awaited(auto act) {
    ++outstanding;
    return [alive = std::weak_ptr(this->alive), act](const auto& result) {
        --outstanding;
        if (!alive.expired()) act(result);
    };
}

AssetUpdater::AssetUpdater(Options options, Delegate& delegate)
    : options(std::move(options)),
      delegate(delegate),
      storageFolder(Files::get().getWritablePath() + folderName),
      downloadFolder(Files::get().getWritablePath() + "temp-downloaded-dir/") {}

// --- Versions ---

void AssetUpdater::checkForResVersion(const std::string& carried) {
    Files& files = Files::get();
    version = Settings::get().getString(versionKey + options.key);
    if (version.empty() || std::atoll(carried.c_str()) >= std::atoll(version.c_str())) {
        storeVersion(carried);
        files.removeDirectory(storageFolder);
    }
    files.createDirectory(storageFolder);
    if (!options.sdCardPath.empty()) files.addSearchPath(options.sdCardPath + folderName + folderName, true);
    files.addSearchPath(storageFolder, true);
}

void AssetUpdater::storeVersion(const std::string& version) {
    this->version = version;
    Settings::get().set(versionKey + options.key, version);
    Settings::get().flush();
}

// --- The check ---

void AssetUpdater::checkUpdate() {
    items.clear();
    newestVersion.clear();
    status = options.url.empty() ? Status::noAddress : Status::checking;
    if (status == Status::noAddress) return;

    const std::string form = "ver=" + version + "&ser=" + options.serverSelection;
    const HttpRequest request{.url = options.url,
                              .body = form,
                              .headers = {"Content-Length:  " + std::to_string(form.size()), "Expect:"},
                              .connectSeconds = options.timeoutSeconds,
                              .totalSeconds = options.timeoutSeconds};
    inBackground([request] { return HttpClient::perform(request); },
                 awaited([this](const HttpResponse& response) { takeReply(response); }));
}

void AssetUpdater::takeReply(const HttpResponse& response) {
    const auto reply = response.ok ? StringPick::parse(response.body) : std::nullopt;
    if (!reply) {
        log("update check at %s: %s", options.url.c_str(), response.ok ? "no such answer" : response.error.c_str());
        status = Status::failed;
        delegate.onError(Error::network);
    } else if (reply->err == UpdateReply::outdated) {
        status = Status::outdated;
    } else if (reply->items.empty()) {
        status = Status::current;
        delegate.onError(Error::nothingNew);
    } else {
        items.assign(reply->items.begin(), reply->items.end());
        newestVersion = std::to_string(items.back().version);
        status = Status::packages;
    }
}

// --- One package: fetched, verified, unpacked ---

void AssetUpdater::update() {
    if (items.empty()) return delegate.onSuccess();
    const UpdateItem& item = items.front();
    const std::string version = std::to_string(item.version);
    delegate.onDownload(item.res, version, static_cast<double>(item.size));

    const bool fetchedEarlier = Settings::get().getString(downloadedKey + options.key) == version;
    if (fetchedEarlier && Files::get().exists(packageFile())) return verify();
    fetch();
}

void AssetUpdater::fetch() {
    const UpdateItem& item = items.front();
    if (!hasRoomFor(item.size)) return fail(Error::noRoom, "no room");
    percent = 0;
    const auto progress = [this, alive = std::weak_ptr(this->alive)](int64_t done, int64_t total) {
        if (!alive.expired()) tellProgress(done, total);
    };
    const auto fetched = [this, alive = std::weak_ptr(this->alive)](const HttpResponse& response) {
        if (alive.expired()) return;
        if (response.error.starts_with("can't write")) return fail(Error::cantWrite, response.error);
        if (!response.ok) return fail(Error::network, response.error);
        Settings::get().set(downloadedKey + options.key, std::to_string(items.front().version));
        Settings::get().flush();
        verify();
    };
    HttpClient::get().download(item.path + item.res, packageFile(), progress, fetched);
}

void AssetUpdater::tellProgress(int64_t done, int64_t total) {
    UpdateItem& item = items.front();
    if (item.size == 0 && total > 0) {
        item.size = total;
        delegate.onDownload(item.res, std::to_string(item.version), static_cast<double>(total));
    }
    const int percent = total > 0 ? static_cast<int>(done * 100 / total) : -1;
    if (std::exchange(this->percent, percent) == percent) return;
    delegate.onProgress(percent, static_cast<double>(total), static_cast<double>(done));
}

// Without a digest, the check sums in the archive are all there is.
void AssetUpdater::verify() {
    if (items.front().sha256.empty()) return unpack();
    const auto compare = [this](const std::string& digest) {
        if (digest != items.front().sha256) return fail(Error::wrongDigest, "not the package that was announced");
        unpack();
    };
    inBackground([file = packageFile()] { return sha256OfFile(file); }, awaited(compare));
}

void AssetUpdater::unpack() {
    delegate.onUncompress(items.front().res);
    const auto unpacked = [this](bool ok) {
        if (ok) return finishPackage();
        fail(hasRoomFor(spareBytes) ? Error::cantUnpack : Error::noRoom, "can't be unpacked");
    };
    unpackZip(packageFile(), storageFolder, awaited(unpacked));
}

void AssetUpdater::finishPackage() {
    discardPackage();
    storeVersion(std::to_string(items.front().version));
    items.pop_front();
    update();
}

void AssetUpdater::fail(Error error, const std::string& why) {
    logError("update %s: %s", items.front().res.c_str(), why.c_str());
    discardPackage();
    delegate.onError(error);
}

void AssetUpdater::discardPackage() {
    Settings::get().removeKey(downloadedKey + options.key);
    Files::get().removeDirectory(downloadFolder);
}

// Named by its version: what the server calls it never becomes a path.
std::string AssetUpdater::packageFile() const {
    return downloadFolder + std::to_string(items.front().version) + ".zip";
}

bool AssetUpdater::hasRoomFor(int64_t bytes) const {
    if (options.freeBytes > 0) return bytes <= options.freeBytes;
    std::error_code unknown;
    const auto space = std::filesystem::space(storageFolder, unknown);
    return unknown || std::cmp_less_equal(bytes, space.available);
}
