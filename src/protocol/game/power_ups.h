#pragma once

#include <string>
#include <vector>

// The power-ups of a table. Plain records: read on the XMPP thread, then owned by whoever gets them on the main thread.

// A power-up on offer at a table.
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
