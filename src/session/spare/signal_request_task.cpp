#include "session/spare/signal_request_task.h"

#include <map>

namespace buzz {

std::string SignalRequestTask::NextId() {
    static std::map<std::string_view, int> next;  // These counters are never reset, so each id is unique.
    return std::string(id_prefix_) + std::to_string(next[id_prefix_]++);
}

}  // namespace buzz
