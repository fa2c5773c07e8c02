/*
 * Runs the intro animation while it loads the sprite sheets and starts the login.
 * onIntroFinished() and switchScene() each set one flag and restart the loading bar, which calls
 * loadNextCallback() when it reaches its target. That method opens the lobby only if both flags
 * are set, so the two events may come in either order.
 */
#include "shell/splash_scene.h"

#include <algorithm>

#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "engine/device/http.h"
#include "platform/deployment_config.h"
#include "platform/settings_keys.h"
#include "platform/web/web_manager.h"
#include "shell/facts.h"
#include "shell/preloading.h"
#include "widgets/actions/reports.h"
#include "widgets/kit.h"
#include "widgets/pictures/numbered_frames.h"
#include "widgets/scenery/scenery.h"

using namespace engine;

namespace {

constexpr char kLogoSheet[] = "spritesheets/Yarvel_Splash_Animation.plist";
constexpr int kLogoFrameCount = 70;
constexpr float kSecondsPerLogoFrame = 0.035f;

void askToQuit() {
    controller().dialogs().askToQuit([] { director().closeApplication(); });
}

}  // namespace

Ref<Scene> SplashScene::createScene() { return create<Scene>(create<SplashScene>()); }

void SplashScene::onEnterStage() {
    if (isOnStage()) return;
    Layer::onEnterStage();
    settings().setText(keys::kNextLaunchPage, "");
    settings().setBool(keys::kNextLaunchPageShown, false);
    loadSplashSpriteSheets();
    // playIntro() takes its first frame from this sheet, so the sheet must be loaded before it.
    // onLeaveStage() removes it again.
    addSpriteSheet(kLogoSheet);
    addBackKeyListener(*this, askToQuit);

    addChild(makeSky());
    addServerLogo();
    playIntro();
    // The loading bar must exist before addFact(), which places its box above the bar.
    addLoadingBar();
    addFact();
    // Load the sprite sheets first, because reporting the network state starts the login. The banners that appear after
    // the login need the sprite sheets.
    run(sequence(call(loadGameSpriteSheets), call(startReportingNetworkState)));
}

void SplashScene::onLeaveStage() {
    if (!isOnStage()) return;
    controller().dialogs().resetPopUpWhenSwitchingScenes();
    controller().panels().removeAllLayerPtrs();
    if (isServerLogoShown_) reportImpression(quobi::deploymentConfig().text("sponsor", "splash_page"));
    removeSpriteSheet(kLogoSheet);
    Layer::onLeaveStage();
}

// Shows the logo only if it was downloaded during an earlier launch. The splash screen does not wait for downloads.
void SplashScene::addServerLogo() {
    const std::string url = settings().getText(keys::kSplashLogoUrl);
    if (url.empty() || !quobi::WebManager::getInstance()->isFileExist(url)) return;
    const auto showLogo = [this](Ref<Texture> picture) {
        const auto logo = Sprite::fromTexture(std::move(picture));
        // The top edge of the logo is 30 units below the top of the screen.
        put(*this, logo, {0.65f * width(), height() - logo->height() / 2 - 30});
        logo->setOpacity(0);
        logo->run(fadeIn(1.2f));
        // Set only when the picture is really shown, so that onLeaveStage() reports no impression
        // for a logo that never appeared.
        isServerLogoShown_ = true;
    };
    downloads_.load(url, showLogo, lifetimes::kTwoMonths);
}

void SplashScene::playIntro() {
    // The group holds the logo and the word below it, so that bringInTitle can shrink and move
    // both together.
    const auto logoGroup = putInCenter(*this, create<Layer>());
    logoGroup->setAnchorAffectsPosition(true);
    logoGroup->setScale(1.5f);
    const auto logo = putInCenter(*logoGroup, create<Sprite>());
    logo->setFrame(findSheetFrame("quobi_logo_1.png"));
    const auto presents = putBelow(*logo, makeLabel("PRESENTS", fonts::kBold, 30), -12);
    presents->setOpacity(0);

    const auto title = put(*this, makeSprite("yarvelgametitle.png"), at(0.5f, 0.125f));
    title->setScale(2);
    title->setOpacity(0);

    const auto bringInTitle = [this, logoGroup, presents, title] {
        presents->run(fadeIn(0.2f));
        // The logo group ends at 70% of the height, or higher if the title is tall. With a height
        // of 1280, a title 200 high gives max(896, 810) = 896, and a title 500 high gives max(896,
        // 960) = 960.
        const float aboveTitle = std::max(0.7f * height(), (height() + title->height()) / 2 + 70);
        logoGroup->run(parallel(scaleTo(0.3f, 0.5f), moveTo(0.4f, {width() / 2, aboveTitle})));
        title->run(parallel(fadeIn(0.2f), scaleTo(0.3f, 1), moveTo(0.4f, at(0.5f, 0.5f))));
    };
    // Frame 1 is already showing, so the animation starts at frame 2 and plays 69 frames.
    logo->run(playFrames("quobi_logo_", 2, kLogoFrameCount, kSecondsPerLogoFrame));
    // The first wait matches the logo animation: 69 * 0.035 = 2.415 seconds. The second wait of
    // 0.7 seconds covers the longest action of bringInTitle, which takes 0.4 seconds. The intro
    // therefore ends after about 3.1 seconds.
    run(sequence(wait((kLogoFrameCount - 1) * kSecondsPerLogoFrame), call(bringInTitle), wait(0.7f),
                 call([this] { onIntroFinished(); })));
}

void SplashScene::addLoadingBar() {
    const auto barBackground = makeNineSlice("loading_bg.png", {0.9f * width(), 0});
    put(*this, barBackground, {width() / 2, barBackground->height()});
    loadingBar_ = put(*this, create<ProgressNode>(makeSprite("loading_filler.png")), barBackground->position());
    // Stretches the filler to 99% of the background's width. A background 900 wide and a filler
    // 450 wide give a scale of 1.98.
    loadingBar_->setScaleX(0.99f * barBackground->width() / loadingBar_->width());
}

void SplashScene::addFact() {
    const std::string text = pickFact();
    auto fact = makeParagraph(text, fonts::kBold, 24, colors::white, 0.85f * width());
    // A fact of three or more lines is laid out again in a smaller font. The box below has only
    // two heights, one for a single line and one for more.
    if (fact->lineCount() >= 3) fact = makeParagraph(text, fonts::kBold, 22, colors::white, 0.85f * width());

    const auto box = makeNineSlice("dyk_bg.png", {0.95f * width(), fact->lineCount() == 1 ? 110.0f : 160.0f});
    putBeside(*loadingBar_, box, Side::Above, 12);
    putInCenter(*box, fact);

    const auto header =
        put(*box, makeNineSlice("dyk_header.png", {box->width() / 2, 80}), box->at(0.5f, 1) + Vec2{0, 7});
    putInCenter(*header, makeLabel("DID YOU KNOW ?", fonts::kBold, 21));
}

void SplashScene::onIntroFinished() {
    isIntroFinished_ = true;
    updateLoadingBar();
}

void SplashScene::switchScene() {
    // Only records that the configuration has arrived. The scene changes later, in
    // loadNextCallback().
    isConfigReceived_ = true;
    updateLoadingBar();
}

void SplashScene::updateLoadingBar() {
    const float loadingTarget = (isIntroFinished_ ? 50.0f : 0) + (isConfigReceived_ ? 50.0f : 0);
    // Stops a run that is still in progress, together with its pending callback. If the second
    // event arrives within half a second of the first, only the new run to 100 calls
    // loadNextCallback().
    loadingBar_->stopActions();
    loadingBar_->run(sequence(progressTo(0.5f, loadingTarget), call([this] { loadNextCallback(); })));
}

void SplashScene::loadNextCallback() {
    writeDebugLog("done_Splash_Screen");
    // The bar also calls this method when it stops at 50, and then the scene has to keep waiting.
    if (!isConfigReceived_ || !isIntroFinished_) return;
    // Clears the flags so that another call returns above and does not open the lobby twice.
    isConfigReceived_ = false;
    isIntroFinished_ = false;
    preloadSounds();
    controller().navigation().showGameSelection();
}

void SplashScene::facebookLoginButtonSelector() { askToQuit(); }

void SplashScene::spawnThread(const std::string& url) { httpGet(url); }
