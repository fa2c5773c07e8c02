#pragma once

#include "engine/widgets/menu_item.h"
#include "store/parts/store_picture.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/panels/product_row.h"

// A button above the product list of a store for the best offer. It shows a picture, one or two lines of text, and the
// price.
class OfferBanner : public engine::MenuItem {
public:
    struct Style {
        engine::Ref<engine::NineSlice> background;
        engine::Ref<engine::Sprite> picture;
        float upperLineFontSize = 28;
        float lowerLineFontSize = 32;
        float priceFontSize = 40;
    };
    OfferBanner(const Style& style, float width, Handler onTapped);

    // If the lower line is empty, the upper line is vertically centered.
    void show(const ProductTextLines& lines, const std::string& price);
    void setPicture(engine::Ref<engine::Sprite> picture) { offerIcon_->show(std::move(picture)); }
    void loadPicture(const std::string& url) { offerIcon_->load(url); }

private:
    // Returns the y position of the banner's center, not counting the thick lower edge of the background picture.
    float faceCenterY() const { return height() / 2 + 3; }

    engine::Ref<StorePicture> offerIcon_;
    engine::Ref<QuobiLabel> offerTitleLabel_;
    engine::Ref<QuobiLabel> offerSubtitleLabel_;
    engine::Ref<engine::Node> pricePlate_;
    engine::Ref<QuobiLabel> offerPriceLabel_;
};
