#pragma once

#include <string>

#include "engine/pictures/nine_slice.h"
#include "widgets/kit/lists.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/picture_downloads.h"

// Returns a product title without the name of the game, which the store appends in brackets.
std::string titleWithoutAppName(const std::string& title);

// The two lines of text for a product. The title "Bag: 20 energy" gives the lines "Bag" and " 20 ENERGY". Both lines
// are empty if the title has no colon.
struct ProductTextLines {
    std::string upperLine;
    std::string lowerLine;
};
ProductTextLines splitProductTitle(const std::string& title);
// Shows the lines in two left-aligned labels, one above and one below the point `leftCenter`. Scales down lines that
// are wider than `maxWidth`.
void showProductTextLines(const ProductTextLines& lines, QuobiLabel& upperLabel, QuobiLabel& lowerLabel,
                          engine::Vec2 leftCenter, float maxWidth);

// A list row for one product, with a picture, two lines of text and the price. ProductList handles taps on the row.
//
//     auto row = create<ProductRow>(ProductRow::Style{});
//     row->setPicture(makeSprite("yq_energy_carrot.png"), 1.1f);
//     row->loadPicture(url);
//     row->setTextLines(splitProductTitle(product.title));
//     row->setPrice(product.price);
class ProductRow : public CustomTableViewCell {
public:
    struct Style {
        float listWidth = 558;
        float backgroundHeightScale = 0.9f;  // relative to the height of the background's picture
        float upperLineFontSize = 28;
        float lowerLineFontSize = 32;
        float priceButtonScale = 0.9f;
    };
    explicit ProductRow(Style style);

    // Shows a picture at the left end of the row. `relativeHeight` is a multiple of the height of the row's background.
    // If `pictureBackground` is given, it gets this height and the picture is placed on it.
    void setPicture(engine::Ref<engine::Sprite> picture, float relativeHeight,
                    engine::Ref<engine::Sprite> pictureBackground = nullptr);
    // Downloads a picture, which then replaces the current one. If `url` is empty, the current picture stays. When the
    // download ends, `crashLogMessage` is sent to the crash reporter.
    void loadPicture(const std::string& url, const std::string& crashLogMessage = "");
    // Call this after `setPicture`, because the text begins at the right edge of the picture.
    void setTextLines(const ProductTextLines& lines);
    // If `price` is empty, the price button is grey.
    void setPrice(const std::string& price);

    // For derived rows that show other texts. The texts belong on the row's background, between `textLeftEdge` and
    // `textRightEdge`.
    engine::NineSlice& rowBackground() const { return *rowBackground_; }
    float textLeftEdge() const;
    float textRightEdge() const;

private:
    engine::Ref<engine::NineSlice> rowBackground_;
    engine::Ref<engine::Node> pictureSlot_;
    engine::Ref<engine::Sprite> picture_;
    engine::Size maxPictureSize_;
    engine::Ref<QuobiLabel> upperLineLabel_;
    engine::Ref<QuobiLabel> lowerLineLabel_;
    engine::Ref<engine::Sprite> priceButton_;
    engine::Ref<QuobiLabel> priceLabel_;
    PictureDownloads downloads_;
};
