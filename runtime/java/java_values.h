#pragma once

#include <jni.h>

#include <map>
#include <string>
#include <string_view>
#include <vector>

// Converts values between C++ and Java. Texts are UTF-8 in C++. A Java null becomes an empty value.
namespace engine {

using TextMap = std::map<std::string, std::string>;
using TextList = std::vector<std::string>;

std::string toText(JNIEnv* env, jstring text);
TextList toTextList(JNIEnv* env, jobjectArray texts);
// Converts an org.json.JSONObject, whose values must be texts.
TextMap toTextMap(JNIEnv* env, jobject json);

jstring toJava(JNIEnv* env, std::string_view text);
jobjectArray toJava(JNIEnv* env, const TextList& texts);
// Creates a java.util.Hashtable.
jobject toJava(JNIEnv* env, const TextMap& texts);

}  // namespace engine
