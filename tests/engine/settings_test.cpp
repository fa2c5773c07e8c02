/*
 * Checks that settings and protected values survive a restart, a failed save, a damaged file and
 * the end of the program. Most tests write through the shared objects in a fresh data folder, then
 * open a second object on the same file, which plays the part of the restarted program. Settings
 * reach the file by flush(), by a frame step or at exit. Several tests make the file system fail
 * on purpose and then check both the log and what is left on disk.
 */
#include "engine/device/settings.h"

#include "engine/core/main_thread.h"
#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "engine/device/protected_store.h"
#include "engine/scene/test_stage.h"
#include "fresh_data_folder.h"
#include "support/full_disk.h"

#include <sys/resource.h>
#include <sys/stat.h>

#include <limits>
#include <thread>

namespace {

using engine::Settings;

TEST(Settings, SaveKeysAndValuesWithAnyCharacters) {
    const FreshDataFolder folder;
    // Keys and values hold the characters that a text format could confuse with its own. If
    // "100%41+1" were decoded without having been encoded, %41 would turn into the letter A. The
    // last text gets its length of 3 explicitly, because a plain literal would end at the zero
    // byte.
    const std::string texts[] = {"",       "two words", "a=b&c=d", "\"quoted\" 'text'",   "line\nbreak\r", "100%41+1",
                                 "नमस्ते ✓", "\xff\xfe",  "%",       std::string("a\0b", 3)};
    for (const auto& text : texts) engine::settings().setText(text, text + "!");
    engine::settings().flush();

    const Settings restarted(folder.path() + "/settings");
    for (const auto& text : texts) EXPECT_EQ(restarted.getText(text, "missing"), text + "!");
}

TEST(Settings, ReturnExactNumbersAndTheDefaultForInvalidValues) {
    const FreshDataFolder folder;
    auto& settings = engine::settings();
    settings.setDouble("seconds", 1'700'000'000.0);
    settings.setDouble("third", 1.0 / 3);
    settings.setInt("least", std::numeric_limits<int>::min());
    settings.setBool("off", false);
    // 99999999999 is greater than 2147483647, the largest int, so getInt() must return the default
    // instead of a cut value. "12 coins" must not be read as 12 either.
    settings.setText("big", "99999999999");
    settings.setText("mixed", "12 coins");

    EXPECT_EQ(settings.getDouble("seconds"), 1'700'000'000.0);
    EXPECT_EQ(settings.getDouble("third"), 1.0 / 3);
    EXPECT_EQ(settings.getInt("least"), std::numeric_limits<int>::min());
    EXPECT_FALSE(settings.getBool("off", true));
    EXPECT_EQ(settings.getInt("big", 7), 7);
    EXPECT_EQ(settings.getInt("mixed", 7), 7);
    EXPECT_TRUE(settings.getBool("mixed", true));
    EXPECT_TRUE(settings.getBool("missing", true));
    EXPECT_EQ(settings.getInt("missing"), 0);
}

TEST(Settings, AreSavedByTheNextFrameStepWithoutAFlush) {
    const FreshDataFolder folder;
    engine::TestStage stage;
    engine::performOnMainThread([] { engine::settings().setInt("coins", 5); });
    stage.step();
    // There was no flush(), so one step has to be enough to bring the change into the file.
    EXPECT_EQ(Settings(folder.path() + "/settings").getInt("coins"), 5);
}

TEST(Settings, CanBeChangedAndSavedOnSeveralThreads) {
    const FreshDataFolder folder;
    std::vector<std::jthread> threads;
    for (int thread = 0; thread < 4; ++thread) {
        threads.emplace_back([thread] {
            for (int i = 0; i < 20; ++i) {
                engine::settings().setInt("key " + std::to_string(thread), i);
                engine::settings().flush();
            }
        });
    }
    // Destroying a jthread joins it, so all writers have finished before the file is read.
    threads.clear();
    const Settings restarted(folder.path() + "/settings");
    // Each thread writes its own key and ends with 19. A save that overwrote another thread's
    // newer data with an older state could show up here as a smaller number or a missing key.
    for (int thread = 0; thread < 4; ++thread) EXPECT_EQ(restarted.getInt("key " + std::to_string(thread)), 19);
}

TEST(Settings, KeepTheOldFileWhenSavingFails) {
    const FreshDataFolder folder;
    engine::settings().setInt("coins", 5);
    engine::settings().flush();
    // A folder now has the name of the file that is written while saving, so opening that file
    // fails. With something inside, the folder cannot be removed like an empty one.
    std::filesystem::create_directories(folder.path() + "/settings.new/in the way");

    const engine::LogRecorder log;
    engine::settings().setInt("coins", 6);
    engine::settings().flush();
    EXPECT_TRUE(log.contains("cannot write"));
    // The failed save does not undo the change in memory, and the file keeps its former content.
    EXPECT_EQ(engine::settings().getInt("coins"), 6);
    EXPECT_EQ(Settings(folder.path() + "/settings").getInt("coins"), 5);
}

TEST(ProtectedStore, SavesAgainAfterTheDiskWasFull) {
    const FreshDataFolder folder;
    engine::TestStage stage;
    const engine::LogRecorder log;
    {
        const FullDisk disk(0);
        engine::protectedStore().set("pass", "s3cret");
        stage.step();
    }
    // The failure is reported once. The step below comes after the disk has space again and has to
    // repeat the save without another set().
    EXPECT_EQ(log.lines().size(), 1u);
    stage.step();
    EXPECT_EQ(engine::ProtectedStore(folder.path() + "/protected").get("pass"), "s3cret");
}

TEST(ProtectedStore, DoesNotOverwriteAFileThatItCouldNotRead) {
    const FreshDataFolder folder;
    const auto file = folder.path() + "/protected";
    engine::protectedStore().set("pass", "s3cret");

    rlimit files;
    ASSERT_EQ(getrlimit(RLIMIT_NOFILE, &files), 0);
    // With a soft limit of 0 the process can open no further file, so the store meets a file that
    // exists but cannot be read. The hard limit stays as it was, which allows the old limit to be
    // restored.
    const rlimit none{0, files.rlim_max};
    const engine::LogRecorder log;
    setrlimit(RLIMIT_NOFILE, &none);
    engine::ProtectedStore unread(file);
    setrlimit(RLIMIT_NOFILE, &files);
    EXPECT_TRUE(log.contains("cannot read"));
    // The store does not know the old content, so writing now would replace the saved value with
    // incomplete data.
    unread.set("pass", "another");
    EXPECT_EQ(engine::ProtectedStore(file).get("pass"), "s3cret");
}

TEST(ProtectedStore, IgnoresAnIncompleteLastLine) {
    const FreshDataFolder folder;
    const auto file = folder.path() + "/protected";
    // The last line has no line break, so its value may have been cut short. It is dropped, as
    // half a password would be worse than none, while the complete line before it is kept.
    ASSERT_TRUE(engine::writeFile(file, "GuestId=0123456789abcdef\npass=s3cr"));
    const engine::LogRecorder log;
    engine::ProtectedStore cut(file);
    EXPECT_EQ(cut.get("GuestId"), "0123456789abcdef");
    EXPECT_EQ(cut.get("pass"), "");
    EXPECT_TRUE(log.contains("incomplete last line"));

    ASSERT_TRUE(engine::writeFile(file, "GuestId=01234567"));
    // Opening again discards the values read before: the GuestId from the first file must not
    // remain when the new file has no complete line.
    cut.open(file);
    EXPECT_EQ(cut.get("GuestId"), "");
}

TEST(ProtectedStore, SavesSecretsInAFileThatOnlyTheUserCanRead) {
    const FreshDataFolder folder;
    const auto file = folder.path() + "/protected";
    engine::protectedStore().set("pass", "s3cret");
    engine::protectedStore().set("user", "guest");
    // An empty value removes the entry, so that not even its name remains in the file.
    engine::protectedStore().set("user", "");

    const engine::ProtectedStore restarted(file);
    EXPECT_EQ(restarted.get("pass"), "s3cret");
    EXPECT_EQ(restarted.get("user"), "");
    EXPECT_EQ(engine::readFile(file).find("user"), std::string::npos);
    struct stat status {};
    ASSERT_EQ(stat(file.c_str(), &status), 0);
    // The mask keeps the permission bits, and 0600 lets the owner read and write and gives nobody
    // else access.
    EXPECT_EQ(status.st_mode & 0777, 0600U);
}

TEST(Settings, AreSavedAtProgramExitInTheFolderFromTheEnvironmentVariable) {
    // Starts a new process, in which nothing has been initialized yet.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The new process names the folder after its parent and the test names it after itself, so
    // both get the same path without passing it on.
    const auto folderOf = [](pid_t test) { return testing::TempDir() + "quiz-data-" + std::to_string(test); };
    const auto program = [&] {
        const auto folder = folderOf(getppid());
        // Has to come before the first use of the folder, which is the call in the next line.
        setenv(engine::kDataFolderVariable, folder.c_str(), 1);
        if (engine::writableFolder() != folder + "/files/") std::exit(1);
        if (!std::filesystem::is_directory(engine::writableFolder())) std::exit(2);
        // Neither flush() nor a step follows, so the value can reach the file only during
        // std::exit().
        engine::settings().setText("last words", "never flushed");
        std::exit(0);
    };
    EXPECT_EXIT(program(), testing::ExitedWithCode(0), "");
    const auto folder = folderOf(getpid());
    EXPECT_EQ(Settings(folder + "/settings").getText("last words"), "never flushed");
    std::filesystem::remove_all(folder);
}

}  // namespace
