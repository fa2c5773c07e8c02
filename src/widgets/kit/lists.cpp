#include "widgets/kit/lists.h"

void reloadKeepingOffset(engine::ListView& list) {
    const engine::Vec2 fromTop = list.offset() - list.minOffset();
    list.reload();
    list.setOffset(list.minOffset() + fromTop);
}
