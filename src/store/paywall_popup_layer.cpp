/*
 * Builds a popup from top to bottom: heading, subtitle, then a list that fills the space down to a
 * margin. The panel's size determines the size of the box and the list's width. setProductList()
 * fills the list with the products that the offer names, and reopening the popup reloads the rows.
 */
#include "store/paywall_popup_layer.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

// Returns the height of the free space below the heading.
float addHeading(Node& box) {
    const auto head = put(box, makeNineSliceFromFile("yq_powerups_popup_head.png"), box.at(0.5f, 1));
    head->setScaleX(box.width() / head->width());
    const auto title =
        makeParagraph("You are running out of power ups", fonts::kBold, 26, colors::white, 0.8f * head->width());
    put(*head, title, head->at(0.5f, 0.25f));
    const auto subtitle = makeParagraph("Buy power ups from the discounted offers below [limited time only]",
                                        fonts::kMedium, 24, colors::black, 0.9f * head->width());
    // The subtitle's lower edge becomes the upper edge of the list.
    return putBelow(*head, subtitle, 4)->bounds().y;
}

ProductList::RowFactory makeOfferRowFactory() {
    // The function sees the row but not the product, so it sets the same picture for each offer.
    const auto putIcon = [](ProductRow& row) { row.setPicture(Sprite::fromFile("yq_rl_unlimited-icon.png"), 0.9f); };
    return ProductList::makePictureRowFactory("PaywallPopupLayer", {}, putIcon);
}

}  // namespace

PaywallPopupLayer::PaywallPopupLayer() : SlidePanelOf({.closeTrigger = CloseTrigger::TouchOutside}) {
    // On a panel of 1010 by 1800, the box is 870 by 930.
    const Size boxSize{width() * 435 / 505, height() * 465 / 900};
    const auto box = put(*this, makeNineSlice("popopbg.png", boxSize), at(0.5f, 0.7f));
    setBox(box, height() / 2);

    const float listTop = addHeading(*box);
    // On a panel 900 high, the list ends 50 above the box's lower edge.
    const float listBottom = height() * 50 / 900;
    const Size listSize{width() * 420 / 506, listTop - listBottom};
    productList_ = create<ProductList>(listSize, makeOfferRowFactory());
    put(*box, productList_, {(box->width() - listSize.width) / 2, listBottom});

    put(*box, makeNineSliceFromFile("yq_powerups_onlyforyou_tag.png"), box->at(0.5f, 0));
}

void PaywallPopupLayer::setProductList(SharedProducts products, const PaywallInfoStruct& offer) {
    // Without products, the list stays as it is.
    if (!products) return;
    productList_->setProducts(findProducts(offer.sku_list, *products));
}

void PaywallPopupLayer::onShow(bool isReopened) {
    if (isReopened) productList_->view().reload();
}
