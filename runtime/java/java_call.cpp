/*
 * Calls Java methods whose signature is derived from the C++ types of the arguments and the
 * result. JavaCallTarget::call looks up the class and the method, converts the arguments, lets
 * MethodCall choose the matching JNI function, and converts the result before the local references
 * are freed. Java exceptions are caught after each lookup and after the call, because most JNI
 * functions must not be used while one is pending. JavaObject keeps its object through a global
 * reference, which outlasts the frame in which it was made.
 */
#include "java/java_call.h"

#include "engine/device/device_log.h"
#include "java/java_vm.h"

namespace engine {
namespace {

constexpr char kStringSignature[] = "Ljava/lang/String;";
constexpr char kStringArraySignature[] = "[Ljava/lang/String;";

// Frees the local references of a call when the call ends. Java itself frees them only when the surrounding native
// method returns. On the main thread, that method runs the whole game, so the references would remain until the game
// ends.
class LocalFrame {
public:
    // Asks for room for at least 32 local references.
    explicit LocalFrame(JNIEnv* env) : env_(env) { env_->PushLocalFrame(32); }
    // The null argument means that no reference is carried over to the outer frame. Results must
    // therefore be C++ values or global references by now.
    ~LocalFrame() { env_->PopLocalFrame(nullptr); }
    // A copy would pop a second frame, which belongs to the caller.
    LocalFrame(const LocalFrame&) = delete;
    LocalFrame& operator=(const LocalFrame&) = delete;

private:
    JNIEnv* env_;
};

// Returns how the type of an argument is written in the signature of a Java method.
struct ArgumentSignature {
    const char* operator()(bool) const { return "Z"; }
    const char* operator()(int) const { return "I"; }
    const char* operator()(std::string_view) const { return kStringSignature; }
    const char* operator()(const TextList*) const { return kStringArraySignature; }
    const char* operator()(const TextMap*) const { return "Ljava/util/Hashtable;"; }
};

// Fills the member of the jvalue that belongs to the letter from ArgumentSignature. The two must
// agree for each type, since Java reads the union according to the signature. Text, lists and maps
// become new local references, which the LocalFrame of the call frees.
struct ArgumentValue {
    JNIEnv* env;
    jvalue operator()(bool value) const { return {.z = value}; }
    jvalue operator()(int value) const { return {.i = value}; }
    jvalue operator()(std::string_view text) const { return {.l = toJava(env, text)}; }
    jvalue operator()(const TextList* texts) const { return {.l = toJava(env, *texts)}; }
    jvalue operator()(const TextMap* texts) const { return {.l = toJava(env, *texts)}; }
};

template <JavaResult Result>
constexpr const char* resultSignature() {
    if constexpr (std::same_as<Result, void>) return "V";
    if constexpr (std::same_as<Result, bool>) return "Z";
    if constexpr (std::same_as<Result, int>) return "I";
    if constexpr (std::same_as<Result, std::string>) return kStringSignature;
    if constexpr (std::same_as<Result, TextList>) return kStringArraySignature;
    if constexpr (std::same_as<Result, TextMap>) return "Lorg/json/JSONObject;";
}

// A method that has been looked up, together with its arguments. A null `object` selects the
// static variant of each JNI function.
struct MethodCall {
    JNIEnv* env;
    jclass type;
    jobject object;
    jmethodID id;
    const jvalue* arguments;

    jobject callForObject() const {
        jobject result =
            object ? env->CallObjectMethodA(object, id, arguments) : env->CallStaticObjectMethodA(type, id, arguments);
        // After an exception the result must not be used. The exception stays pending until
        // JavaCallTarget::call checks for it, and the conversions below return an empty value for
        // null without calling JNI.
        return env->ExceptionCheck() ? nullptr : result;
    }

    template <JavaResult Result>
    Result call() const {
        if constexpr (std::same_as<Result, void>) {
            if (object) {
                env->CallVoidMethodA(object, id, arguments);
            } else {
                env->CallStaticVoidMethodA(type, id, arguments);
            }
        } else if constexpr (std::same_as<Result, bool>) {
            return object ? env->CallBooleanMethodA(object, id, arguments)
                          : env->CallStaticBooleanMethodA(type, id, arguments);
        } else if constexpr (std::same_as<Result, int>) {
            return object ? env->CallIntMethodA(object, id, arguments) : env->CallStaticIntMethodA(type, id, arguments);
        } else if constexpr (std::same_as<Result, std::string>) {
            return toText(env, static_cast<jstring>(callForObject()));
        } else if constexpr (std::same_as<Result, TextList>) {
            return toTextList(env, static_cast<jobjectArray>(callForObject()));
        } else {
            return toTextMap(env, callForObject());
        }
    }
};

// Returns the name with dots, such as "java.lang.String" for the path "java/lang/String". It
// creates local references, so the caller needs a LocalFrame.
std::string classNameOf(JNIEnv* env, jobject object) {
    jmethodID get_name = env->GetMethodID(env->FindClass("java/lang/Class"), "getName", "()Ljava/lang/String;");
    auto* name = static_cast<jstring>(env->CallObjectMethod(env->GetObjectClass(object), get_name));
    return catchJavaException(env) ? std::string() : toText(env, name);
}

}  // namespace

template <JavaResult Result>
JavaReturnValue<Result> JavaCallTarget::call(const char* method, std::initializer_list<JavaArgument> arguments) const {
    JNIEnv* env = javaEnvironment();
    if (!env) return {};
    // Stands before the first local reference is made. It is destroyed after the result has been
    // converted.
    const LocalFrame frame(env);

    // A bool and an int argument with a text result give "(ZI)Ljava/lang/String;".
    std::string signature = "(";
    for (const JavaArgument& argument : arguments) signature += std::visit(ArgumentSignature(), argument);
    signature.append(")").append(resultSignature<Result>());
    // FindClass expects slashes, but the class name stored for an object has dots. For an object,
    // the class is therefore taken from the object itself.
    jclass type = object ? env->GetObjectClass(object) : env->FindClass(class_name.c_str());
    if (catchJavaException(env) || !type) return {};
    jmethodID id = object ? env->GetMethodID(type, method, signature.c_str())
                          : env->GetStaticMethodID(type, method, signature.c_str());
    if (catchJavaException(env) || !id) return {};

    // A text that cannot be converted is passed to the method as null. The vector must stay
    // unchanged from here on, because the call below reads its elements through a pointer.
    std::vector<jvalue> values;
    for (const JavaArgument& argument : arguments) values.push_back(std::visit(ArgumentValue{env}, argument));
    const MethodCall found{env, type, object, id, values.data()};
    const auto threw = [&] {
        if (!catchJavaException(env)) return false;
        writeDeviceLog(LogPriority::Error, "Java", class_name + "." + method + " has thrown");
        return true;
    };
    if constexpr (std::is_void_v<Result>) {
        found.call<void>();
        return !threw();
    } else {
        // The check for an exception has to follow the call. If the method has thrown, the caller
        // receives an optional that holds a default value, and not an empty one, which would mean
        // that the method was never called.
        Result result = found.call<Result>();
        return threw() ? Result() : std::move(result);
    }
}

// The template is defined in this file, so other files can link only to the variants listed here.
// A type that is added to JavaResult needs a line here, too.
template bool JavaCallTarget::call<void>(const char*, std::initializer_list<JavaArgument>) const;
template std::optional<bool> JavaCallTarget::call<bool>(const char*, std::initializer_list<JavaArgument>) const;
template std::optional<int> JavaCallTarget::call<int>(const char*, std::initializer_list<JavaArgument>) const;
template std::optional<std::string> JavaCallTarget::call<std::string>(const char*,
                                                                      std::initializer_list<JavaArgument>) const;
template std::optional<TextList> JavaCallTarget::call<TextList>(const char*, std::initializer_list<JavaArgument>) const;
template std::optional<TextMap> JavaCallTarget::call<TextMap>(const char*, std::initializer_list<JavaArgument>) const;

std::optional<JavaObject> JavaObject::make(const std::string& class_path) {
    JNIEnv* env = javaEnvironment();
    if (!env) return {};
    const LocalFrame frame(env);
    jclass type = env->FindClass(class_path.c_str());
    if (catchJavaException(env) || !type) return {};
    // JNI looks up constructors under the name "<init>", with void as the result type.
    jmethodID construct = env->GetMethodID(type, "<init>", "()V");
    if (catchJavaException(env) || !construct) return {};
    jobject object = env->NewObject(type, construct);
    if (catchJavaException(env)) {
        writeDeviceLog(LogPriority::Error, "Java", class_path + ": its constructor has thrown");
        return {};
    }
    // The local reference ends with the frame, so the object is kept by a global one, which the
    // destructor deletes.
    return JavaObject({classNameOf(env, object), env->NewGlobalRef(object)});
}

JavaObject::~JavaObject() {
    JNIEnv* env = javaEnvironment();
    // An object that has been moved from holds null, so the global reference is deleted only once.
    if (env && target_.object) env->DeleteGlobalRef(target_.object);
}

}  // namespace engine
