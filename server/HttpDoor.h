#pragma once

#include <microhttpd.h>

#include <chrono>
#include <functional>
#include <list>
#include <string>

#include "Clerks.h"

// An HTTP server for whoever comes: many at once, none of whom can keep the others waiting. One thread hears all lines,
// clerks make the answers. A line carries one request, which may only be so long. When too many are open, the one that
// has kept us waiting longest is hung up.
class HttpDoor {
 public:
    using Header = std::function<std::string(const char* name)>;  // empty when it is missing
    using Post = std::function<std::string(const std::string& path, const std::string& body, const Header& header)>;
    using Get = std::function<std::string(const std::string& path)>;  // the file that answers; empty: there is none

    HttpDoor(Post post, Get get) : post(std::move(post)), get(std::move(get)) {}
    ~HttpDoor() { stop(); }

    int bind(const char* address, int wish);  // the port, or -1; a wish of 0 is any free one
    void start();
    void stop();  // as soon as the answers in the making are done

 private:
    struct Line {
        const int socket;
        const std::chrono::steady_clock::time_point began = std::chrono::steady_clock::now();
        std::string text;       // what it says, then what it is told
        bool isWhole = false;   // has said all
        unsigned status = 0;    // of our answer, once there is one
        bool isAwaited = true;  // has yet to ask, or to take its answer
    };

    static void notice(void* self, MHD_Connection* connection, void** line, MHD_ConnectionNotificationCode what);
    static MHD_Result hear(void* self, MHD_Connection* connection, const char* path, const char* method, const char*,
                           const char* piece, size_t* size, void** isBegun);
    void answer(MHD_Connection* connection, const std::string& path, Line& line) const;
    void makeRoom();

    const Post post;
    const Get get;
    int listener = -1;
    MHD_Daemon* daemon = nullptr;
    std::list<Line> lines;  // the oldest first
    Clerks clerks;
};
