/*
 * Gives a platform test a data folder and short helpers for the files in it. The folder member is
 * built before the constructor body sets the assets folder. Posted functions wait until step()
 * runs them, and stepUntil() uses step() for its frames.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <string>

#include "engine/core/main_thread.h"
#include "engine/device/files.h"
#include "fresh_data_folder.h"
#include "support/step_until.h"

// A device with an empty data folder. The test runs each frame step itself.
class World {
public:
    World() { engine::setAssetsFolder(TEST_DATA "/../../assets"); }

    static void step() {
        for (auto& function : engine::takePostedFunctions()) function->run();
    }

    static bool stepUntil(const std::function<bool()>& condition) { return ::stepUntil(condition, step); }

    static std::string path(const std::string& name) { return engine::writableFolder() + name; }
    static std::string content(const std::string& name) { return engine::readFile(path(name)); }
    static void put(const std::string& name, const std::string& bytes) {
        // The temporary stream closes at the end of this statement, so the bytes are written
        // before the function returns.
        std::ofstream(path(name), std::ios::binary) << bytes;
    }
    static std::size_t fileCount() {
        const std::filesystem::directory_iterator files(engine::writableFolder());
        return std::distance(begin(files), end(files));
    }

private:
    FreshDataFolder folder_;
};
