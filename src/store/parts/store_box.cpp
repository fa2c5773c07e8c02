#include "store/parts/store_box.h"

#include <algorithm>

#include "controller/economy/store.h"
#include "controller/game_controller.h"
#include "store/parts/store_touches.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr Color kHeaderTint{255, 228, 0};
constexpr Color kBodyTint{253, 255, 209};
// On a tall phone, the header does not become higher than this. The list gets the remaining space.
constexpr float kTallestHeader = 350;
constexpr float kListWidth = 558;
constexpr float kListBottom = 30;
constexpr float kMargin = 10;

Ref<NineSlice> makeTinted(std::string_view frame, Color tint, float height) {
    const auto picture = makeNineSlice(frame, {StoreBox::kShopWidth, height});
    picture->setColor(tint);
    return picture;
}

// Returns the URL of the product's picture for the banner. If the server has sent several pictures for the product, the
// banner uses the last one, and the rows of the list use the first one.
std::string bannerPictureAddress(const std::string& productId) {
    std::string address;
    for (const ProductIdUrlStruct& picture : controller().store().getProductIdURlVector()) {
        if (picture.productid == productId) address = picture.url;
    }
    return address;
}

}  // namespace

StoreBox::StoreBox(const Look& look, Size screen) : goods_(look.goods), restingY_(0.1f * screen.height) {
    setContentSize({kShopWidth, 0.84f * screen.height});
    setPosition({(screen.width - kShopWidth) / 2, 0.2f * screen.height});

    const float headerHeight = std::min(look.headerShare * height(), kTallestHeader);
    headerBackground_ = makeTinted("yq_ui_shop_ui_flip_bg.png", kHeaderTint, headerHeight);
    put(*this, headerBackground_, {width() / 2, height() - headerHeight / 2});
    title_ = putInMiddle(header(), makeLabel(look.title, fonts::kBold, look.titleSize, palette::kOrangeText));

    bodyBackground_ = putBelow(header(), makeTinted("yq_ui_shop_ui_bg.png", kBodyTint, height() - headerHeight), 0);
    offerButton_ = create<OfferBanner>(look.banner, 0.95f * width(), [this] { tapJoyButtonSelector(Button::Banner); });
    offerButton_->setPosition({width() / 2, bodyBackground_->height() - kMargin - offerButton_->height() / 2});
    offerButton_->setVisible(false);
    offerMenu_ = put(*bodyBackground_, create<Menu>(offerButton_));

    productTable_ = put(*this, create<ProductList>(Size{kListWidth, 0}, look.rows), {0, kListBottom});
    productTable_->view().setBounces(false);
}

float StoreBox::raiseTitle() {
    title_->setY(header().height() - kMargin - title_->height() / 2);
    return title_->bounds().y;
}

void StoreBox::addFreeButton(Ref<Sprite> reward) {
    freeButton_ = makeButton("shop_t_btn.png", [this] { buttonPressed(Button::Free); });
    const float middle = freeButton_->height() / 2;
    putFromLeft(*freeButton_, makeLabel("FREE", fonts::kBold, 25), {20, middle});
    put(*freeButton_, reward, {freeButton_->width() - reward->width() / 2 - 15, middle});
    freeButton_->setPosition({width() / 2, -middle});
    acceptTouchesOnStoreMenu(*put(*this, create<Menu>(freeButton_)));
    showFreeButton(false);
}

void StoreBox::showFreeButton(bool shown) {
    if (!freeButton_) return;
    freeButton_->setVisible(shown);
    freeButton_->setEnabled(shown);
}

void StoreBox::setProductList(const ProductAndOfferInfoStruct& record) {
    storeList_ = shelfOf(goods_, record);
    offerButton_->setVisible(storeList_.hasFeatured);
    const float listTop = storeList_.hasFeatured ? offerButton_->bounds().y : bodyBackground_->height();
    productTable_->view().setContentSize({kListWidth, listTop - kListBottom});
    productTable_->setProducts(storeList_.rows());
}

void StoreBox::letBannerGiveWay() { acceptTouchesOnStoreMenu(*offerMenu_); }

void StoreBox::buttonPressed(Button sender) {
    if (sender == Button::Free) {
        controller().store().getChipsForFreePressed(goods_ == Goods::Coins ? roles::Store::kFreeCoins
                                                                           : roles::Store::kFreeEnergy);
    } else if (featured()) {
        controller().store().purchaseListed(*featured());
    }
}

void StoreBox::tapJoyButtonSelector(Button sender) {
    if (sender == Button::Free) playTapSound();
    buttonPressed(sender);
}

void describeFeatured(StoreBox& box) {
    const ProductInfoStruct* product = box.featured();
    if (!product) return;
    box.banner().show(productLines(product->title), product->price);
    box.banner().loadPicture(bannerPictureAddress(product->productId));
}
