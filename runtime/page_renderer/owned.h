#pragma once

#include <glib-object.h>

#include <memory>

// A smart pointer that owns an object of a C library. Members cannot use g_autoptr, which is for local variables.
namespace engine {

template <auto free>
struct FunctionDeleter {
    void operator()(auto* object) const { free(object); }
};

template <typename Object, auto free = g_object_unref>
using Owned = std::unique_ptr<Object, FunctionDeleter<free>>;

}  // namespace engine
