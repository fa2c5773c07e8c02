#pragma once

#include <string>

inline std::string repeated(const std::string& text, int times) {
    std::string all;
    while (times-- > 0) all += text;
    return all;
}

// Returns a page of 11 kB that takes half a minute to draw. It has thousands of layers with round borders, inside boxes
// that clip them at their round corners.
inline std::string makeCostlyPage() {
    return "<style>div { height: 700px; border-radius: 9px; overflow: hidden } "
           "p { height: 600px; margin: 0 0 -618px; border: 9px solid red; border-radius: 99px }</style>" +
           repeated("<div>", 55) + repeated("<p>", 3500);
}
