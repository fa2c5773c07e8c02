#pragma once

#include "engine/widgets/menu_item.h"
#include "store/parts/store_picture.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/panels/product_row.h"

// The best buy of a store, above its list: a picture, one or two lines and the price, all one button.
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

    // Without a lower line, the upper one stands in the middle.
    void show(const ProductLines& lines, const std::string& price);
    void setPicture(engine::Ref<engine::Sprite> picture) { offerIcon_->show(std::move(picture)); }
    void loadPicture(const std::string& address) { offerIcon_->load(address); }

private:
    float middle() const { return height() / 2 + 3; }  // of its face, which lies on a thick lower edge

    engine::Ref<StorePicture> offerIcon_;
    engine::Ref<QuobiLabel> offerTitleLabel_;
    engine::Ref<QuobiLabel> offerSubtitleLabel_;
    engine::Ref<engine::Node> pricePlate_;
    engine::Ref<QuobiLabel> offerPriceLabel_;
};
