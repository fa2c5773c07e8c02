/*
 * Converts a screen to its scene node at run time.
 */
#include "controller/screens/screen.h"

#include "engine/scene/node.h"

// The cast goes sideways between two bases, and throws std::bad_cast if the object is no node.
engine::Node& Screen::node() { return dynamic_cast<engine::Node&>(*this); }
