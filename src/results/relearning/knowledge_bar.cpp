/*
 * Splits the meter into equal segments with fixed colors and pairs them with the categories by
 * position, so the order of the categories decides which color each one gets.
 */
#include "results/relearning/knowledge_bar.h"

#include <array>

#include "platform/text/read_number.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr std::array<Color, 6> kSegmentColors{
    {{102, 91, 108}, {193, 126, 0}, {102, 40, 175}, {234, 85, 85}, {39, 183, 111}, {177, 0, 255}}};

std::string inThousands(const std::string& figure) {
    const std::int64_t value = quobi::readInt64(figure);
    // The division drops the remainder, so "1999" becomes "1k". A smaller figure keeps its
    // original text.
    return value >= 1000 ? std::to_string(value / 1000) + "k" : figure;
}

}  // namespace

std::string parseLabelData(const std::string& text) {
    const auto slash = text.find('/');
    if (slash == std::string::npos) return text;
    return inThousands(text.substr(0, slash)) + "/" + inThousands(text.substr(slash + 1));
}

void fillGanttBarChart(Node& meter, const RelearningStruct& statistics) {
    const auto& categories = statistics.category_map_data;
    // The segments are slightly less high than the meter, so that the frame covers their upper and lower edges.
    constexpr float kInset = 1;
    const Size size{meter.width() / kSegmentColors.size(), meter.height() - 2 * kInset};
    for (std::size_t index = 0; index < kSegmentColors.size(); ++index) {
        const auto segment =
            put(meter, create<ColorLayer>(kSegmentColors[index], size), {index * size.width, kInset}, -1);
        // A missing category and one with an empty text both show "NA", so the meter is always
        // filled. Categories after the sixth are ignored.
        const bool known = index < categories.size() && !categories[index].second.empty();
        const auto label = makeLabel(known ? parseLabelData(categories[index].second) : "NA", fonts::kBold, 22);
        shrinkToWidth(*putInCenter(*segment, label), 0.9f * size.width);
    }
}
