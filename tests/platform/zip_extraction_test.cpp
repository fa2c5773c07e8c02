/*
 * Checks the extraction of zip archives against a real data folder. A test builds pack.zip in that
 * folder, and extract() unpacks it on a second thread and then runs the posted callback with one
 * step. The result becomes a text such as "yes a.png". The archive lies beside its extracted
 * files, so file counts include it. The damage tests change bytes of a valid archive and write it
 * back under the same name.
 */
#include "platform/files/zip_extraction.h"

#include <gtest/gtest.h>

#include <optional>
#include <thread>

#include "support/zip_archive.h"
#include "world.h"

namespace {

class ZipTest : public testing::Test {
protected:
    std::string makeArchive(const std::vector<ZipEntry>& entries, int method = 0) {
        const std::string path = world_.path("pack.zip");
        writeZip(path, entries, method);
        return path;
    }

    // Extracts the archive. Returns "yes" or "no" for its success, and the root path relative to the writable folder.
    std::string extract(const std::string& path) {
        std::optional<std::string> outcome;
        std::thread([&] {
            quobi::extractZip(path, [&](bool success, const std::string& root) {
                const std::string folder = engine::writableFolder();
                // For several files the root is the folder without its final slash, which does not
                // start with the folder path and so stays a full path. A single file gives its
                // name alone.
                outcome = (success ? "yes " : "no ") + (root.starts_with(folder) ? root.substr(folder.size()) : root);
            });
        }).join();
        // join() has ended the thread, so outcome can be read here without a lock. It must still
        // be empty, because the callback waits for step().
        EXPECT_FALSE(outcome) << "the callback ran outside the main thread";
        world_.step();
        return outcome.value_or("no result");
    }

    World world_;
};

TEST_F(ZipTest, ExtractsAllFilesDirectlyIntoTheWritableFolder) {
    const std::string big(50000, 'b');
    const auto pack = makeArchive({{"pack/", ""}, {"pack/a.png", "a"}, {"pack/img/b.png", big}, {"c.png", ""}});
    const std::string folder = engine::writableFolder();
    EXPECT_EQ(extract(pack), "yes " + folder.substr(0, folder.size() - 1));
    EXPECT_EQ(world_.content("a.png"), "a");
    EXPECT_EQ(world_.content("b.png"), big);
    EXPECT_TRUE(engine::fileExists(world_.path("c.png")));
    EXPECT_EQ(world_.fileCount(), 4u);

    EXPECT_EQ(extract(makeArchive({{"x/a.png", "new"}, {"y/a.png", "newer"}})), "yes a.png");
    EXPECT_EQ(world_.content("a.png"), "newer");
    EXPECT_EQ(extract(makeArchive({})), "yes ");
    // An empty callback is allowed. The file is checked without a step, so the extraction must be
    // complete when the call returns.
    quobi::extractZip(makeArchive({{"quiet.png", ""}}), {});
    EXPECT_TRUE(engine::fileExists(world_.path("quiet.png")));
}

TEST_F(ZipTest, StopsExtractingAtUnsafeFileNamesAndNamesOfGameFiles) {
    world_.put("webcache.data", "records");
    EXPECT_EQ(extract(makeArchive({{"../../out.png", "x"}})), "yes out.png");
    EXPECT_EQ(world_.content("out.png"), "x") << "only the base name is used";
    for (const char* name : {"..", "a/..", "", "x/webcache.data", "PurchaseDb-journal", "0123.qbimg", "2024.log.txt"}) {
        const auto outcome = extract(makeArchive({{"pack/", ""}, {name, "evil"}, {"later.png", ""}}));
        EXPECT_TRUE(outcome.starts_with("no ")) << name;
    }
    EXPECT_EQ(world_.content("webcache.data"), "records");
    EXPECT_FALSE(engine::fileExists(world_.path("later.png")));

    EXPECT_EQ(extract(makeArchive({{"ok.png", ""}, {std::string(512, 'n'), ""}})), "no ok.png");
}

TEST_F(ZipTest, DamagedArchiveFailsButKeepsTheFilesBeforeTheDamage) {
    const auto pack = makeArchive({{"first.png", "whole"}, {"second.png", "to be damaged"}});
    std::string bytes = engine::readFile(pack);
    // Stored entries are not compressed, so the text can be found in the archive. One changed byte
    // breaks its checksum.
    bytes[bytes.find("damaged")] = 'D';
    world_.put("pack.zip", bytes);
    EXPECT_EQ(extract(pack), "no first.png");
    EXPECT_EQ(world_.content("first.png"), "whole");

    EXPECT_FALSE(engine::fileExists(world_.path("second.png")));

    // The second text has the signature of an end record but only 8 of the record's 22 bytes. The
    // third is long enough, but its fields are plain text.
    for (const char* junk : {"no archive at all", "PK\5\6junk", "PK\5\6 and more junk than a record holds"}) {
        world_.put("pack.zip", junk);
        EXPECT_EQ(extract(pack), "no ") << junk;
    }
    EXPECT_EQ(extract(world_.path("missing.zip")), "no ");
}

TEST_F(ZipTest, DetectsEveryFlippedBitThatChangesTheContent) {
    std::string content;
    for (int i = 0; i < 60; ++i) content += std::to_string(i * i) + " squared ";
    const std::string whole = engine::readFile(makeArchive({{"a.txt", content}}, Z_DEFLATED));
    ASSERT_EQ(extract(world_.path("pack.zip")), "yes a.txt");
    for (std::size_t bit = 0; bit < whole.size() * 8; ++bit) {
        std::string damaged = whole;
        // Bit 13, for example, is in byte 1 with the mask 1 << 5 = 32.
        damaged[bit / 8] ^= static_cast<char>(1 << bit % 8);
        world_.put("pack.zip", damaged);
        const std::string outcome = extract(world_.path("pack.zip"));
        // A flipped bit may change just the file name, so success is allowed, but the file under
        // the reported name must have the whole content.
        if (outcome.starts_with("yes ")) {
            ASSERT_EQ(world_.content(outcome.substr(4)), content) << "bit " << bit;
        }
        ASSERT_EQ(world_.content("a.txt"), content) << "the file of the valid archive must stay, bit " << bit;
    }
}

TEST_F(ZipTest, RejectsAnArchiveThatDeclaresAWrongNumberOfEntries) {
    const std::string whole = engine::readFile(makeArchive({{"a.png", "a"}, {"b.png", "b"}, {"c.png", "c"}}));
    const std::size_t end = whole.rfind("PK\5\6");
    // The numbers are 16-bit with the low byte first, so setting the low byte is enough for these
    // counts.
    for (const int count : {0, 1, 2, 3, 4}) {
        std::string bytes = whole;
        // The number of entries on this disk, and the total number.
        bytes[end + 8] = bytes[end + 10] = static_cast<char>(count);
        world_.put("pack.zip", bytes);
        EXPECT_EQ(extract(world_.path("pack.zip")).starts_with("yes "), count == 3) << count;
    }
}

TEST_F(ZipTest, DoesNotWriteFilesThatAreTooLargeOrCannotBeUnpacked) {
    std::string bytes = engine::readFile(makeArchive({{"packed.png", "still packed"}}));
    bytes[8] = bytes[bytes.find("PK\1\2") + 10] = Z_BZIP2ED;  // the compression method, in both headers
    world_.put("pack.zip", bytes);
    EXPECT_EQ(extract(world_.path("pack.zip")), "no packed.png");
    EXPECT_EQ(world_.fileCount(), 1u);

    // The second file alone is within the size limit, but both files together exceed it.
    const std::vector<ZipEntry> entries = {{"first.png", "1"}, {"huge.png", std::string(256 << 20, '\0')}};
    // 256 << 20 is 268,435,456 bytes, and the one byte of first.png brings the total to
    // 268,435,457. Zeros deflate well, so the archive stays small.
    EXPECT_EQ(extract(makeArchive(entries, Z_DEFLATED)), "no first.png");
    EXPECT_FALSE(engine::fileExists(world_.path("huge.png")));
}

}  // namespace
