#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <ctime>
#include <thread>

#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "engine/device/missing_files.h"
#include "engine/pictures/frame_animation.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/picture_opener.h"
#include "engine/pictures/textures.h"
#include "engine/scene/stage.h"
#include "fresh_data_folder.h"
#include "support/costly_pictures.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Tests pictures, sprite sheets and sprites without a window.
struct Pictures : testing::Test {
    Pictures() {
        setShippedFolder(std::string(TEST_DATA) + "/assets");
        forgetMissingFiles();
    }
    ~Pictures() override {
        for (const char* sheet : {"shapes.plist", "other.plist"}) removeSheet(sheet);
        dropUnusedTextures();
    }
    std::string save(const Image& image, const std::string& name) {
        EXPECT_TRUE(image.save(folder + name));
        return folder + name;
    }

    FreshDataFolder data;
    Stage stage;
    const std::string folder = writableFolder();
    LogRecorder log;
};

TEST_F(Pictures, AreKnownByTheirContent) {
    const Image small(3, 2, {10, 200, 30, 128});
    const std::string png = readFile(save(small, "a.png"));
    const std::string jpeg = readFile(save(small, "a.jpg"));
    std::string huge = png;
    huge[18] = 0x7f;  // the third byte of the width
    std::string secondSize = png;
    secondSize.insert(8, pngChunk("teSt", std::string("\0\0\0\3\0\0\0\2", 8)));
    std::string lengthless = jpeg;
    lengthless.insert(2, "\xff\x01");
    Image grain(90, 60);
    for (int i = 0; i < 90 * 60; ++i) grain.at(i % 90, i / 90) = {static_cast<unsigned char>(i * i), 0, 0, 255};
    const std::string photo = readFile(save(grain, "photo.jpg"));
    struct {
        const char* what;
        std::string bytes;
        bool isPicture;
    } const cases[] = {
        {"PNG", png, true},
        {"JPEG", jpeg, true},
        {"nothing", "", false},
        {"text", "<html>not found</html>", false},
        {"half a PNG", png.substr(0, png.size() / 2), false},
        {"JPEG without its end", jpeg.substr(0, jpeg.size() - 20), false},
        {"half a photo", photo.substr(0, photo.size() / 2), false},
        {"JPEG of one marker", "\xff\xd8\xff\xe0", false},
        {"PNG that says it is 32,515 pixels wide", huge, false},
        {"PNG whose first size is not its own", secondSize, false},
        {"JPEG with a marker that no length follows", lengthless, true},
        {"JPEG of 800 scans", jpegOfScans(800), false},
    };
    for (const auto& [what, bytes, isPicture] : cases) {
        const auto image = Image::decode(bytes);
        EXPECT_EQ(image.has_value(), isPicture) << what;
        EXPECT_EQ(image ? image->width() * 10 + image->height() : 32, 32) << what;
    }
    EXPECT_EQ(Image::decode(png)->at(2, 1), (Color{10, 200, 30, 128}));
    EXPECT_FALSE(small.save(folder + "a.gif"));
    EXPECT_FALSE(small.save(folder + "missing/a.png"));
}

TEST_F(Pictures, CostNothingForTheTextsInTheirFile) {
    const std::string heavy = pngOfTexts(readFile(save(Image(3, 2), "a.png")), 100);
    const std::clock_t began = std::clock();
    EXPECT_TRUE(Image::decode(heavy));
    EXPECT_LT(std::clock() - began, CLOCKS_PER_SEC) << "unpacked, they would take 800 MB";
}

TEST_F(Pictures, OfAFileAreShared) {
    const std::string path = save(Image(4, 4), "face.png");
    auto sprite = Sprite::fromFile(path);
    EXPECT_EQ(textureOf(path), sprite->texture());
    dropUnusedTextures();
    EXPECT_EQ(textureOf(path), sprite->texture()) << "dropped a texture in use";

    sprite = nullptr;
    ASSERT_TRUE(writeFile(path, "damaged"));
    dropUnusedTextures();
    EXPECT_EQ(textureOf(path), nullptr);
}

struct OutsidePictures : Pictures {
    PictureOpener::WhenOpen note(std::vector<Ref<Texture>>& pictures) {
        return [&pictures](Ref<Texture> picture) { pictures.push_back(std::move(picture)); };
    }
    void finish() {
        for (; PictureOpener::isAwaited(); std::this_thread::sleep_for(std::chrono::milliseconds(1))) stage.step();
    }

    std::vector<Ref<Texture>> came;
    PictureOpener opener;
};

TEST_F(OutsidePictures, AreKeptNoLargerThanTheirPlace) {
    auto file = std::make_shared<const std::string>(hugePng());
    const std::weak_ptr<const std::string> bytes = file;
    opener.open(std::move(file), {100, 200}, note(came));
    EXPECT_THAT(came, IsEmpty()) << "it held the frame up";
    finish();
    ASSERT_EQ(came.size(), 1u);
    EXPECT_EQ(came[0]->pixelsAcross(), 100);
    EXPECT_EQ(came[0]->pixelsDown(), 100);
    EXPECT_EQ(came[0]->size(), (Size{4096, 4096})) << "in points";
    EXPECT_TRUE(bytes.expired()) << "the file may be as large";
}

TEST_F(OutsidePictures, AreOpenedOnceForEachVersionOfTheirFile) {
    const std::string path = save(Image(4, 4), "face.png");
    PictureOpener neighbour;
    opener.openFile(path, {100, 100}, note(came));
    neighbour.openFile(path, {100, 100}, note(came));
    finish();
    opener.openFile(path, {100, 100}, note(came));
    ASSERT_EQ(came.size(), 3u);
    EXPECT_TRUE(came[0] && came[0] == came[1] && came[0] == came[2]);

    save(Image(80, 60), "face.png");
    opener.openFile(path, {100, 100}, note(came));
    ASSERT_EQ(came.size(), 4u);
    EXPECT_EQ(came[3], came[0]) << "it stands in";
    finish();
    ASSERT_EQ(came.size(), 5u);
    EXPECT_EQ(came[4]->size(), (Size{80, 60}));

    ASSERT_TRUE(writeFile(path, "damaged"));
    opener.openFile(path, {100, 100}, note(came));
    finish();
    EXPECT_EQ(came.back(), nullptr);
}

TEST_F(OutsidePictures, ComeToNobodyWhoIsGone) {
    const auto bytes = std::make_shared<const std::string>(readFile(save(Image(4, 4), "face.png")));
    auto second = std::make_unique<PictureOpener>();
    opener.open(bytes, {9, 9}, [&](const auto&) { second = nullptr; });
    second->open(bytes, {9, 9}, note(came));
    auto third = std::make_unique<PictureOpener>();
    third->open(bytes, {8, 8}, note(came));
    third = nullptr;
    finish();
    stage.step();
    EXPECT_EQ(second, nullptr);
    EXPECT_THAT(came, IsEmpty());
}

TEST_F(OutsidePictures, DoNotHoldUpTheEndOfTheProgram) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    using Clock = std::chrono::steady_clock;
    static Clock::duration pause;
    static Clock::time_point end;
    const auto program = [this] {
        // This handler is registered first, so it runs after all others.
        std::atexit([] { std::_Exit(Clock::now() - end < pause / 2 ? 0 : 1); });
        const auto costly = std::make_shared<const std::string>(jpegOfScans(30));
        const auto start = Clock::now();
        Image::decode(*costly);
        pause = Clock::now() - start;
        opener.open(costly, {100, 100}, note(came));
        std::this_thread::sleep_for(pause / 10);
        end = Clock::now();
        std::exit(2);
    };
    EXPECT_EXIT(program(), testing::ExitedWithCode(0), "");
}

TEST_F(OutsidePictures, ThatNobodyWaitsForAnyMoreHoldUpNoOther) {
    const std::string costly = hugePng();
    std::vector<std::weak_ptr<const std::string>> held;
    {
        PictureOpener page;
        for (int i = 0; i < 3; ++i) {
            const auto bytes = std::make_shared<const std::string>(costly);
            page.open(bytes, {100, 100}, note(came));
            held.push_back(bytes);
        }
    }
    EXPECT_TRUE(held[1].expired() && held[2].expired()) << "they would still be opened";
}

TEST_F(Pictures, ThatAreMissing) {
    EXPECT_EQ(Sprite::fromFile("/nowhere/cached.png"), nullptr);
    EXPECT_EQ(Sprite::fromFrame("unknown.png"), nullptr);
    EXPECT_EQ(NineSlice::fromFrame("unknown.png"), nullptr);
    EXPECT_EQ(Sprite::fromFile("gone.png")->contentSize(), (Size{1, 1}));
    EXPECT_EQ(NineSlice::fromFile("gone.png")->contentSize(), (Size{1, 1}));
    addSheet("gone.plist");
    EXPECT_THAT(missingFiles(), ElementsAre("gone.png", "gone.plist"));
    EXPECT_TRUE(log.contains("gone.plist"));
}

TEST_F(Pictures, GiveALiveSpriteItsSize) {
    addSheet("shapes.plist");
    auto sprite = Sprite::fromFrame("coin.png");
    EXPECT_EQ(sprite->contentSize(), (Size{48, 48}));
    sprite->setTexture(textureOf("photo.jpg"));
    EXPECT_EQ(sprite->contentSize(), (Size{48, 48}));
    EXPECT_EQ(sprite->textureRect(), Rect(0, 0, 400, 390));
    sprite->setTextureRect({0, 0, 400, 390});
    EXPECT_EQ(sprite->contentSize(), (Size{400, 390}));
    sprite->setFrame("star.png");
    EXPECT_EQ(sprite->contentSize(), (Size{44, 44}));
    sprite->setFrame("unknown.png");
    EXPECT_EQ(sprite->contentSize(), (Size{44, 44}));

    auto slice = NineSlice::fromFrame("button.png");
    slice->setContentSize({300, 80});
    EXPECT_EQ(slice->pictureSize(), (Size{90, 54}));
    slice->setFrame("panel.png");
    EXPECT_EQ(slice->contentSize(), (Size{60, 60}));
}

TEST_F(Pictures, ComeFromTheSheetThatWasAddedFirst) {
    addSheet("shapes.plist");
    addSheet("other.plist");
    EXPECT_EQ(frame("coin.png")->part().size(), (Size{48, 48}));
    EXPECT_NE(frame("sky.png"), nullptr);
    EXPECT_EQ(frame("outside.png"), nullptr) << "its rectangle leaves the picture";
    const auto held = frame("coin.png");
    removeSheet("shapes.plist");
    dropUnusedTextures();
    EXPECT_EQ(held->texture()->size(), Sprite::fromFrame(held)->texture()->size());
    EXPECT_EQ(frame("coin.png")->part().size(), (Size{20, 20}));
}

TEST_F(Pictures, FollowOneAnotherInAnAnimation) {
    addSheet("shapes.plist");
    const auto animation =
        create<FrameAnimation>(std::vector{frame("beat1.png"), frame("unknown.png"), frame("beat2.png")}, 0.1f, 2);
    auto sprite = create<Sprite>();
    stage.show(sprite);
    const auto run = sprite->run(animate(animation));
    std::string story;
    for (int i = 0; i < 5; ++i) {
        stage.step(i ? 0.1f : 0);
        story += sprite->textureRect() == frame("beat1.png")->part() ? '1' : '2';
    }
    EXPECT_EQ(story, "12122");
    EXPECT_FALSE(run.isRunning());
}

}  // namespace
}  // namespace engine
