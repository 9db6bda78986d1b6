/*
 * Sends HTTP requests through libcurl from one background thread and brings the answers back to
 * the main thread. send() and download() fill a Transfer and put it into Inner::waiting; the
 * thread takes it from there, prepares its handle, drives it with the multi interface and calls
 * finish() when libcurl is done. answer() then posts it to the main thread, where the callback
 * runs unless the shared dropped flag is set. A mutex guards the queue, while the count of
 * outstanding requests belongs to the main thread. perform() uses the same Transfer but blocks its
 * caller and bypasses the queue.
 */
#include "engine/system/net.h"

#include <curl/curl.h>

#include <cstdio>
#include <cstdlib>
#include <deque>
#include <map>
#include <thread>

#include "base/files.h"
#include "base/log.h"
#include "base/scheduler.h"

namespace engine {
namespace {

constexpr const char* thisComputer = "127.0.0.1";
constexpr int defaultConnectSeconds = 30;
constexpr int defaultTotalSeconds = 60;
constexpr long slowestBytesPerSecond = 1;
constexpr long slowestForSeconds = 10;
constexpr size_t longestBody = 8 << 20;  // that is kept in memory

using Progress = Fn<int64_t, int64_t>;

// The static keeps libcurl's global start to one time, however often an Inner is made after a
// shutDown().
CURLM* openLibrary() {
    static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT);
    return once == CURLE_OK ? curl_multi_init() : nullptr;
}

// One request on its way: what libcurl needs for as long as it runs. The callbacks may hold counted objects, so they
// are only copied, called and dropped on the main thread.
struct Transfer {
    HttpRequest request;
    HttpResponse response;
    HttpClient::Done done;

    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    curl_slist* whereTo = nullptr;
    char problem[CURL_ERROR_SIZE] = "";

    std::string toFile;  // "": the body is kept in memory
    std::FILE* file = nullptr;
    std::shared_ptr<const Progress> progress;
    std::shared_ptr<const std::atomic<bool>> dropped;
    // The last step that tellProgress() passed on; real steps begin at 0, so -1 lets the first one
    // through.
    int64_t reported = -1;

    explicit Transfer(HttpRequest asked) : request(std::move(asked)) {}
    Transfer(const Transfer&) = delete;
    // A file still open here means that finish() never ran, so the part is thrown away. The lists
    // go after the handle, which refers to them.
    ~Transfer() {
        if (file) {
            std::fclose(file);
            std::remove(partFile().c_str());
        }
        if (easy) curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
        curl_slist_free_all(whereTo);
    }

    std::string partFile() const { return toFile + ".part"; }
    void prepare(bool followRedirects);
    void goToOwnServer();
    void finish(CURLcode);
};

// The user's proxies are for other computers: this one is asked directly.
std::string hostsWithoutProxy() {
    const char* more = std::getenv("no_proxy");
    if (!more) more = std::getenv("NO_PROXY");
    return std::string(thisComputer) + ",localhost," + (more ? more : "");
}

int tellProgress(void* transfer, curl_off_t total, curl_off_t done, curl_off_t, curl_off_t);

// libcurl takes a return value other than size * count as a failure to write, and finish() then
// reports an error. Its size is always 1, so the items that fwrite counts are bytes.
size_t takeBody(char* data, size_t size, size_t count, void* transfer) {
    auto* to = static_cast<Transfer*>(transfer);
    if (to->file) return std::fwrite(data, size, count, to->file);
    if (to->response.body.size() + size * count > longestBody) return 0;  // which ends the transfer
    to->response.body.append(data, size * count);
    return size * count;
}

// Connected, but nothing is said yet.
int leaveStranger(void*, char* address, char*, int port, int) {
    const bool isStranger = std::string_view(address) == thisComputer && port != findOwnServer().httpPort;
    return isStranger ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
}

void Transfer::goToOwnServer() {
    const OwnServer server = findOwnServer();
    const std::string anyPort = std::string(thisComputer) + "::" + thisComputer + ":";
    if (server.httpPort != 0) whereTo = curl_slist_append(nullptr, (anyPort + std::to_string(server.httpPort)).c_str());
    if (request.url.find(std::string("//") + thisComputer + ":") != std::string::npos)
        request.headers.push_back(server.header);
    curl_easy_setopt(easy, CURLOPT_CONNECT_TO, whereTo);
    curl_easy_setopt(easy, CURLOPT_PREREQFUNCTION, leaveStranger);
}

// libcurl copies the string options, but not the POST body, the error buffer or the lists, so
// these stay in the Transfer until the handle is gone.
void Transfer::prepare(bool followRedirects) {
    easy = curl_easy_init();
    curl_easy_setopt(easy, CURLOPT_PRIVATE, this);
    curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_NOPROXY, hostsWithoutProxy().c_str());
    // Comes before the header list is built below, because it adds to request.headers.
    if (findOwnServer) goToOwnServer();
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, problem);
    // Timeouts must work without signals, which would hit the whole process and not just this
    // thread.
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, takeBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, followRedirects ? 1L : 0L);
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, long{request.connectSeconds});
    curl_easy_setopt(easy, CURLOPT_TIMEOUT, long{request.totalSeconds});
    curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, slowestBytesPerSecond);
    // Works together with the limit above: less than 1 byte a second for 10 seconds ends the
    // transfer. Downloads and perform() need it, because their total limit may be 0, which means
    // none.
    if (followRedirects) curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, slowestForSeconds);

    if (request.method == "POST") {
        // The size is given because the body may contain zero bytes, at which libcurl would
        // otherwise end it.
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
    } else if (request.method != "GET") {
        curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
    }
    if (progress) {
        curl_easy_setopt(easy, CURLOPT_XFERINFOFUNCTION, tellProgress);
        curl_easy_setopt(easy, CURLOPT_XFERINFODATA, this);
        curl_easy_setopt(easy, CURLOPT_NOPROGRESS, 0L);
    }
    for (const std::string& header : request.headers) headers = curl_slist_append(headers, header.c_str());
    if (headers) curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);
}

// Tells each hundredth part, or each 100 kB where the size is unknown.
int tellProgress(void* client, curl_off_t total, curl_off_t done, curl_off_t, curl_off_t) {
    // With 1,250 of 5,000 bytes done the step is 25; with an unknown size 250,000 bytes give step
    // 2. A step that was told already is skipped, so the main thread isn't flooded.
    auto* transfer = static_cast<Transfer*>(client);
    const int64_t step = total > 0 ? done * 100 / total : done / 100'000;
    if (done == 0 || step == transfer->reported) return 0;
    transfer->reported = step;
    // The Progress is shared and not copied, so the objects it holds aren't touched on this
    // thread.
    runOnMainThread([progress = transfer->progress, dropped = transfer->dropped, done, total] {
        if (!*dropped) (*progress)(done, total);
    });
    return 0;
}

// Turns libcurl's result into the response. A 204 isn't ok either and gives the error "status
// 204". When the transfer itself fails, the code stays -1, even if a status had arrived.
void Transfer::finish(CURLcode result) {
    if (result == CURLE_OK) {
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &response.code);
        response.ok = response.code == 200;
        if (!response.ok) response.error = "status " + std::to_string(response.code);
    } else {
        response.error = *problem ? problem : curl_easy_strerror(result);
    }
    if (!file) return;

    // Closing writes out what is still buffered, so a full disk may show up only here. The null
    // keeps the destructor from closing the file again.
    const bool whole = !std::fclose(std::exchange(file, nullptr));
    if (response.ok && (!whole || std::rename(partFile().c_str(), toFile.c_str()))) {
        response.ok = false;
        response.error = "can't write " + toFile;
    }
    if (!response.ok) std::remove(partFile().c_str());
}

}  // namespace

// All requests run in one thread; it lives from the first request until shutDown().
struct HttpClient::Inner {
    std::mutex mutex;
    std::deque<std::unique_ptr<Transfer>> waiting;  // to be started; at the end, what was dropped
    const std::shared_ptr<std::atomic<bool>> dropped = std::make_shared<std::atomic<bool>>(false);
    int outstanding = 0;  // main thread only
    CURLM* multi = openLibrary();
    std::thread thread;

    ~Inner() { curl_multi_cleanup(multi); }

    // The wake-up ends the poll in run(), which could otherwise sleep for up to a second before
    // the request starts.
    void add(std::unique_ptr<Transfer> transfer) {
        ++outstanding;
        transfer->dropped = dropped;
        {
            std::lock_guard lock(mutex);
            waiting.push_back(std::move(transfer));
        }
        curl_multi_wakeup(multi);
    }

    // The flag is set before the wake-up, so that the loop sees it when its poll returns.
    void stop() {
        *dropped = true;
        curl_multi_wakeup(multi);
        if (thread.joinable()) thread.join();
    }

    static void answer(const std::shared_ptr<Inner>& self, std::unique_ptr<Transfer> transfer) {
        // The transfer becomes shared, because onAnswer may keep handOver and call it long after
        // this function has returned.
        runOnMainThread([self, over = std::shared_ptr<Transfer>(std::move(transfer))] {
            if (*self->dropped) return;
            // Counted off before the callback runs, so the callback doesn't find itself in
            // getOutstanding().
            --self->outstanding;
            const auto handOver = [self, over] {
                // Asked again, since shutDown() may come between the answer and a late handOver.
                if (!*self->dropped && over->done) over->done(over->response);
            };
            HttpClient::get().onAnswer ? HttpClient::get().onAnswer(over->response, handOver) : handOver();
        });
    }

    static void run(const std::shared_ptr<Inner>& self) {
        std::map<CURL*, std::unique_ptr<Transfer>> running;
        while (!*self->dropped) {
            self->startWaiting(running);
            int active = 0;
            curl_multi_perform(self->multi, &active);
            int left = 0;
            while (CURLMsg* message = curl_multi_info_read(self->multi, &left)) {
                if (message->msg != CURLMSG_DONE) continue;
                // Read first: the message is no longer valid once its handle is removed.
                const CURLcode result = message->data.result;
                auto over = running.extract(message->easy_handle);
                curl_multi_remove_handle(self->multi, over.key());
                over.mapped()->finish(result);
                answer(self, std::move(over.mapped()));
            }
            curl_multi_poll(self->multi, nullptr, 0, 1000, nullptr);
        }
        // What is unfinished goes back to the queue, so that its callbacks are destroyed with
        // Inner and not on this thread.
        std::lock_guard lock(self->mutex);
        for (auto& [easy, transfer] : running) {
            curl_multi_remove_handle(self->multi, easy);
            self->waiting.push_back(std::move(transfer));
        }
    }

    void startWaiting(std::map<CURL*, std::unique_ptr<Transfer>>& running) {
        std::lock_guard lock(mutex);
        for (std::unique_ptr<Transfer>& transfer : waiting) {
            transfer->prepare(!transfer->toFile.empty());
            curl_multi_add_handle(multi, transfer->easy);
            running.emplace(transfer->easy, std::move(transfer));
        }
        waiting.clear();
    }
};

HttpClient& HttpClient::get() {
    static HttpClient only;
    return only;
}

HttpClient::HttpClient() : readSeconds(defaultTotalSeconds) {}

HttpClient::~HttpClient() { shutDown(); }

// After a shutDown() the next request gets a new Inner, with a dropped flag and a thread of its
// own.
HttpClient::Inner& HttpClient::running() {
    if (!inner) {
        inner = std::make_shared<Inner>();
        inner->thread = std::thread([self = inner] { Inner::run(self); });
    }
    return *inner;
}

void HttpClient::setReadTimeout(int seconds) { readSeconds = seconds; }

void HttpClient::send(HttpRequest request, Done done) {
    if (request.connectSeconds <= 0) request.connectSeconds = defaultConnectSeconds;
    if (request.totalSeconds <= 0) request.totalSeconds = readSeconds;
    auto transfer = std::make_unique<Transfer>(std::move(request));
    transfer->done = std::move(done);
    running().add(std::move(transfer));
}

// totalSeconds stays 0, so a large file may take as long as it needs. The body goes to the name
// with ".part" until finish() renames it.
void HttpClient::download(Str url, Str toFile, Progress progress, Done done) {
    auto transfer = std::make_unique<Transfer>(HttpRequest{.url = url, .method = "GET"});
    transfer->request.connectSeconds = defaultConnectSeconds;
    transfer->done = std::move(done);
    if (progress) transfer->progress = std::make_shared<const Progress>(std::move(progress));
    transfer->toFile = toFile.starts_with("/") ? toFile : Files::get().getWritablePath() + toFile;
    Files::get().createDirectory(transfer->toFile.substr(0, transfer->toFile.rfind('/')));
    transfer->file = std::fopen(transfer->partFile().c_str(), "wb");
    if (!transfer->file) {
        transfer->response.error = "can't write " + transfer->toFile;
        logError("%s", transfer->response.error.c_str());
        // The failure takes the same way as other answers. The count goes up first because
        // answer() takes one off, and running() makes the inner that it needs.
        ++running().outstanding;
        Inner::answer(inner, std::move(transfer));
        return;
    }
    running().add(std::move(transfer));
}

void HttpClient::shutDown() {
    if (!inner) return;
    // Must come before the reset: the thread holds a share of Inner, so letting go of this one
    // wouldn't end it.
    inner->stop();
    inner.reset();
}

int HttpClient::getOutstanding() const { return inner ? inner->outstanding : 0; }

// Works on the calling thread without Inner, so onAnswer, getOutstanding() and shutDown() have no
// part in it.
HttpResponse HttpClient::perform(const HttpRequest& request) {
    Transfer transfer(request);
    if (transfer.request.connectSeconds <= 0) transfer.request.connectSeconds = defaultConnectSeconds;
    transfer.prepare(true);
    transfer.finish(curl_easy_perform(transfer.easy));
    return std::move(transfer.response);
}

}  // namespace engine
