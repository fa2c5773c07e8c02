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

// Calls Java methods on the calling thread:
//
//     const JavaClass helper("com/quobi/DeviceHelper/Helper");
//     std::string name = helper.call<std::string>("getApplicationName").value_or("");
//     if (!helper.call("getLocation")) ...
//
// Each call looks up the method by its name and by the types of its arguments and its result. These types are allowed:
// bool, int, text, TextList (a String[]) and TextMap (a Hashtable as an argument, a JSONObject as a result).
namespace engine {

// The package of the engine's Java classes.
inline constexpr std::string_view kJavaPackage = "engine/";

using JavaArgument = std::variant<bool, int, std::string_view, const TextList*, const TextMap*>;

template <typename T>
concept JavaResult = std::same_as<T, void> || std::same_as<T, bool> || std::same_as<T, int> ||
    std::same_as<T, std::string> || std::same_as<T, TextList> || std::same_as<T, TextMap>;

// The value that a call returns. It is empty if there is no VM, if the class or method does not exist, or if the thread
// is not attached to the VM. If the method has thrown an exception, it contains a default value, such as false, 0 or an
// empty text. For a method without a result, it is a bool: true if the method has returned normally.
template <JavaResult Result>
using JavaReturnValue = std::conditional_t<std::is_void_v<Result>, bool, std::optional<Result>>;

struct JavaCallTarget {
    // The class of a static method, such as "com/quobi/DeviceHelper/Helper". If `object` is set, the name of the
    // object's class, with dots instead of slashes.
    std::string class_name;
    jobject object = nullptr;  // null for static methods

    template <JavaResult Result>
    JavaReturnValue<Result> call(const char* method, std::initializer_list<JavaArgument> arguments) const;
};

template <typename T>
JavaArgument toJavaArgument(const T& value) {
    if constexpr (std::same_as<T, TextList> || std::same_as<T, TextMap>) {
        return &value;
    } else {
        return value;
    }
}

// Calls the static methods of a Java class.
class JavaClass {
public:
    explicit JavaClass(std::string_view path) : target_{std::string(path)} {}
    // Returns one of the engine's classes, for example "app/SoundUtil".
    static JavaClass fromEnginePackage(std::string_view path) {
        return JavaClass(std::string(kJavaPackage).append(path));
    }

    template <JavaResult Result = void, typename... Arguments>
    JavaReturnValue<Result> call(const char* method, const Arguments&... arguments) const {
        return target_.call<Result>(method, {toJavaArgument(arguments)...});
    }

private:
    JavaCallTarget target_;
};

// Owns a Java object and calls its methods. It must be destroyed on a thread that is attached to the VM.
class JavaObject {
public:
    // Creates an object with the constructor that has no parameters. Returns nullopt if this fails, for example because
    // there is no such class.
    static std::optional<JavaObject> make(const std::string& class_path);

    JavaObject(JavaObject&& other) noexcept : target_(std::exchange(other.target_, {})) {}
    JavaObject& operator=(JavaObject&&) = delete;
    ~JavaObject();

    // Returns the name of the class, as getClass().getName() does in Java.
    const std::string& className() const { return target_.class_name; }

    template <JavaResult Result = void, typename... Arguments>
    JavaReturnValue<Result> call(const char* method, const Arguments&... arguments) const {
        return target_.call<Result>(method, {toJavaArgument(arguments)...});
    }

private:
    explicit JavaObject(JavaCallTarget target) : target_(std::move(target)) {}

    JavaCallTarget target_;
};

}  // namespace engine
