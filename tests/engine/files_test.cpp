/*
 * Checks how files are found, read and written, and how property lists are parsed, mostly through
 * edge cases. The file tests use real folders on disk, while the parser is mainly given text
 * directly. Failures are expected as false, empty text or empty values, so no test waits for an
 * exception.
 */
#include "engine/device/files.h"

#include "engine/pictures/property_list.h"
#include "fresh_data_folder.h"

namespace {

using engine::parsePropertyList;

TEST(Files, RelativePathsReferToTheAssetsFolder) {
    const FreshDataFolder folder;
    const auto shipped = folder.path() + "/shipped";
    std::filesystem::create_directories(shipped + "/sounds");
    engine::setAssetsFolder(shipped);
    // The length is explicit because a plain C string would end at the first zero byte. The other
    // bytes would reveal a conversion of line ends or text encoding.
    const std::string bytes("\0\r\n\xff", 4);
    const auto saved = engine::writableFolder() + "tap";
    ASSERT_TRUE(engine::writeFile(shipped + "/sounds/tap.mp3", bytes));
    ASSERT_TRUE(engine::writeFile(saved, "longer than before"));
    // The shorter text must replace the whole file. Overwriting only its beginning would leave
    // "savedr than before".
    ASSERT_TRUE(engine::writeFile(saved, "saved"));

    EXPECT_EQ(engine::fullPath("sounds/tap.mp3"), shipped + "/sounds/tap.mp3");
    EXPECT_EQ(engine::readFile("sounds/tap.mp3"), bytes);
    EXPECT_EQ(engine::readFile(saved), "saved");
    // "sounds" exists but is a folder, so it must not count as a file.
    for (const char* missing : {"", "sounds", "sounds/none.mp3", "/none"}) {
        EXPECT_EQ(engine::fullPath(missing), "") << missing;
        EXPECT_FALSE(engine::fileExists(missing)) << missing;
        EXPECT_EQ(engine::readFile(missing), "") << missing;
    }
}

TEST(Files, WriteFileReportsFailures) {
    // /dev/full can be opened, but writing to it fails for lack of space. Success therefore must
    // not be reported before the bytes have been flushed.
    EXPECT_FALSE(engine::writeFile("/dev/full", "no room for this"));
    EXPECT_FALSE(engine::writeFile("/no/such/folder/file", ""));
    EXPECT_FALSE(engine::writeFile("tap.mp3", "shipped files stay as they are"));
}

TEST(PropertyList, ReadsAllValueTypesAndReturnsDefaultsForMissingKeys) {
    const auto root = parsePropertyList(R"(<?xml version="1.0" encoding="UTF-8"?>
        <plist version="1.0"><dict>
            <key>frames</key><dict>
                <key>cloud &amp; sun.png</key><dict><key>width</key><integer>39</integer><key>scale</key><real>-0.5</real></dict>
            </dict>
            <key>names</key><array><string>Ace &lt;1&gt;</string><string/></array>
        </dict></plist>)");
    const auto& frame = root["frames"]["cloud & sun.png"];
    EXPECT_EQ(frame["width"].number(), 39);
    EXPECT_EQ(frame["scale"].number(), -0.5);
    ASSERT_EQ(root["names"].list().size(), 2U);
    EXPECT_EQ(root["names"].list()[0].text(), "Ace <1>");
    EXPECT_EQ(root["names"].list()[1].text(), "");
    // A missing key gives a value that can be indexed again, so a chain of lookups needs no checks
    // in between.
    EXPECT_EQ(root["frames"]["none"]["width"].number(), 0);
    EXPECT_EQ(frame["width"].text(), "");
}

TEST(PropertyList, IsEmptyWhenTheFileIsInvalid) {
    std::string deep = "<plist>";
    // A parser that recurses without a depth limit would run out of stack here.
    for (int i = 0; i < 100'000; ++i) deep += "<array>";
    const std::string lists[] = {
        "",
        "no xml",
        "<plist><dict><key>a</key><string>cut off",
        "<plist><dict><string>value without a key</string></dict></plist>",
        "<plist><dict><key>a</key><integer>12 apples</integer></dict></plist>",
        "<plist><key>outside</key></plist>",
        deep,
    };
    for (const auto& list : lists) {
        const auto root = parsePropertyList(list);
        EXPECT_TRUE(root.dictionary().empty() && root.list().empty()) << list.substr(0, 80);
    }
    EXPECT_TRUE(engine::readPropertyList("/none.plist").dictionary().empty());
}

}  // namespace
