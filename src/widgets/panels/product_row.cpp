#include "widgets/panels/product_row.h"

#include "widgets/kit.h"

using namespace engine;

namespace {
constexpr float kMargin = 5;
constexpr float kTextGap = 10;
}  // namespace

std::string productName(const std::string& title) {
    const auto bracket = title.find("(Yarvel");
    return bracket == 0 ? title : title.substr(0, bracket);
}

ProductLines productLines(const std::string& title) {
    const std::string name = productName(title);
    const auto colon = name.find(':');
    if (colon == std::string::npos) return {};
    return {colon == 0 ? name : name.substr(0, colon), inCapitals(name.substr(colon + 1))};
}

void showLines(const ProductLines& lines, QuobiLabel& upper, QuobiLabel& lower, Vec2 left, float width) {
    upper.setString(lines.upper);
    // Removes a space at the beginning of the lower line. Otherwise this line would begin further to the right than the
    // upper line.
    lower.setString(lines.lower.starts_with(' ') ? lines.lower.substr(1) : lines.lower);
    upper.setPosition(left + Vec2{0, upper.height() / 2 + 2});
    lower.setPosition(left + Vec2{0, 2 - lower.height() / 2});
    shrinkToWidth(upper, width);
    shrinkToWidth(lower, width);
}

ProductRow::ProductRow(Look look) {
    board_ = makeNineSlice("yq_ui_shop_ui_holder.png");
    const float ownHeight = board_->height();
    board_->setInsets({.left = 30, .right = 30, .top = ownHeight / 3, .bottom = ownHeight / 3});
    board_->setContentSize({0.95f * look.listWidth, look.holderHeight * ownHeight});
    board_->setAnchor({0, 0});
    put(*this, board_, {15, 0});

    upper_ = putFromLeft(*board_, makeLabel("", fonts::kBold, look.upperSize), {});
    lower_ = putFromLeft(*board_, makeLabel("", fonts::kBold, look.lowerSize), {});

    button_ = makeSprite("yq_ui_shop_ui_holder_btn.png");
    button_->setScale(look.buttonScale);
    put(*board_, button_, {board_->width() - button_->width() / 2 - kMargin, board_->height() / 2});
    price_ = putOnFace(*button_, makeLabel("", fonts::kBold, 30));
}

void ProductRow::setPicture(Ref<Sprite> picture, float height, Ref<Sprite> plate) {
    if (pictureSlot_) pictureSlot_->removeFromParent();
    picture_ = std::move(picture);
    pictureSlot_ = plate ? plate : picture_;
    pictureSlot_->setScale(height * board_->height() / pictureSlot_->height());
    if (plate) {
        pictureBox_ = plate->contentSize() * 0.8f;
        putInMiddle(*plate, picture_);
        if (picture_->width() > plate->width() || picture_->height() > plate->height()) fitInto(*picture_, pictureBox_);
    } else {
        pictureBox_ = picture_->bounds().size();
    }
    put(*board_, pictureSlot_, {pictureSlot_->bounds().width / 2 + kTextGap, board_->height() / 2});
}

void ProductRow::loadPicture(const std::string& address, const std::string& breadcrumb) {
    loads_.cancelAll();
    loads_.setBreadcrumb(breadcrumb);
    const auto showIt = [this](const Ref<Texture>& texture) {
        if (!picture_) return;
        picture_->setTexture(texture);
        picture_->setContentSize(texture->size());
        fitInto(*picture_, pictureBox_);
    };
    loads_.load(address, showIt, lifetimes::kHalfYear);
}

void ProductRow::setLines(const ProductLines& lines) {
    showLines(lines, *upper_, *lower_, {textLeft(), board_->height() / 2}, textRight() - textLeft());
}

void ProductRow::setPrice(const std::string& price) {
    button_->setColor(price.empty() ? colors::grey : colors::white);
    price_->setString(price);
    shrinkToWidth(*price_, 0.88f * button_->width());
}

float ProductRow::textLeft() const { return (pictureSlot_ ? pictureSlot_->bounds().right() : 0) + kTextGap; }

float ProductRow::textRight() const { return button_->bounds().x - kTextGap; }
