#pragma once

#include <string>

#include "widgets/kit/quobi_label.h"

// Sets a text from the server at this size, or as much smaller as it takes to stay within the box.
void setFittedText(QuobiLabel& label, const std::string& text, int fontSize, engine::Size box);
