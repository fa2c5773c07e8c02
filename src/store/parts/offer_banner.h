#pragma once

#include "engine/widgets/menu_item.h"
#include "store/parts/store_picture.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/panels/product_row.h"

// A button above the product list of a store for the best offer. It shows a picture, one or two lines of text, and the
// price.
class OfferBanner : public engine::MenuItem {
public:
    struct Look {
        engine::Ref<engine::NineSlice> ground;
        engine::Ref<engine::Sprite> picture;
        float upperSize = 28;
        float lowerSize = 32;
        float priceSize = 40;
    };
    OfferBanner(const Look& look, float width, Handler whenTapped);

    // If the lower line is empty, the upper line is vertically centered.
    void show(const ProductLines& lines, const std::string& price);
    void setPicture(engine::Ref<engine::Sprite> picture) { offerIcon_->show(std::move(picture)); }
    void loadPicture(const std::string& address) { offerIcon_->load(address); }

private:
    // Returns the y position of the banner's center, not counting the thick lower edge of the background picture.
    float middle() const { return height() / 2 + 3; }

    engine::Ref<StorePicture> offerIcon_;
    engine::Ref<QuobiLabel> offerTitleLabel_;
    engine::Ref<QuobiLabel> offerSubtitleLabel_;
    engine::Ref<engine::Node> pricePlate_;
    engine::Ref<QuobiLabel> offerPriceLabel_;
};
