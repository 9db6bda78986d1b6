#pragma once

#include <httplib.h>

#include <memory>

// The HTTP library's server for whoever comes: many at once, none of whom can keep the others waiting. A request has to
// arrive in a few seconds and may only be so long. When too many lines are open, the oldest that still owes its request
// is hung up.
class HttpDoor : public httplib::Server {
 public:
    HttpDoor();
    ~HttpDoor() override;

    int bind(const char* address, int wish);  // the port, or -1; a wish of 0 is any free one

 private:
    class Line;
    class Lines;

    bool process_and_close_socket(int socket) override;

    const std::shared_ptr<Lines> lines;
};
