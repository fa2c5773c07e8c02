#pragma once

#include <string>
#include <string_view>

// The addresses that a page names.
namespace engine {

// http or https.
bool isWebAddress(std::string_view address);

// What a reference means that stands in the file at `base`. One with a scheme of its own stays as it is; "" when it
// means nothing.
std::string resolveAddress(const std::string& base, const std::string& reference);

}  // namespace engine
