#include "typing.h"

#include <utility>

namespace engine {
namespace {

struct Typing {
    WebKitInputMethodContext parent;
    std::function<void(bool)>* heard;
};

struct TypingClass {
    WebKitInputMethodContextClass parent;
};

void tell(WebKitInputMethodContext* typing, bool begins) { (*reinterpret_cast<Typing*>(typing)->heard)(begins); }

void end(GObject* typing) {
    delete reinterpret_cast<Typing*>(typing)->heard;
    G_OBJECT_CLASS(g_type_class_peek(WEBKIT_TYPE_INPUT_METHOD_CONTEXT))->finalize(typing);
}

void describe(gpointer typing, gpointer) {
    auto* methods = WEBKIT_INPUT_METHOD_CONTEXT_CLASS(typing);
    methods->notify_focus_in = [](WebKitInputMethodContext* self) { tell(self, true); };
    methods->notify_focus_out = [](WebKitInputMethodContext* self) { tell(self, false); };
    G_OBJECT_CLASS(typing)->finalize = end;
}

GType typeOfTyping() {
    static const GType type = g_type_register_static_simple(WEBKIT_TYPE_INPUT_METHOD_CONTEXT, "Typing",
                                                            sizeof(TypingClass), describe, sizeof(Typing), nullptr, {});
    return type;
}

}  // namespace

WebKitInputMethodContext* newTyping(std::function<void(bool begins)> heard) {
    auto* typing = static_cast<Typing*>(g_object_new(typeOfTyping(), nullptr));
    typing->heard = new std::function(std::move(heard));
    return &typing->parent;
}

}  // namespace engine
