#pragma once

#include <glib-object.h>

#include <memory>

// A smart pointer for members that own an object of a C library. Local variables use g_autoptr instead.
namespace engine {

template <auto free>
struct FunctionDeleter {
    void operator()(auto* object) const { free(object); }
};

template <typename Object, auto free = g_object_unref>
using Owned = std::unique_ptr<Object, FunctionDeleter<free>>;

}  // namespace engine
