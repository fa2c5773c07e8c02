#include "shell/application_rating_layer.h"

#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "platform/web/web_address.h"
#include "shell/application_rating_manager.h"
#include "widgets/kit.h"

using namespace engine;

bool ApplicationRatingLayer::showApplicationRatingLayer(const std::string& title, const std::string& message,
                                                        const std::string& storeUrl) {
    Node* screen = mainLayer();
    if (!screen) return false;
    const auto layer = create<ApplicationRatingLayer>();
    layer->setRateAndReviewInformation(title, message, storeUrl);
    screen->addChild(layer);
    return true;
}

ApplicationRatingLayer::ApplicationRatingLayer() {
    const auto keys = create<KeyListener>();
    keys->released = [this](Key& key) {
        // A question that was closed without an answer has told nobody.
        const bool isAsking = dialog_ && dialog_->node().parent();
        if (isAsking) key.stop();
        if (key.code() == kBackKey) debugLine("Android %s ApplicationRatingLayer", "onKeyReleased");
        if (!isAsking || key.code() == kBackKey) removeFromParent();
    };
    addListener(keys);
}

void ApplicationRatingLayer::setRateAndReviewInformation(const std::string& /*title*/, std::string message,
                                                         std::string storeUrl) {
    ratingMessage_ = std::move(message);
    storeUrl_ = std::move(storeUrl);
}

void ApplicationRatingLayer::enter() {
    if (isOnStage()) return;
    Layer::enter();
    constructDialog();
}

void ApplicationRatingLayer::constructDialog() {
    const auto onAnswer = [layer = Weak(this), storeUrl = storeUrl_](bool rateNow) {
        if (layer) layer->removeFromParent();
        if (!rateNow) return;
        ApplicationRatingManager::getInstance()->userAgreeToRate();
        quobi::openOutside(storeUrl);
    };
    dialog_ = controller().dialogs().confirm(POPUP_TYPE::RateUs, ratingMessage_, "Rate Now", "Rate Later", onAnswer);
}
