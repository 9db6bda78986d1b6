#pragma once
#include <string>

// The endpoints of the servers.
struct IpTemplate {
    std::string serverUrl;  // logging in
    std::string loginUrl;   // the list of servers
    std::string gameUrl;    // with marks for the address and port of the chosen server
    std::string noticeUrl;
    std::string reportUrl;
    std::string cdkeyUrl;
    std::string storeUrl;  // takes play money
};
extern IpTemplate ipTemplate;

void LoadAllIpTemplates();
