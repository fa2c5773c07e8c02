#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "engine/device/missing_files.h"
#include "engine/pictures/frame_animation.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/textures.h"
#include "engine/scene/stage.h"
#include "fresh_data_folder.h"

namespace engine {
namespace {

using testing::ElementsAre;

// Pictures, sheets and sprites as data: nothing here needs a window.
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
    huge[18] = 0x7f;  // the width's third byte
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
        {"JPEG of one marker", "\xff\xd8\xff\xe0", false},
        {"PNG that says it is 32,515 pixels wide", huge, false},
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

TEST_F(Pictures, OfAFileAreSharedAndReloadedForAllWhoShowThem) {
    const std::string path = save(Image(4, 4), "face.png");
    auto sprite = Sprite::fromFile(path);
    EXPECT_EQ(textureOf(path), sprite->texture());
    dropUnusedTextures();
    EXPECT_EQ(textureOf(path), sprite->texture()) << "dropped a texture in use";

    save(Image(8, 6), "face.png");
    EXPECT_TRUE(reloadTexture(path));
    EXPECT_EQ(sprite->textureRect(), Rect(0, 0, 8, 6));
    EXPECT_EQ(sprite->contentSize(), (Size{4, 4}));
    ASSERT_TRUE(writeFile(path, "damaged"));
    EXPECT_FALSE(reloadTexture(path));
    EXPECT_EQ(sprite->texture()->size(), (Size{8, 6}));

    sprite = nullptr;
    dropUnusedTextures();
    EXPECT_EQ(textureOf(path), nullptr);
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
