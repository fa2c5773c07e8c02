/*
 * Lays out a tappable banner with the picture on the left, the price on a plate at the right, and
 * the text between them. The constructor creates the labels empty, and show() fills them and fits
 * the text into the space that remains.
 */
#include "store/parts/offer_banner.h"

#include "widgets/kit.h"

using namespace engine;

namespace {
constexpr float kGap = 10;
constexpr float kMargin = 20;
}  // namespace

OfferBanner::OfferBanner(const Style& style, float width, Handler onTapped) : MenuItem(nullptr, std::move(onTapped)) {
    style.background->setContentSize({width, 0.8f * style.background->height()});
    // The background comes first, because faceCenterY() needs the banner's height.
    setNormalPicture(style.background);

    offerIcon_ = putLeftAligned(*this, create<StorePicture>(style.picture), {kMargin, faceCenterY()});
    offerTitleLabel_ = putLeftAligned(*this, makeLabel("", fonts::kBold, style.upperLineFontSize), {});
    offerSubtitleLabel_ = putLeftAligned(*this, makeLabel("", fonts::kBold, style.lowerLineFontSize), {});

    pricePlate_ = makeNineSlice("yq_ui_shop_ui_offer_btn.png");
    put(*this, pricePlate_, {width - kMargin - pricePlate_->width() / 2, faceCenterY()});
    offerPriceLabel_ = putCaption(*pricePlate_, makeLabel("", fonts::kBold, style.priceFontSize));
}

void OfferBanner::show(const ProductTextLines& lines, const std::string& price) {
    const float left = offerIcon_->bounds().right() + kGap;
    // With the icon's right edge at 120 and the plate's left edge at 400, the text starts at 130
    // and has 400 - 10 - 130 = 260.
    const float room = pricePlate_->bounds().x - kGap - left;
    showProductTextLines(lines, *offerTitleLabel_, *offerSubtitleLabel_, {left, faceCenterY()}, room);
    if (lines.lowerLine.empty()) offerTitleLabel_->setY(faceCenterY());

    // White removes the grey tint of an earlier empty price.
    pricePlate_->setColor(price.empty() ? colors::grey : colors::white);
    offerPriceLabel_->setString(price);
    shrinkToWidth(*offerPriceLabel_, 0.88f * pricePlate_->width());
}
