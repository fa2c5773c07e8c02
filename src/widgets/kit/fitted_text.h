#pragma once

#include <string>

#include "widgets/kit/quobi_label.h"

// Sets the label's text, and makes it fit into `maxSize`: reduces the font size from `maxFontSize` and, if that is not
// enough, scales the label down.
void setFittedText(QuobiLabel& label, const std::string& text, int maxFontSize, engine::Size maxSize);
