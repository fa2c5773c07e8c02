#pragma once

#include <concepts>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>

#include "java/java_values.h"

// Calls into Java, on the calling thread:
//
//     const JavaClass helper("com/quobi/DeviceHelper/Helper");
//     std::string name = helper.call<std::string>("getApplicationName").value_or("");
//     if (!helper.call("getLocation")) ...
//
// The method is looked up at each call, by its name and by the types of arguments and result: bool, int,
// text, TextList (String[]) and TextMap (as argument a Hashtable, as result a JSONObject).
namespace engine {

// The package of the engine's own Java classes.
inline constexpr std::string_view kJavaPackage = "engine/";

using JavaArgument = std::variant<bool, int, std::string_view, const TextList*, const TextMap*>;

template <typename T>
concept JavaResult = std::same_as<T, void> || std::same_as<T, bool> || std::same_as<T, int> ||
    std::same_as<T, std::string> || std::same_as<T, TextList> || std::same_as<T, TextMap>;

// Empty when there is no VM, no such class or method, or when the VM does not know the thread. A method that
// throws gives false, 0 or an empty value. Without a result: true when the method has run to its end.
template <JavaResult Result>
using JavaAnswer = std::conditional_t<std::is_void_v<Result>, bool, std::optional<Result>>;

struct JavaReceiver {
    std::string class_name;    // of a static method's class the path, with slashes
    jobject object = nullptr;  // null for static methods

    template <JavaResult Result>
    JavaAnswer<Result> call(const char* method, std::initializer_list<JavaArgument> arguments) const;
};

template <typename T>
JavaArgument toArgument(const T& value) {
    if constexpr (std::same_as<T, TextList> || std::same_as<T, TextMap>) {
        return &value;
    } else {
        return value;
    }
}

// The static methods of a class.
class JavaClass {
public:
    explicit JavaClass(std::string_view path) : receiver_{std::string(path)} {}
    // One of the engine's own, as "app/SoundUtil".
    static JavaClass ofEngine(std::string_view path) { return JavaClass(std::string(kJavaPackage).append(path)); }

    template <JavaResult Result = void, typename... Arguments>
    JavaAnswer<Result> call(const char* method, const Arguments&... arguments) const {
        return receiver_.call<Result>(method, {toArgument(arguments)...});
    }

private:
    JavaReceiver receiver_;
};

// Owns one Java object; to be dropped on a thread that the VM knows.
class JavaObject {
public:
    // By the constructor without arguments. Empty when there is no such class or when it throws.
    static std::optional<JavaObject> make(const std::string& class_path);

    JavaObject(JavaObject&& other) noexcept : receiver_(std::exchange(other.receiver_, {})) {}
    JavaObject& operator=(JavaObject&&) = delete;
    ~JavaObject();

    // As getClass().getName() gives it.
    const std::string& className() const { return receiver_.class_name; }

    template <JavaResult Result = void, typename... Arguments>
    JavaAnswer<Result> call(const char* method, const Arguments&... arguments) const {
        return receiver_.call<Result>(method, {toArgument(arguments)...});
    }

private:
    explicit JavaObject(JavaReceiver receiver) : receiver_(std::move(receiver)) {}

    JavaReceiver receiver_;
};

}  // namespace engine
