/*
 * Makes random text ids and forwards functions to the engine's main thread.
 */
#include "session/spare/main_app_extras.h"

#include <cstdio>

#include "engine/core/main_thread.h"
#include "engine/core/random.h"

std::string GetRandomID() {
    std::string id;
    for (int run = 0; run < 8; ++run) {
        char digits[5];
        // At most 9998, which is 270e, so four digits and the terminator fill the buffer exactly.
        std::snprintf(digits, sizeof digits, "%04x", engine::randomInt(0, 9998));
        id += digits;
        // Hyphens after runs 1 to 4 give groups of 8, 4, 4, 4 and 12 digits.
        if (run >= 1 && run <= 4) id += '-';
    }
    return id;
}

void runOnMainThread(const std::function<void()>& function) { engine::performOnMainThread(function); }
