#pragma once

#include "engine/device/data_folder.h"
#include "engine/device/settings.h"

#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <string>

// Creates an empty data folder for one test and deletes it at the end. Construct it before anything that uses the data
// folder.
class FreshDataFolder {
public:
    FreshDataFolder() : path_(testing::TempDir() + "quiz.XXXXXX") {
        if (!mkdtemp(path_.data())) std::abort();
        engine::setDataFolder(path_);
    }

    ~FreshDataFolder() {
        engine::settings().flush();
        std::filesystem::remove_all(path_);
    }

    FreshDataFolder(const FreshDataFolder&) = delete;
    FreshDataFolder& operator=(const FreshDataFolder&) = delete;

    const std::string& path() const { return path_; }

private:
    std::string path_;
};
