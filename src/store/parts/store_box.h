#pragma once

#include "engine/widgets/menu.h"
#include "store/parts/offer_banner.h"
#include "store/rules/store_products.h"
#include "widgets/panels/product_list.h"

// The box that all three stores use. It has a yellow header with the title, and below the header a banner for the best
// offer and a list of the other products. A tap on the banner or on a row starts the purchase. The controller reports
// errors to the player.
class StoreBox : public engine::Node {
public:
    static constexpr float kBoxWidth = 560;

    struct Style {
        ProductKind productKind;
        const char* title;
        float titleFontSize;
        float headerHeightShare;  // as a fraction of the box's height
        OfferBanner::Style banner;
        ProductList::RowFactory rows;
    };
    StoreBox(const Style& style, engine::Size screen);

    // Returns the final y position of the box. The box starts above this position and slides down.
    float restingY() const { return restingY_; }
    engine::Node& header() const { return *headerBackground_; }
    // Moves the title to the top of the header to make space for other content. Returns the y position of the title's
    // lower edge.
    float layOutTitleAtTop();

    // Adds a button below the box that opens the offer wall. The button is hidden until
    // `setOfferWallButtonVisible(true)`.
    void addOfferWallButton(engine::Ref<engine::Sprite> rewardPicture);
    void setOfferWallButtonVisible(bool visible);

    void setProductList(const ProductAndOfferInfoStruct& catalog);
    const StoreProducts& products() const { return storeProducts_; }
    const ProductInfoStruct* featuredProduct() const { return storeProducts_.featuredProduct(); }
    // The banner is visible if there is a featured product. Each store sets the content of its banner.
    OfferBanner& banner() const { return *offerBanner_; }
    void shrinkBannerWhenPressed();
    void reloadProductList() { productList_->view().reload(); }

private:
    enum class Button { Banner, OfferWall };
    // Button::Banner buys the featured product. Button::OfferWall opens the offer wall.
    void buttonPressed(Button sender);
    void tapJoyButtonSelector(Button sender);  // plays a sound for Button::OfferWall, then calls buttonPressed()

    ProductKind productKind_;
    float restingY_;
    StoreProducts storeProducts_;
    engine::Ref<engine::Node> headerBackground_;
    engine::Ref<engine::Node> titleLabel_;
    engine::Ref<engine::Node> bodyBackground_;
    engine::Ref<engine::Menu> offerMenu_;
    engine::Ref<OfferBanner> offerBanner_;
    engine::Ref<ProductList> productList_;
    engine::Ref<engine::MenuItem> offerWallButton_;
};

// Shows the featured product in the banner, with the same texts and the same kind of picture as a row of the list.
void showFeaturedProduct(StoreBox& box);
