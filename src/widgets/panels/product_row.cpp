/*
 * Lays out a product row and fits its changing content into fixed areas. The picture determines
 * where the text begins and the price button where it ends, so a new picture requires the text
 * lines to be set again. Downloads replace the texture of the existing picture sprite and fit it
 * into the size recorded by `setPicture`.
 */
#include "widgets/panels/product_row.h"

#include "widgets/kit.h"

using namespace engine;

namespace {
constexpr float kMargin = 5;
constexpr float kTextGap = 10;
}  // namespace

std::string titleWithoutAppName(const std::string& title) {
    const auto bracket = title.find("(Yarvel");
    // Without a bracket, `substr` with npos returns the whole title. A title that begins with the
    // bracket is kept, so that the result is not empty. A space before the bracket remains.
    return bracket == 0 ? title : title.substr(0, bracket);
}

ProductTextLines splitProductTitle(const std::string& title) {
    const std::string name = titleWithoutAppName(title);
    const auto colon = name.find(':');
    if (colon == std::string::npos) return {};
    // Splits at the first colon. If that is the first character, the upper line is the whole name:
    // ":20 energy" gives ":20 energy" and "20 ENERGY".
    return {colon == 0 ? name : name.substr(0, colon), toUpperCase(name.substr(colon + 1))};
}

void showProductTextLines(const ProductTextLines& lines, QuobiLabel& upperLabel, QuobiLabel& lowerLabel,
                          Vec2 leftCenter, float maxWidth) {
    upperLabel.setString(lines.upperLine);
    // Removes a space at the beginning of the lower line. Otherwise this line would begin further to the right than the
    // upper line.
    lowerLabel.setString(lines.lowerLine.starts_with(' ') ? lines.lowerLine.substr(1) : lines.lowerLine);
    // The heights are read after the texts are set. Two labels of height 30 get the offsets 17 and
    // -13.
    upperLabel.setPosition(leftCenter + Vec2{0, upperLabel.height() / 2 + 2});
    lowerLabel.setPosition(leftCenter + Vec2{0, 2 - lowerLabel.height() / 2});
    shrinkToWidth(upperLabel, maxWidth);
    shrinkToWidth(lowerLabel, maxWidth);
}

ProductRow::ProductRow(Style style) {
    rowBackground_ = makeNineSlice("yq_ui_shop_ui_holder.png");
    // Read before the resize below, because both the insets and the new height derive from the
    // picture's original height: 120 gives insets of 40 and, at the default scale, a height of
    // 108.
    const float ownHeight = rowBackground_->height();
    rowBackground_->setInsets({.left = 30, .right = 30, .top = ownHeight / 3, .bottom = ownHeight / 3});
    rowBackground_->setContentSize({0.95f * style.listWidth, style.backgroundHeightScale * ownHeight});
    rowBackground_->setAnchor({0, 0});
    put(*this, rowBackground_, {15, 0});

    upperLineLabel_ = putLeftAligned(*rowBackground_, makeLabel("", fonts::kBold, style.upperLineFontSize), {});
    lowerLineLabel_ = putLeftAligned(*rowBackground_, makeLabel("", fonts::kBold, style.lowerLineFontSize), {});

    priceButton_ = makeSprite("yq_ui_shop_ui_holder_btn.png");
    priceButton_->setScale(style.priceButtonScale);
    put(*rowBackground_, priceButton_,
        {rowBackground_->width() - priceButton_->width() / 2 - kMargin, rowBackground_->height() / 2});
    priceLabel_ = putCaption(*priceButton_, makeLabel("", fonts::kBold, 30));
}

void ProductRow::setPicture(Ref<Sprite> picture, float relativeHeight, Ref<Sprite> pictureBackground) {
    // A picture on a background is a child of the slot, so it leaves the row together with the
    // slot.
    if (pictureSlot_) pictureSlot_->removeFromParent();
    picture_ = std::move(picture);
    pictureSlot_ = pictureBackground ? pictureBackground : picture_;
    // For a relative height of 0.9, a row background of height 100 and a slot of height 200, the
    // scale is 90 / 200 = 0.45.
    pictureSlot_->setScale(relativeHeight * rowBackground_->height() / pictureSlot_->height());
    if (pictureBackground) {
        maxPictureSize_ = pictureBackground->contentSize() * 0.8f;
        putInCenter(*pictureBackground, picture_);
        // A picture that is no larger than its background keeps its size. A larger one is fitted
        // into 80 % of the background.
        if (picture_->width() > pictureBackground->width() || picture_->height() > pictureBackground->height())
            fitInto(*picture_, maxPictureSize_);
    } else {
        // Must follow the scaling above, since the bounds are to give the size at which the
        // picture is shown.
        maxPictureSize_ = picture_->bounds().size();
    }
    put(*rowBackground_, pictureSlot_, {pictureSlot_->bounds().width / 2 + kTextGap, rowBackground_->height() / 2});
}

void ProductRow::loadPicture(const std::string& url, const std::string& crashLogMessage) {
    // A reused row may still be loading the picture of its previous product, which must not appear
    // on the new one.
    downloads_.cancelAll();
    downloads_.setCrashLogMessage(crashLogMessage);
    // Uses the picture that is current when the download ends, not the one at the time of the
    // call.
    const auto showIt = [this](const Ref<Texture>& texture) {
        if (!picture_) return;
        picture_->setTexture(texture);
        picture_->setContentSize(texture->size());
        fitInto(*picture_, maxPictureSize_);
    };
    downloads_.load(url, showIt, lifetimes::kHalfYear);
}

void ProductRow::setTextLines(const ProductTextLines& lines) {
    showProductTextLines(lines, *upperLineLabel_, *lowerLineLabel_, {textLeftEdge(), rowBackground_->height() / 2},
                         textRightEdge() - textLeftEdge());
}

void ProductRow::setPrice(const std::string& price) {
    priceButton_->setColor(price.empty() ? colors::grey : colors::white);
    priceLabel_->setString(price);
    shrinkToWidth(*priceLabel_, 0.88f * priceButton_->width());
}

float ProductRow::textLeftEdge() const { return (pictureSlot_ ? pictureSlot_->bounds().right() : 0) + kTextGap; }

float ProductRow::textRightEdge() const { return priceButton_->bounds().x - kTextGap; }
