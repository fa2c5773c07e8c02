#pragma once

#include <memory>

namespace roles {

struct NoticeText;

// A message without a button, which covers the screen for as long as its cause holds this: the closure that takes a
// reply, the way to a table. Copies share it. Any thread may let go of the last one, and the message goes with it.
using Notice = std::shared_ptr<const NoticeText>;

}  // namespace roles
