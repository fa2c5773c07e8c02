#pragma once

#include <jni.h>

#include <map>
#include <string>
#include <string_view>
#include <vector>

// Values between C++ and Java, for the natives that Java calls. Texts are UTF-8 here, and null gives "".
namespace engine {

using TextMap = std::map<std::string, std::string>;
using TextList = std::vector<std::string>;

std::string toText(JNIEnv* env, jstring text);
TextList toTextList(JNIEnv* env, jobjectArray texts);
// From an org.json.JSONObject, each value as text.
TextMap toTextMap(JNIEnv* env, jobject json);

jstring toJava(JNIEnv* env, std::string_view text);
jobjectArray toJava(JNIEnv* env, const TextList& texts);
// To a java.util.Hashtable.
jobject toJava(JNIEnv* env, const TextMap& texts);

}  // namespace engine
