#pragma once

#include "engine/widgets/menu.h"
#include "store/parts/offer_banner.h"
#include "store/rules/shelf.h"
#include "widgets/panels/product_list.h"

// The box that all three stores use. It has a yellow header with the title, and below the header a banner for the best
// offer and a list of the other products. A tap on the banner or on a row starts the purchase. The controller reports
// the result to the player.
class StoreBox : public engine::Node {
public:
    static constexpr float kShopWidth = 560;

    struct Look {
        Goods goods;
        const char* title;
        float titleSize;
        float headerShare;  // as a fraction of the box's height
        OfferBanner::Look banner;
        ProductList::Rows rows;
    };
    StoreBox(const Look& look, engine::Size screen);

    // Returns the final y position of the box. The box starts above this position and slides down.
    float restingY() const { return restingY_; }
    engine::Node& header() const { return *headerBackground_; }
    // Moves the title to the top of the header to make space for other content. Returns the y position of the title's
    // lower edge.
    float raiseTitle();

    // Adds a button below the box that opens the offer wall. The button is hidden until
    // `setOfferWallButtonVisible(true)`.
    void addFreeButton(engine::Ref<engine::Sprite> reward);
    void showFreeButton(bool shown);

    void setProductList(const ProductAndOfferInfoStruct& record);
    const Shelf& shelf() const { return storeList_; }
    const ProductInfoStruct* featured() const { return storeList_.featured(); }
    // The banner is visible if there is a featured product. Each store sets the content of its banner.
    OfferBanner& banner() const { return *offerButton_; }
    void letBannerGiveWay();
    void reloadList() { productTable_->view().reload(); }

private:
    enum class Button { Banner, Free };
    // Button::Banner buys the featured product. Button::OfferWall opens the offer wall.
    void buttonPressed(Button sender);
    void tapJoyButtonSelector(Button sender);  // plays a sound for Button::OfferWall, then calls buttonPressed()

    Goods goods_;
    float restingY_;
    Shelf storeList_;
    engine::Ref<engine::Node> headerBackground_;
    engine::Ref<engine::Node> title_;
    engine::Ref<engine::Node> bodyBackground_;
    engine::Ref<engine::Menu> offerMenu_;
    engine::Ref<OfferBanner> offerButton_;
    engine::Ref<ProductList> productTable_;
    engine::Ref<engine::MenuItem> freeButton_;
};

// Shows the featured product in the banner, with the same texts and the same kind of picture as a row of the list.
void describeFeatured(StoreBox& box);
