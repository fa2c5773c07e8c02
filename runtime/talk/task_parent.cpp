#include "talk/task_parent.h"

#include "talk/task.h"

namespace talk_base {

void TaskParent::StopAndDeleteChildren() {
    while (!children_.empty()) children_.back()->StopAndDelete();
}

}  // namespace talk_base
