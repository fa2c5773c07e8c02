/*
 * Builds the frame that a store fills: header, body, banner, list and an optional button below.
 * setProductList() selects the products of this box's kind, shows or hides the banner and gives
 * the list the space that is left. showFeaturedProduct() reads the result, so it has to be called
 * afterwards. Taps on the banner and the button end in buttonPressed(), which passes them to the
 * controller's store.
 */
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
constexpr float kMaxHeaderHeight = 350;
constexpr float kListWidth = 558;
constexpr float kListBottom = 30;
constexpr float kMargin = 10;

Ref<NineSlice> makeTinted(std::string_view frame, Color tint, float height) {
    const auto picture = makeNineSlice(frame, {StoreBox::kBoxWidth, height});
    picture->setColor(tint);
    return picture;
}

// Returns the URL of the product's picture for the banner. If the server has sent several pictures for the product, the
// banner uses the last one, and the rows of the list use the first one.
std::string bannerPictureUrl(const std::string& productId) {
    // The loop goes on after a match, so that the last one wins. Without a match the URL is empty,
    // and the banner keeps its current picture.
    std::string url;
    for (const ProductIdUrlStruct& picture : controller().store().getProductIdURlVector()) {
        if (picture.productid == productId) url = picture.url;
    }
    return url;
}

}  // namespace

// On a screen 1000 high, the box is 840 high, starts at y = 200 and rests at y = 100.
StoreBox::StoreBox(const Style& style, Size screen) : productKind_(style.productKind), restingY_(0.1f * screen.height) {
    setContentSize({kBoxWidth, 0.84f * screen.height});
    setPosition({(screen.width - kBoxWidth) / 2, 0.2f * screen.height});

    // With a share of 0.4, a box 840 high gets a header of 336. A box 1000 high would get 400 and
    // is limited to 350.
    const float headerHeight = std::min(style.headerHeightShare * height(), kMaxHeaderHeight);
    headerBackground_ = makeTinted("yq_ui_shop_ui_flip_bg.png", kHeaderTint, headerHeight);
    put(*this, headerBackground_, {width() / 2, height() - headerHeight / 2});
    titleLabel_ =
        putInCenter(header(), makeLabel(style.title, fonts::kBold, style.titleFontSize, palette::kOrangeText));

    // The body takes the rest of the height, so its lower edge is the box's lower edge.
    // setProductList() relies on this when it uses heights in the body for the list, which is a
    // child of the box.
    bodyBackground_ = putBelow(header(), makeTinted("yq_ui_shop_ui_bg.png", kBodyTint, height() - headerHeight), 0);
    offerBanner_ = create<OfferBanner>(style.banner, 0.95f * width(), [this] { tapJoyButtonSelector(Button::Banner); });
    offerBanner_->setPosition({width() / 2, bodyBackground_->height() - kMargin - offerBanner_->height() / 2});
    offerBanner_->setVisible(false);
    offerMenu_ = put(*bodyBackground_, create<Menu>(offerBanner_));

    // The list has no height until setProductList() sets it.
    productList_ = put(*this, create<ProductList>(Size{kListWidth, 0}, style.rows), {0, kListBottom});
    productList_->view().setBounces(false);
}

float StoreBox::layOutTitleAtTop() {
    titleLabel_->setY(header().height() - kMargin - titleLabel_->height() / 2);
    return titleLabel_->bounds().y;
}

void StoreBox::addOfferWallButton(Ref<Sprite> rewardPicture) {
    offerWallButton_ = makeButton("shop_t_btn.png", [this] { buttonPressed(Button::OfferWall); });
    const float middle = offerWallButton_->height() / 2;
    putLeftAligned(*offerWallButton_, makeLabel("FREE", fonts::kBold, 25), {20, middle});
    put(*offerWallButton_, rewardPicture, {offerWallButton_->width() - rewardPicture->width() / 2 - 15, middle});
    // The negative y puts the button below the box, with its upper edge at the box's lower edge.
    offerWallButton_->setPosition({width() / 2, -middle});
    acceptTouchesOnStoreMenu(*put(*this, create<Menu>(offerWallButton_)));
    setOfferWallButtonVisible(false);
}

void StoreBox::setOfferWallButtonVisible(bool visible) {
    // The button is null in a box for which addOfferWallButton() was not called.
    if (!offerWallButton_) return;
    offerWallButton_->setVisible(visible);
    offerWallButton_->setEnabled(visible);
}

void StoreBox::setProductList(const ProductAndOfferInfoStruct& catalog) {
    storeProducts_ = selectProducts(productKind_, catalog);
    offerBanner_->setVisible(storeProducts_.hasFeaturedProduct);
    // With a body 500 high and the banner's lower edge at 400, the list is 400 - 30 = 370 high.
    // Without a banner, it is 470.
    const float listTop = storeProducts_.hasFeaturedProduct ? offerBanner_->bounds().y : bodyBackground_->height();
    productList_->view().setContentSize({kListWidth, listTop - kListBottom});
    productList_->setProducts(storeProducts_.rows());
}

void StoreBox::shrinkBannerWhenPressed() { acceptTouchesOnStoreMenu(*offerMenu_); }

void StoreBox::buttonPressed(Button sender) {
    if (sender == Button::OfferWall) {
        controller().store().getChipsForFreePressed(
            productKind_ == ProductKind::Coins ? roles::Store::kOfferWallForCoins : roles::Store::kOfferWallForEnergy);
    } else if (featuredProduct()) {
        controller().store().purchaseProduct(*featuredProduct());
    }
}

void StoreBox::tapJoyButtonSelector(Button sender) {
    if (sender == Button::OfferWall) playTapSound();
    buttonPressed(sender);
}

void showFeaturedProduct(StoreBox& box) {
    const ProductInfoStruct* product = box.featuredProduct();
    // Without a featured product the banner is hidden, so its old content can stay.
    if (!product) return;
    box.banner().show(splitProductTitle(product->title), product->price);
    box.banner().loadPicture(bannerPictureUrl(product->productId));
}
