#pragma once

#include <glib-object.h>

#include <memory>

// What a member holds of the libraries' objects. What lives as long as a function has g_autoptr.
namespace engine {

template <auto free>
struct FreeBy {
    void operator()(auto* object) const { free(object); }
};

template <typename Object, auto free = g_object_unref>
using Owned = std::unique_ptr<Object, FreeBy<free>>;

}  // namespace engine
