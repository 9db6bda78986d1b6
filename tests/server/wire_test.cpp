// What comes in and goes out, without a town behind it.
#include "wire.h"

#include <gmock/gmock.h>
#include <httplib.h>
#include <netinet/in.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include "HttpDoor.h"
#include "wire/packing.h"

TEST(Wire, EachReplyCanBeUnpackedByTheGame) {
    for (const size_t size : {1, 100, 10'000, 100'000}) {
        const Json reply = {{"op", 245}, {"content", std::string(size, 'x')}};
        std::string text;
        ASSERT_TRUE(unpackText(server::packReply(reply).substr(packedHeaderSize), text)) << size;
        EXPECT_EQ(Json::parse(text), reply);
    }
}

TEST(Wire, ACrowdOfSilentLinesKeepsNobodyOut) {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    const auto echo = [](const std::string&, const std::string& body, const HttpDoor::Header&) { return body; };
    HttpDoor door(echo, nullptr);
    const int port = door.bind("127.0.0.1", 0);
    door.start();
    const sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    std::vector<int> crowd(1100);
    for (int& line : crowd) {
        line = socket(AF_INET, SOCK_STREAM, 0);
        ASSERT_EQ(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    }
    const auto answer = httplib::Client("127.0.0.1", port).Post("/", "Is anybody there?", "text/plain");
    EXPECT_TRUE(answer && answer->body == "Is anybody there?");
    for (const int line : crowd) close(line);
}
