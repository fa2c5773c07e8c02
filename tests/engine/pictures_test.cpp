/*
 * Exercises the path of a picture from bytes to screen: decoding, the texture cache, loading in
 * the background, sprite sheets, sprites and frame animations. The Pictures fixture gives each
 * test a fresh folder, a stage and a log recorder, and it clears the sheets and textures that
 * tests would otherwise share. PictureLoaderTest adds a loader whose callbacks append to a vector.
 * Decoded pictures arrive while the stage steps, so those tests call waitForPictures() before they
 * look at results that need decoding.
 */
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
#include "engine/pictures/picture_loader.h"
#include "engine/pictures/texture_cache.h"
#include "engine/scene/test_stage.h"
#include "fresh_data_folder.h"
#include "support/costly_pictures.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Tests pictures, sprite sheets and sprites without a window.
struct Pictures : testing::Test {
    Pictures() {
        setAssetsFolder(std::string(TEST_DATA) + "/assets");
        // The list of missing files outlives a test, and one test below compares it with an exact
        // list.
        clearMissingFiles();
    }
    ~Pictures() override {
        // Sheets go before textures, because a texture that a sheet still holds would not count as
        // unused. The members of derived fixtures, such as loadedPictures, are already destroyed
        // here and hold nothing back.
        for (const char* sheet : {"shapes.plist", "other.plist"}) removeSpriteSheet(sheet);
        removeUnusedTextures();
    }
    std::string save(const Image& image, const std::string& name) {
        EXPECT_TRUE(image.save(folder + name));
        return folder + name;
    }

    // Members are built in this order, so the fresh data folder is in place before
    // writableFolder() is asked for the path.
    FreshDataFolder data;
    TestStage stage;
    const std::string folder = writableFolder();
    LogRecorder log;
};

TEST_F(Pictures, DecoderAcceptsOnlyCompletePngAndJpegFiles) {
    const Image small(3, 2, {10, 200, 30, 128});
    const std::string png = readFile(save(small, "a.png"));
    const std::string jpeg = readFile(save(small, "a.jpg"));
    std::string huge = png;
    // The width takes bytes 16 to 19, after 8 bytes of signature, 4 of length and 4 of chunk type.
    // It changes from 00 00 00 03 to 00 00 7f 03, which is 127 * 256 + 3 = 32515.
    huge[18] = 0x7f;  // the third byte of the width
    std::string secondSize = png;
    // Offset 8 is right behind the signature. The payload of the extra chunk spells 3 and 2, so a
    // reader that takes the size from fixed offsets would find a believable 3 x 2 here.
    secondSize.insert(8, makePngChunk("teSt", std::string("\0\0\0\3\0\0\0\2", 8)));
    std::string lengthless = jpeg;
    // ff 01 is a marker that stands alone. A parser that expects a length after it would misread
    // the header that follows.
    lengthless.insert(2, "\xff\x01");
    Image grain(90, 60);
    // The red value is the low byte of i * i, for example 400 - 256 = 144 for i = 20. Such uneven
    // pixels compress badly, so much of the file is pixel data and half of it ends in the middle
    // of that data.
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
        {"PNG with another chunk before its header", secondSize, false},
        {"JPEG with a marker that no length follows", lengthless, true},
        {"JPEG of 800 scans", makeSlowJpeg(800), false},
    };
    for (const auto& [what, bytes, isPicture] : cases) {
        const auto image = Image::decode(bytes);
        EXPECT_EQ(image.has_value(), isPicture) << what;
        // The valid pictures are 3 x 2, which gives 3 * 10 + 2 = 32. Cases without a picture use
        // 32 as well, so one line serves both.
        EXPECT_EQ(image ? image->width() * 10 + image->height() : 32, 32) << what;
    }
    EXPECT_EQ(Image::decode(png)->at(2, 1), (Color{10, 200, 30, 128}));
    EXPECT_FALSE(small.save(folder + "a.gif"));
    EXPECT_FALSE(small.save(folder + "missing/a.png"));
}

TEST_F(Pictures, DecoderDoesNotDecompressTheTextChunksOfAPng) {
    const std::string heavy = addLargePngTexts(readFile(save(Image(3, 2), "a.png")), 100);
    // std::clock() counts processor time, so waiting for other programs does not use up the limit
    // of one second.
    const std::clock_t began = std::clock();
    EXPECT_TRUE(Image::decode(heavy));
    EXPECT_LT(std::clock() - began, CLOCKS_PER_SEC) << "the unpacked texts would take 800 MB";
}

TEST_F(Pictures, LoadingAPictureFileAgainReturnsTheExistingTexture) {
    const std::string path = save(Image(4, 4), "face.png");
    auto sprite = Sprite::fromFile(path);
    EXPECT_EQ(loadTexture(path), sprite->texture());
    removeUnusedTextures();
    EXPECT_EQ(loadTexture(path), sprite->texture()) << "a texture in use was removed";

    sprite = nullptr;
    // The file is damaged on purpose: a null result proves that the texture left the cache and
    // that the path was read again.
    ASSERT_TRUE(writeFile(path, "damaged"));
    removeUnusedTextures();
    EXPECT_EQ(loadTexture(path), nullptr);
}

struct PictureLoaderTest : Pictures {
    // The callback keeps a reference to the vector, so the vector must live as long as a request
    // can still call back.
    PictureLoader::OnLoaded collectInto(std::vector<Ref<Texture>>& pictures) {
        return [&pictures](Ref<Texture> picture) { pictures.push_back(std::move(picture)); };
    }
    void waitForPictures() {
        // The steps deliver finished pictures, and the pause of 1 ms leaves time for decoding.
        // hasPendingRequests() is static, so the loop also waits for the requests of other
        // loaders.
        for (; PictureLoader::hasPendingRequests(); std::this_thread::sleep_for(std::chrono::milliseconds(1)))
            stage.step();
    }

    // Declared before the loader and therefore destroyed after it, since pending callbacks refer
    // to this vector.
    std::vector<Ref<Texture>> loadedPictures;
    PictureLoader loader;
};

TEST_F(PictureLoaderTest, ReducesLargePicturesToTheRequestedSize) {
    auto file = std::make_shared<const std::string>(makeHugePng());
    const std::weak_ptr<const std::string> bytes = file;
    // Moving the pointer leaves the loader as the owner of the bytes, so the weak pointer can show
    // when it lets go. The square picture of 4096 pixels has to fit into 100 x 200, so the
    // narrower side decides and the result is 100 x 100.
    loader.load(std::move(file), {100, 200}, collectInto(loadedPictures));
    EXPECT_THAT(loadedPictures, IsEmpty()) << "the picture was decoded during the frame";
    waitForPictures();
    ASSERT_EQ(loadedPictures.size(), 1u);
    EXPECT_EQ(loadedPictures[0]->pixelWidth(), 100);
    EXPECT_EQ(loadedPictures[0]->pixelHeight(), 100);
    EXPECT_EQ(loadedPictures[0]->size(), (Size{4096, 4096})) << "the size in points must not change";
    EXPECT_TRUE(bytes.expired()) << "the bytes of the file must be released";
}

TEST_F(PictureLoaderTest, DecodesAFileAgainOnlyAfterItHasChanged) {
    const std::string path = save(Image(4, 4), "face.png");
    PictureLoader otherLoader;
    loader.loadFile(path, {100, 100}, collectInto(loadedPictures));
    otherLoader.loadFile(path, {100, 100}, collectInto(loadedPictures));
    waitForPictures();
    loader.loadFile(path, {100, 100}, collectInto(loadedPictures));
    // The third request is answered inside loadFile(), without a step, because the decoded texture
    // is still in use and the file is unchanged.
    ASSERT_EQ(loadedPictures.size(), 3u);
    EXPECT_TRUE(loadedPictures[0] && loadedPictures[0] == loadedPictures[1] && loadedPictures[0] == loadedPictures[2]);

    save(Image(80, 60), "face.png");
    // One request now calls back twice: at once with the old texture, which makes four entries,
    // and after decoding with the new one, which makes five.
    loader.loadFile(path, {100, 100}, collectInto(loadedPictures));
    ASSERT_EQ(loadedPictures.size(), 4u);
    EXPECT_EQ(loadedPictures[3], loadedPictures[0]) << "the old picture is used until the new one is decoded";
    waitForPictures();
    ASSERT_EQ(loadedPictures.size(), 5u);
    EXPECT_EQ(loadedPictures[4]->size(), (Size{80, 60}));

    ASSERT_TRUE(writeFile(path, "damaged"));
    loader.loadFile(path, {100, 100}, collectInto(loadedPictures));
    waitForPictures();
    EXPECT_EQ(loadedPictures.back(), nullptr);
}

TEST_F(PictureLoaderTest, ReleasesUnusedPicturesFromFilesWhenTheyNeedMuchMemory) {
    std::vector<Weak<Texture>> pictures;
    // With four bytes for a pixel, a picture needs about 4 MB and six need about 24 MB. The test
    // keeps weak references, so only the cache can hold the pictures: the first has to be gone at
    // the end and the newest still there.
    for (int number = 1; number <= 6; ++number) {
        const std::string path = save(Image(1000, 1000), std::to_string(number) + ".png");
        loader.loadFile(path, {1000, 1000}, [&](const Ref<Texture>& picture) { pictures.emplace_back(picture); });
        waitForPictures();
    }
    EXPECT_FALSE(pictures.front());
    EXPECT_TRUE(pictures.back());
}

TEST_F(PictureLoaderTest, KeepsUnusedPicturesFromFilesWhileLargePicturesAreShown) {
    const std::string background = save(Image(2000, 2200), "background.png");
    // The background needs about 2000 * 2200 * 4 = 17.6 MB and stays in use through
    // loadedPictures. Memory of a picture in use must not push the small unused photos out.
    loader.loadFile(background, {2200, 2200}, collectInto(loadedPictures));
    waitForPictures();
    std::vector<Weak<Texture>> photos;
    for (const char* name : {"ann.png", "ben.png"}) {
        const std::string path = save(Image(4, 4), name);
        loader.loadFile(path, {100, 100}, [&](const Ref<Texture>& photo) { photos.emplace_back(photo); });
        waitForPictures();
    }
    EXPECT_TRUE(photos.front()) << "a list must show the photo at once when the player scrolls back";
}

TEST_F(PictureLoaderTest, DoesNotCallBackAfterItsDestruction) {
    const auto bytes = std::make_shared<const std::string>(readFile(save(Image(4, 4), "face.png")));
    auto second = std::make_unique<PictureLoader>();
    // This callback destroys the second loader while that loader's own request for the same bytes
    // and size is still unanswered. The third loader covers the other case and is gone before the
    // first step.
    loader.load(bytes, {9, 9}, [&](const auto&) { second = nullptr; });
    second->load(bytes, {9, 9}, collectInto(loadedPictures));
    auto third = std::make_unique<PictureLoader>();
    third->load(bytes, {8, 8}, collectInto(loadedPictures));
    third = nullptr;
    waitForPictures();
    stage.step();
    EXPECT_EQ(second, nullptr);
    EXPECT_THAT(loadedPictures, IsEmpty());
}

TEST_F(PictureLoaderTest, RunningDecoderDoesNotDelayTheExitOfTheProgram) {
    // The threadsafe style runs the program in a newly started process, which suits a test that
    // starts a decoder thread and then exits.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    using Clock = std::chrono::steady_clock;
    // Static, because the exit handler is a plain function without captures and can read its times
    // only from such variables.
    static Clock::duration pause;
    static Clock::time_point end;
    const auto program = [this] {
        // This handler is registered first, so it runs after all others.
        std::atexit([] { std::_Exit(Clock::now() - end < pause / 2 ? 0 : 1); });
        const auto costly = std::make_shared<const std::string>(makeSlowJpeg(30));
        const auto start = Clock::now();
        Image::decode(*costly);
        pause = Clock::now() - start;
        loader.load(costly, {100, 100}, collectInto(loadedPictures));
        // A tenth of the measured time lets the decoder start but not finish, so the exit comes in
        // the middle of its work.
        std::this_thread::sleep_for(pause / 10);
        end = Clock::now();
        // Status 2 would reach the test only if the handler above had not run.
        std::exit(2);
    };
    EXPECT_EXIT(program(), testing::ExitedWithCode(0), "");
}

TEST_F(PictureLoaderTest, DiscardsQueuedPicturesWhenDestroyed) {
    const std::string costly = makeHugePng();
    std::vector<std::weak_ptr<const std::string>> held;
    {
        PictureLoader page;
        for (int i = 0; i < 3; ++i) {
            const auto bytes = std::make_shared<const std::string>(costly);
            page.load(bytes, {100, 100}, collectInto(loadedPictures));
            held.push_back(bytes);
        }
    }
    // The first picture may already be in the decoder, which needs its bytes, so only the other
    // two are checked. The test's own pointers ended with each turn of the loop.
    EXPECT_TRUE(held[1].expired() && held[2].expired()) << "the waiting pictures would still be decoded";
}

TEST_F(Pictures, MissingAssetsAreReportedAndReplacedByAPlaceholder) {
    // A missing file with an absolute path and an unknown frame give null and are not listed as
    // missing. A missing asset with a relative path gives a sprite of 1 x 1 instead, so callers
    // can go on using it.
    EXPECT_EQ(Sprite::fromFile("/nowhere/cached.png"), nullptr);
    EXPECT_EQ(Sprite::fromFrame("unknown.png"), nullptr);
    EXPECT_EQ(NineSlice::fromFrame("unknown.png"), nullptr);
    EXPECT_EQ(Sprite::fromFile("gone.png")->contentSize(), (Size{1, 1}));
    EXPECT_EQ(NineSlice::fromFile("gone.png")->contentSize(), (Size{1, 1}));
    addSpriteSheet("gone.plist");
    // Two nodes asked for gone.png, yet it is listed once.
    EXPECT_THAT(missingFiles(), ElementsAre("gone.png", "gone.plist"));
    EXPECT_TRUE(log.contains("gone.plist"));
}

TEST_F(Pictures, SpriteTakesTheSizeOfItsNewSpriteFrame) {
    addSpriteSheet("shapes.plist");
    auto sprite = Sprite::fromFrame("coin.png");
    EXPECT_EQ(sprite->contentSize(), (Size{48, 48}));
    // A new texture resets the rectangle to the whole picture but leaves the content size alone.
    // Setting a rectangle or a frame changes the size too, and an unknown frame changes nothing.
    sprite->setTexture(loadTexture("photo.jpg"));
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
    // Stretching changes the content size to 300 x 80 while the part taken from the texture stays
    // 90 x 54. A new frame also discards the stretched size.
    EXPECT_EQ(slice->textureRect().size(), (Size{90, 54}));
    slice->setFrame("panel.png");
    EXPECT_EQ(slice->contentSize(), (Size{60, 60}));
}

TEST_F(Pictures, SpriteFrameComesFromTheFirstSpriteSheetThatContainsIt) {
    addSpriteSheet("shapes.plist");
    addSpriteSheet("other.plist");
    // Both sheets contain coin.png, with 48 x 48 in the first and 20 x 20 in the second, so the
    // size tells which sheet answered.
    EXPECT_EQ(findSheetFrame("coin.png")->textureRect().size(), (Size{48, 48}));
    EXPECT_NE(findSheetFrame("sky.png"), nullptr);
    EXPECT_EQ(findSheetFrame("outside.png"), nullptr) << "the rectangle of this frame is not inside the picture";
    // The held frame has to keep its texture usable after its sheet is removed and the unused
    // textures are cleared.
    const auto held = findSheetFrame("coin.png");
    removeSpriteSheet("shapes.plist");
    removeUnusedTextures();
    EXPECT_EQ(held->texture()->size(), Sprite::fromFrame(held)->texture()->size());
    EXPECT_EQ(findSheetFrame("coin.png")->textureRect().size(), (Size{20, 20}));
}

TEST_F(Pictures, FrameAnimationShowsItsFramesInOrder) {
    addSpriteSheet("shapes.plist");
    const auto animation = create<FrameAnimation>(
        std::vector{findSheetFrame("beat1.png"), findSheetFrame("unknown.png"), findSheetFrame("beat2.png")}, 0.1f, 2);
    auto sprite = create<Sprite>();
    stage.show(sprite);
    const auto run = sprite->run(animate(animation));
    std::string shownFrames;
    for (int i = 0; i < 5; ++i) {
        // The first step has no length and shows the first frame. Four steps of 0.1 s follow: they
        // show 2, 1 and 2, and the last one ends the animation, which leaves frame 2 in place.
        stage.step(i ? 0.1f : 0);
        shownFrames += sprite->textureRect() == findSheetFrame("beat1.png")->textureRect() ? '1' : '2';
    }
    EXPECT_EQ(shownFrames, "12122");
    EXPECT_FALSE(run.isRunning());
}

}  // namespace
}  // namespace engine
