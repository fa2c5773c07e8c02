#include "store/parts/offer_banner.h"

#include <algorithm>

#include "widgets/kit.h"

using namespace engine;

namespace {
constexpr float kGap = 10;
constexpr float kMargin = 20;
}  // namespace

OfferBanner::OfferBanner(const Look& look, float width, Handler whenTapped) : MenuItem(nullptr, std::move(whenTapped)) {
    look.ground->setContentSize({width, 0.8f * look.ground->height()});
    setNormalPicture(look.ground);

    offerIcon_ = putFromLeft(*this, create<StorePicture>(look.picture), {kMargin, middle()});
    offerTitleLabel_ = putFromLeft(*this, makeLabel("", fonts::kBold, look.upperSize), {});
    offerSubtitleLabel_ = putFromLeft(*this, makeLabel("", fonts::kBold, look.lowerSize), {});

    pricePlate_ = makeNineSlice("yq_ui_shop_ui_offer_btn.png");
    put(*this, pricePlate_, {width - kMargin - pricePlate_->width() / 2, middle()});
    offerPriceLabel_ = putOnFace(*pricePlate_, makeLabel("", fonts::kBold, look.priceSize));
}

void OfferBanner::show(const ProductLines& lines, const std::string& price) {
    const float left = offerIcon_->bounds().right() + kGap;
    const float room = pricePlate_->bounds().x - kGap - left;
    showLines(lines, *offerTitleLabel_, *offerSubtitleLabel_, {left, middle()}, room);
    if (lines.lower.empty()) offerTitleLabel_->setY(middle());

    pricePlate_->setColor(price.empty() ? colors::grey : colors::white);
    offerPriceLabel_->setString(price);
    // The price may become very small, but it is never cut off: a price without its last digits would look lower.
    offerPriceLabel_->setScale(std::min(1.0f, 0.88f * pricePlate_->width() / offerPriceLabel_->width()));
}
