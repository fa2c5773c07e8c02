#pragma once

#include "engine/widgets/menu.h"
#include "store/parts/offer_banner.h"
#include "store/rules/shelf.h"
#include "widgets/panels/product_list.h"

// The box of the three stores: a yellow header with the title, and a cream body with the best buy above the list of
// the other products. A tap on either buys; how that ends is the controller's to tell.
class StoreBox : public engine::Node {
public:
    static constexpr float kShopWidth = 560;

    struct Look {
        Goods goods;
        const char* title;
        float titleSize;
        float headerShare;  // of the box's height
        OfferBanner::Look banner;
        ProductList::Rows rows;
    };
    StoreBox(const Look& look, engine::Size screen);

    // It begins higher up, and drops to here.
    float restingY() const { return restingY_; }
    engine::Node& header() const { return *headerBackground_; }
    // For a header that holds more than the title: that goes to the top. Gives the height of its lower edge.
    float raiseTitle();

    // Hangs under the box, hidden until the offer wall is known to be there.
    void addFreeButton(engine::Ref<engine::Sprite> reward);
    void showFreeButton(bool shown);

    void setProductList(const ProductAndOfferInfoStruct& record);
    const Shelf& shelf() const { return storeList_; }
    const ProductInfoStruct* featured() const { return storeList_.featured(); }
    // Shown while there is a featured product; what it says of that is the store's to write.
    OfferBanner& banner() const { return *offerButton_; }
    void letBannerGiveWay();  // under the finger
    void reloadList() { productTable_->view().reload(); }

private:
    enum class Button { Banner, Free };
    // The banner buys the featured product; the other opens the offer wall.
    void buttonPressed(Button sender);
    void tapJoyButtonSelector(Button sender);  // the same, but the offer wall opens with a sound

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

// For the stores whose banners show a product as their rows do: two lines, and the server's picture.
void describeFeatured(StoreBox& box);
