/*
 * Converts text, lists and maps between C++ and Java. Text crosses as UTF-16, because the UTF-8
 * functions of JNI use a modified encoding. A null from Java becomes an empty value, and an
 * element that fails does not stop the rest of its list or map. The loops delete their local
 * references in each pass, so that the number of references does not grow with the size of the
 * data.
 */
#include "java/java_values.h"

#include "java/java_vm.h"
#include "java/unicode.h"

namespace engine {

std::string toText(JNIEnv* env, jstring text) {
    if (!text) return {};
    // The length counts UTF-16 units, so a character such as an emoji can count as two.
    // GetStringRegion copies into this buffer, and nothing has to be released afterwards.
    std::u16string utf16(env->GetStringLength(text), u'\0');
    env->GetStringRegion(text, 0, static_cast<jsize>(utf16.size()), reinterpret_cast<jchar*>(utf16.data()));
    return catchJavaException(env) ? std::string() : toUtf8(utf16);
}

TextList toTextList(JNIEnv* env, jobjectArray texts) {
    TextList list(texts ? env->GetArrayLength(texts) : 0);
    for (std::size_t i = 0; i < list.size(); ++i) {
        auto* text = static_cast<jstring>(env->GetObjectArrayElement(texts, static_cast<jsize>(i)));
        // The entry stays empty instead of being left out, so the other entries keep their
        // indexes.
        if (catchJavaException(env)) continue;
        list[i] = toText(env, text);
        env->DeleteLocalRef(text);
    }
    return list;
}

TextMap toTextMap(JNIEnv* env, jobject json) {
    TextMap map;
    if (!json) return map;
    jclass json_class = env->GetObjectClass(json);
    jmethodID get_keys = env->GetMethodID(json_class, "keys", "()Ljava/util/Iterator;");
    jmethodID get_string = env->GetMethodID(json_class, "getString", "(Ljava/lang/String;)Ljava/lang/String;");
    jobject keys = env->CallObjectMethod(json, get_keys);
    if (catchJavaException(env) || !keys) return map;
    jclass iterator_class = env->GetObjectClass(keys);
    jmethodID has_next = env->GetMethodID(iterator_class, "hasNext", "()Z");
    jmethodID get_next = env->GetMethodID(iterator_class, "next", "()Ljava/lang/Object;");

    // If hasNext() has thrown, its result means nothing, and the second condition ends the loop.
    while (env->CallBooleanMethod(keys, has_next) && !catchJavaException(env)) {
        auto* key = static_cast<jstring>(env->CallObjectMethod(keys, get_next));
        if (catchJavaException(env)) break;
        auto* value = static_cast<jstring>(env->CallObjectMethod(json, get_string, key));
        // A key whose value cannot be read as a string stays in the map with an empty text.
        if (catchJavaException(env)) value = nullptr;
        map[toText(env, key)] = toText(env, value);
        env->DeleteLocalRef(key);
        env->DeleteLocalRef(value);
    }
    // If hasNext() has thrown and returned false, the loop condition has skipped its check, and
    // the exception is still pending here.
    catchJavaException(env);
    return map;
}

jstring toJava(JNIEnv* env, std::string_view text) {
    const std::u16string utf16 = toUtf16(text);
    // The length is passed explicitly, so zero characters inside the text are kept.
    jstring made = env->NewString(reinterpret_cast<const jchar*>(utf16.data()), static_cast<jsize>(utf16.size()));
    return catchJavaException(env) ? nullptr : made;
}

jobjectArray toJava(JNIEnv* env, const TextList& texts) {
    jclass string_class = env->FindClass("java/lang/String");
    // The elements start as null, and one whose text cannot be converted stays null.
    jobjectArray array = env->NewObjectArray(static_cast<jsize>(texts.size()), string_class, nullptr);
    if (catchJavaException(env)) return nullptr;
    for (std::size_t i = 0; i < texts.size(); ++i) {
        jstring text = toJava(env, texts[i]);
        env->SetObjectArrayElement(array, static_cast<jsize>(i), text);
        catchJavaException(env);
        env->DeleteLocalRef(text);
    }
    return array;
}

jobject toJava(JNIEnv* env, const TextMap& texts) {
    jclass table_class = env->FindClass("java/util/Hashtable");
    jmethodID construct = env->GetMethodID(table_class, "<init>", "()V");
    jmethodID put = env->GetMethodID(table_class, "put", "(Ljava/lang/Object;Ljava/lang/Object;)Ljava/lang/Object;");
    jobject table = env->NewObject(table_class, construct);
    if (catchJavaException(env)) return nullptr;
    for (const auto& [key, value] : texts) {
        jstring java_key = toJava(env, key);
        jstring java_value = toJava(env, value);
        // put() returns the value that it has replaced, which is one more local reference to free.
        // A Hashtable accepts neither null keys nor null values, so an entry whose conversion has
        // failed makes put() throw and is left out.
        jobject replaced = env->CallObjectMethod(table, put, java_key, java_value);
        catchJavaException(env);
        for (jobject used : {static_cast<jobject>(java_key), static_cast<jobject>(java_value), replaced}) {
            env->DeleteLocalRef(used);
        }
    }
    return table;
}

}  // namespace engine
