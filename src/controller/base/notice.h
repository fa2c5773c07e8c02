#pragma once

#include <memory>

namespace roles {

struct NoticeText;

// Handle of a message without buttons that covers the screen. The message disappears at the latest when the last copy
// of the handle is destroyed, which may happen on any thread. The code that needs the message keeps the handle, for
// example the callback that waits for a reply.
using Notice = std::shared_ptr<const NoticeText>;

}  // namespace roles
