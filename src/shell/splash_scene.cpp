#include "shell/splash_scene.h"

#include <algorithm>

#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "engine/device/http.h"
#include "platform/deployment.h"
#include "platform/settings_keys.h"
#include "platform/web/web_manager.h"
#include "shell/facts.h"
#include "shell/preloading.h"
#include "widgets/errands/reports.h"
#include "widgets/kit.h"
#include "widgets/pictures/numbered_frames.h"
#include "widgets/scenery/scenery.h"

using namespace engine;

namespace {

constexpr char kLogoSheet[] = "spritesheets/Yarvel_Splash_Animation.plist";
constexpr int kLogoFrames = 70;
constexpr float kSecondsPerLogoFrame = 0.035f;

void askToQuit() {
    controller().dialogs().askToQuit([] { director().close(); });
}

}  // namespace

Ref<Scene> SplashScene::createScene() { return create<Scene>(create<SplashScene>()); }

void SplashScene::enter() {
    if (isOnStage()) return;
    Layer::enter();
    settings().setText(keys::kNextLaunchPage, "");
    settings().setBool(keys::kNextLaunchPageShown, false);
    loadFirstSheets();
    addSheet(kLogoSheet);
    onBackKey(*this, askToQuit);

    addChild(makeSky());
    addServerLogo();
    playIntro();
    addLoadingBar();
    addFact();
    // Runs after the first frame, so that the window is not empty while the pictures are loaded. The network state is
    // reported last, because the report can open dialogs and banners, which need these pictures.
    run(sequence(call(loadGameSheets), call(watchNetwork)));
}

void SplashScene::leave() {
    if (!isOnStage()) return;
    controller().dialogs().resetPopUpWhenSwitchingScenes();
    controller().panels().removeAllLayerPtrs();
    if (serverLogoShown_) reportImpression(quobi::deployment().text("sponsor", "splash_page"));
    removeSheet(kLogoSheet);
    Layer::leave();
}

// Shows the logo only if it was downloaded during an earlier launch. The splash screen does not wait for downloads.
void SplashScene::addServerLogo() {
    const std::string address = settings().getText(keys::kSplashLogoUrl);
    if (address.empty() || !quobi::WebManager::getInstance()->isFileExist(address)) return;
    const auto showIt = [this](Ref<Texture> picture) {
        const auto logo = Sprite::fromTexture(std::move(picture));
        put(*this, logo, {0.65f * width(), height() - logo->height() / 2 - 30});
        logo->setOpacity(0);
        logo->run(fadeIn(1.2f));
        serverLogoShown_ = true;
    };
    loads_.load(address, showIt, lifetimes::kTwoMonths);
}

void SplashScene::playIntro() {
    const auto maker = putInMiddle(*this, create<Layer>());
    maker->setAnchorCounts(true);
    maker->setScale(1.5f);
    const auto logo = putInMiddle(*maker, create<Sprite>());
    logo->setFrame(frame("quobi_logo_1.png"));
    const auto presents = putBelow(*logo, makeLabel("PRESENTS", fonts::kBold, 30), -12);
    presents->setOpacity(0);

    const auto title = put(*this, makeSprite("yarvelgametitle.png"), at(0.5f, 0.125f));
    title->setScale(2);
    title->setOpacity(0);

    const auto bringInTitle = [this, maker, presents, title] {
        presents->run(fadeIn(0.2f));
        const float aboveTitle = std::max(0.7f * height(), (height() + title->height()) / 2 + 70);
        maker->run(together(scaleTo(0.3f, 0.5f), moveTo(0.4f, {width() / 2, aboveTitle})));
        title->run(together(fadeIn(0.2f), scaleTo(0.3f, 1), moveTo(0.4f, at(0.5f, 0.5f))));
    };
    logo->run(playFrames("quobi_logo_", 2, kLogoFrames, kSecondsPerLogoFrame));
    run(sequence(wait((kLogoFrames - 1) * kSecondsPerLogoFrame), call(bringInTitle), wait(0.7f),
                 call([this] { finishIntro(); })));
}

void SplashScene::addLoadingBar() {
    const auto groove = makeNineSlice("loading_bg.png", {0.9f * width(), 0});
    put(*this, groove, {width() / 2, groove->height()});
    loadingBar_ = put(*this, create<ProgressNode>(makeSprite("loading_filler.png")), groove->position());
    loadingBar_->setScaleX(0.99f * groove->width() / loadingBar_->width());
}

void SplashScene::addFact() {
    const std::string text = pickFact();
    auto fact = makeParagraph(text, fonts::kBold, 24, colors::white, 0.85f * width());
    if (fact->lineCount() >= 3) fact = makeParagraph(text, fonts::kBold, 22, colors::white, 0.85f * width());

    const auto box = makeNineSlice("dyk_bg.png", {0.95f * width(), fact->lineCount() == 1 ? 110.0f : 160.0f});
    putBeside(*loadingBar_, box, Side::Above, 12);
    putInMiddle(*box, fact);

    const auto header =
        put(*box, makeNineSlice("dyk_header.png", {box->width() / 2, 80}), box->at(0.5f, 1) + Vec2{0, 7});
    putInMiddle(*header, makeLabel("DID YOU KNOW ?", fonts::kBold, 21));
}

void SplashScene::finishIntro() {
    introFinished_ = true;
    fillBar();
}

void SplashScene::switchScene() {
    configReceived_ = true;
    fillBar();
}

void SplashScene::fillBar() {
    const float loadingTarget = (introFinished_ ? 50.0f : 0) + (configReceived_ ? 50.0f : 0);
    loadingBar_->stopActions();
    loadingBar_->run(sequence(progressTo(0.5f, loadingTarget), call([this] { loadNextCallback(); })));
}

void SplashScene::loadNextCallback() {
    debugLine("done_Splash_Screen");
    if (!configReceived_ || !introFinished_) return;
    configReceived_ = false;
    introFinished_ = false;
    preloadSounds();
    controller().navigation().showGameSelection();
}

void SplashScene::facebookLoginButtonSelector() { askToQuit(); }

void SplashScene::spawnThread(const std::string& address) { httpGet(address); }
