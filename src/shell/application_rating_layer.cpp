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
    controller().dialogs().confirm(POPUP_TYPE::RateUs, ratingMessage_, "Rate Now", "Rate Later", onAnswer);
}
