/*
 * Builds an input method as a GObject class registered at run time, deriving from the one of
 * WebKit. Focus events arrive through overridden class methods and are passed to a C++ callback,
 * which each instance owns from its creation until its finalization.
 */
#include "typing.h"

#include <utility>

namespace engine {
namespace {

// The parent must stay the first member, because the casts between the two types rely on a shared
// address.
struct PageInputMethod {
    WebKitInputMethodContext parent;
    // A pointer, because GObject allocates the instance without running C++ constructors.
    std::function<void(bool)>* onFocusChanged;
};

struct PageInputMethodClass {
    WebKitInputMethodContextClass parent;
};

void notifyFocusChanged(WebKitInputMethodContext* typing, bool hasFocus) {
    (*reinterpret_cast<PageInputMethod*>(typing)->onFocusChanged)(hasFocus);
}

void finalizeInputMethod(GObject* typing) {
    delete reinterpret_cast<PageInputMethod*>(typing)->onFocusChanged;
    // Looks up the parent class by its type, so that the parent can release its own part last.
    G_OBJECT_CLASS(g_type_class_peek(WEBKIT_TYPE_INPUT_METHOD_CONTEXT))->finalize(typing);
}

void initializeInputMethodClass(gpointer typing, gpointer) {
    auto* methods = WEBKIT_INPUT_METHOD_CONTEXT_CLASS(typing);
    methods->notify_focus_in = [](WebKitInputMethodContext* self) { notifyFocusChanged(self, true); };
    methods->notify_focus_out = [](WebKitInputMethodContext* self) { notifyFocusChanged(self, false); };
    G_OBJECT_CLASS(typing)->finalize = finalizeInputMethod;
}

GType pageInputMethodType() {
    static const GType type =
        g_type_register_static_simple(WEBKIT_TYPE_INPUT_METHOD_CONTEXT, "Typing", sizeof(PageInputMethodClass),
                                      initializeInputMethodClass, sizeof(PageInputMethod), nullptr, {});
    return type;
}

}  // namespace

WebKitInputMethodContext* createInputMethodContext(std::function<void(bool hasFocus)> onFocusChanged) {
    auto* context = static_cast<PageInputMethod*>(g_object_new(pageInputMethodType(), nullptr));
    context->onFocusChanged = new std::function(std::move(onFocusChanged));
    return &context->parent;
}

}  // namespace engine
