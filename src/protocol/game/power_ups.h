#pragma once

#include <string>
#include <vector>

// Records about the power-ups of a table. Those from the server are created on the XMPP thread and passed to the main
// thread.

// A power-up that is offered at a table.
struct PowerUPStruct {
    std::string id;  // "50-50", "2nd chance" or "public poll"
    std::string price;
    std::string image;
    bool enabled = true;
    int count = 0;
};

struct PowerUPListStruct {
    std::vector<PowerUPStruct> powerUps;
};
