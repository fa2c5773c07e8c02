#pragma once

#include <string>

#include "widgets/kit/quobi_label.h"

// Sets a text from the server. Reduces the font size from `maxFontSize` until the text fits into `maxSize`.
void setFittedText(QuobiLabel& label, const std::string& text, int maxFontSize, engine::Size maxSize);
