#pragma once

#include <deque>
#include <memory>
#include <string>

#include "base/object.h"
#include "net/StringPick.h"

namespace engine {
struct HttpResponse;
}

// Asks the update server what is newer than the game's files, and brings its packages, one after the other, into a
// folder that is searched before those files. A package counts once it is fetched, checked and unpacked whole. Slow
// work is done in the background; everything else, and each call of the delegate, on the main thread.
class AssetUpdater {
 public:
    enum class Status { checking = -99, failed = -3, noAddress = -2, outdated = -1, current = 0, packages = 1 };
    enum class Error { cantWrite = 0, network = 1, cantUnpack = 2, nothingNew = 3, noRoom = 4, wrongDigest = 5 };

    struct Delegate : base::Interface {
        virtual void onError(Error) = 0;
        virtual void onProgress(int percent, double total, double done) = 0;  // below 0: the size is unknown
        virtual void onSuccess() = 0;                                         // after the last package
        virtual void onDownload(base::Str name, base::Str version, double size) = 0;
        virtual void onUncompress(base::Str name) = 0;
    };

    struct Options {
        std::string url;
        std::string key;  // tells the stored versions of several games apart
        std::string serverSelection = "0";
        int timeoutSeconds = 30;
        int64_t freeBytes = 0;  // as the host tells them; 0: the file system is asked
        std::string sdCardPath;
    };

    AssetUpdater(Options options, Delegate& delegate);
    AssetUpdater(const AssetUpdater&) = delete;

    // Settles which version the files have, and puts the packages to use. A game that came with files as new as its
    // packages drops the packages.
    void checkForResVersion(const std::string& carried);
    void checkUpdate();  // the status tells the outcome
    void update();       // works through the packages; after an error, goes on with the one that failed

    Status getStatus() const { return status; }
    const std::string& getVersion() const { return version; }
    const std::string& getNewestVersion() const { return newestVersion; }

    // Whether any updater waits for work in the background; for those who wait until all is quiet.
    static bool isBusy() { return outstanding > 0; }

 private:
    void takeReply(const engine::HttpResponse&);
    void fetch();
    void tellProgress(int64_t done, int64_t total);
    void verify();
    void unpack();
    void finishPackage();
    void discardPackage();
    void fail(Error, const std::string& why);

    void storeVersion(const std::string& version);
    bool hasRoomFor(int64_t bytes) const;
    std::string packageFile() const;

    // Counts as outstanding until it is called, and does nothing when the updater is gone by then.
    auto awaited(auto act);

    static inline int outstanding = 0;

    const Options options;
    Delegate& delegate;
    const std::string storageFolder;
    const std::string downloadFolder;
    const std::shared_ptr<bool> alive = std::make_shared<bool>();

    Status status = Status::checking;
    std::string version;
    std::string newestVersion;
    std::deque<UpdateItem> items;  // the first is in work
    int percent = 0;
};
