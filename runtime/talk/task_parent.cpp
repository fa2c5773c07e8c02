#include "talk/task_parent.h"

#include "talk/task.h"

namespace talk_base {

void TaskParent::EndChildren() {
    while (!children_.empty()) children_.back()->End();
}

}  // namespace talk_base
