#pragma once

#include <string>

#include "engine/pictures/nine_slice.h"
#include "widgets/kit/lists.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/picture_loads.h"

// A store's title without the name of the game, which the store appends in brackets.
std::string productName(const std::string& title);

// "Bag: 20 energy" is "Bag" over " 20 ENERGY". A name without a colon gives two empty lines.
struct ProductLines {
    std::string upper;
    std::string lower;
};
ProductLines productLines(const std::string& title);
// Writes them into two labels that are placed by their left edges, above and below `left` and no wider than `width`.
void showLines(const ProductLines& lines, QuobiLabel& upper, QuobiLabel& lower, engine::Vec2 left, float width);

// One thing to buy in a list: picture, two lines of text, price. The whole row is tapped; see ProductList.
//
//     auto row = create<ProductRow>(ProductRow::Look{});
//     row->setPicture(makeSprite("yq_energy_carrot.png"), 1.1f);
//     row->loadPicture(address);
//     row->setLines(productLines(product.title));
//     row->setPrice(product.price);
class ProductRow : public CustomTableViewCell {
public:
    struct Look {
        float listWidth = 558;
        float holderHeight = 0.9f;  // of its picture's own
        float upperSize = 28;
        float lowerSize = 32;
        float buttonScale = 0.9f;
    };
    explicit ProductRow(Look look);

    // At the left end, `height` times as high as the holder. With a plate, that has this height, and the picture
    // lies on it.
    void setPicture(engine::Ref<engine::Sprite> picture, float height, engine::Ref<engine::Sprite> plate = nullptr);
    // Takes the place of the picture when it comes. An empty address does nothing. The crash reporter is told
    // the breadcrumb then, if there is one.
    void loadPicture(const std::string& address, const std::string& breadcrumb = "");
    void setLines(const ProductLines& lines);  // after the picture
    void setPrice(const std::string& price);   // without one it looks as if it could not be bought

    // For a store that writes other texts on it, between these two edges.
    engine::NineSlice& board() const { return *board_; }
    float textLeft() const;
    float textRight() const;

private:
    engine::Ref<engine::NineSlice> board_;
    engine::Ref<engine::Node> pictureSlot_;
    engine::Ref<engine::Sprite> picture_;
    engine::Size pictureBox_;
    engine::Ref<QuobiLabel> upper_;
    engine::Ref<QuobiLabel> lower_;
    engine::Ref<engine::Sprite> button_;
    engine::Ref<QuobiLabel> price_;
    PictureLoads loads_;
};
