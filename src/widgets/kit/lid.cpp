/*
 * Asks a callback at the start of each touch whether to claim it, so the cover opens and closes
 * without being removed.
 */
#include "widgets/kit/lid.h"

#include <limits>

#include "widgets/kit/touches.h"

using namespace engine;

Lid::Lid(std::function<bool()> isClosed) : isClosed_(std::move(isClosed)) {
    swallowTouches(*this)->began = [this](Touch&) { return isClosed_(); };
}

void Lid::putOn(Node& node, std::function<bool()> isClosed) {
    node.addChild(create<Lid>(std::move(isClosed)), std::numeric_limits<int>::max());
}
