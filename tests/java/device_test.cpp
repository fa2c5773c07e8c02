/*
 * Calls Java classes by name through JavaClass while a JavaDevice plays the phone, and compares
 * the answers, the calls that the device has noted and the events that Java sends back. For
 * events, listen() binds the hear functions to native methods of a Java class. They turn their
 * arguments into a line of text and post it to the main thread, which adds it to heard. The tests
 * share that list, so they clear it before they rely on its contents. waitUntilIdle() lets the
 * Java side finish without delivering events, while settle() delivers them too.
 */
#include <gmock/gmock.h>
#include <sys/stat.h>

#include <fstream>

#include "device/java_device.h"
#include "engine/core/main_thread.h"
#include "java/java_call.h"
#include "java/java_vm.h"

using engine::JavaClass;
using engine::TextMap;
using testing::ElementsAre;
using testing::MatchesRegex;

namespace {

// Constructed before main() runs, so before a JavaDevice exists.
const JavaClass kHelper("com/quobi/DeviceHelper/Helper");
// ofEngine() puts the engine's package in front: its "desktop/Network" is the class that listen()
// has to call "engine/desktop/Network".
const JavaClass kNumbers = JavaClass::ofEngine("app/NumberFormatter");

TEST(Device, AnswersAsADesktopWouldUnlessToldOtherwise) {
    const struct {
        JavaClass type;
        // The class name without its package, which is the first half of the key for setAnswer().
        const char* name;
        const char* method;
        // A pattern for the whole answer, so "" accepts nothing but an empty text.
        const char* usual;
    } facts[] = {
        {kHelper, "Helper", "getApplicationName", "Yarvel Quiz"},
        {kHelper, "Helper", "getAppVersionName", "[0-9]+\\.[0-9]+"},
        {kHelper, "Helper", "getInstallerStoreName", "desktop"},
        {kHelper, "Helper", "getDeviceOEM", "Linux"},
        {kHelper, "Helper", "getDeviceModel", "PC"},
        {kHelper, "Helper", "getDeviceOSVersion", "[0-9]+\\..*"},
        {kHelper, "Helper", "getNetworkType", "WIFI"},
        {kHelper, "Helper", "getCurrencyCode", "USD"},
        {kHelper, "Helper", "getOperator", ""},
        {kHelper, "Helper", "getAllowedPermissions", ""},
        {kHelper, "Helper", "getAndroidId", "[0-9a-f]{16}"},
    };
    JavaDevice device;
    for (const auto& [type, name, method, usual] : facts) {
        // A call that gives no value becomes "not found", which matches none of the patterns, so a
        // missing method fails here.
        EXPECT_THAT(type.call<std::string>(method).value_or("not found"), MatchesRegex(usual)) << method;
        // The key has the form "Helper.getOperator". The emoji takes four bytes in UTF-8, so the
        // answer also tests the conversion of texts.
        device.setAnswer(std::string(name) + "." + method, "set 🎉");
        EXPECT_EQ(type.call<std::string>(method), "set 🎉");
    }
    EXPECT_EQ(kHelper.call<bool>("isNetworkAvailable"), true);
    EXPECT_EQ(JavaClass::ofEngine("app/AppActivity").call<std::string>("printCrashlyticsLog", "a line"), "");

    // Drops what the calls above may have left, so that the list below holds just the next three
    // calls.
    device.takeCalls();
    EXPECT_TRUE(JavaClass::ofEngine("app/SoundUtil").call("vibrate"));
    const JavaClass notifier("com/quobi/installreferernotifier/InstallReferrerNotifier");
    EXPECT_TRUE(notifier.call("notifyInstall", "PlayStore", "", "2.0"));
    EXPECT_TRUE(notifier.call("notifyLogin", "PlayStore", "me", "", "guest", "", "2.0", ""));
    // Empty arguments keep their place between the commas: three of the seven texts of notifyLogin
    // are empty.
    EXPECT_THAT(device.takeCalls(),
                ElementsAre("SoundUtil.vibrate()", "InstallReferrerNotifier.notifyInstall(PlayStore, , 2.0)",
                            "InstallReferrerNotifier.notifyLogin(PlayStore, me, , guest, , 2.0, )"));
}

// Both ids must survive a restart, so they have to come from a file and not from the memory of the
// Java class.
TEST(Device, ItsIdsLastAndAreForItsUserOnly) {
    const auto readIds = [] {
        return std::pair(kHelper.call<std::string>("getDeviceId", false), kHelper.call<std::string>("getAndroidId"));
    };
    JavaDevice device;
    const auto ids = readIds();
    // Groups of 8, 4, 4, 4 and 12 hexadecimal digits.
    EXPECT_THAT(*ids.first, MatchesRegex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}"));
    JavaClass::ofEngine("desktop/Device").call("reset");  // simulates a restart of the program
    EXPECT_EQ(readIds(), ids);
    struct stat file {};
    // Without the file there is no mode to compare, so the test stops here.
    ASSERT_EQ(stat((JavaDevice::folder() + "/desktop.properties").c_str(), &file), 0);
    // The mask removes the file type and leaves the permissions. 0600 lets the owner read and
    // write and gives others no access.
    EXPECT_EQ(file.st_mode & 0777, 0600u);
}

TEST(Device, WritesAmountsTheIndianWay) {
    const struct {
        const char* number;
        // The last three digits form a group and the digits before them form pairs: 1234567
        // becomes 12,34,567.
        const char* grouped;
        // Equal to the grouped form below 100000. From there the number is divided by 100000
        // (Lakh), and from 10000000 by that number (Crore). Decimals after the second are cut off,
        // not rounded: 22599999 gives 2.25, not 2.26. The sign does not affect this. The smallest
        // 64-bit number is included because its positive counterpart does not fit into 64 bits,
        // and texts that are no number count as 0.
        const char* shortened;
    } amounts[] = {
        {"0", "0", "0"},
        {"999", "999", "999"},
        {"1000", "1,000", "1,000"},
        {"-99999", "-99,999", "-99,999"},
        {"100000", "1,00,000", "1 Lakh"},
        {"150000", "1,50,000", "1.5 Lakh"},
        {"1234567", "12,34,567", "12.34 Lakh"},
        {"9999999", "99,99,999", "99.99 Lakh"},
        {"10000000", "1,00,00,000", "1 Crore"},
        {"-22599999", "-2,25,99,999", "-2.25 Crore"},
        {"-9223372036854775808", "-92,23,37,20,36,85,47,75,808", "-922337203685.47 Crore"},
        {"", "0", "0"},
        {"many", "0", "0"},
    };
    JavaDevice device;
    for (const auto& [number, grouped, shortened] : amounts) {
        EXPECT_EQ(kNumbers.call<std::string>("formatNumber", number), grouped);
        EXPECT_EQ(kNumbers.call<std::string>("getNumInLakhOrCrore", number), shortened);
    }
}

TEST(Device, ReadsTheValuesOfALink) {
    // Values start after the first "?" and end at "#", so z is left out. The first "=" separates
    // key and value, a key without one gets an empty value, and the last of two equal keys wins.
    // "+" means a space, and a "%" without two hexadecimal digits stays as it is.
    const std::pair<const char*, TextMap> links[] = {
        {"quobiyarvel://open", {}},
        {"quobiyarvel://open?", {}},
        {"x://y?a=b&c=d=e&flag&a=last#?z=1", {{"a", "last"}, {"c", "d=e"}, {"flag", ""}}},
        {"?name=Zo%C3%AB+%F0%9F%8E%89&rest=100%&odd=%zz%4", {{"name", "Zoë 🎉"}, {"rest", "100%"}, {"odd", "%zz%4"}}},
    };
    JavaDevice device;
    for (const auto& [link, values] : links) {
        EXPECT_EQ(kHelper.call<TextMap>("getKeyValueFromUrl", link), values) << link;
    }
}

// The events that the device has reported. The native methods below record them on the main thread.
std::vector<std::string> heard;

// Java may call the native methods on another thread. Because the main thread alone changes heard,
// the list needs no lock.
void hear(std::string event) {
    engine::performOnMainThread([event = std::move(event)] { heard.push_back(event); });
}

// JNI hands a native method nothing that tells which event it serves, so the name is a template
// argument and each name yields a function of its own.
template <const char* Name>
void JNICALL hearText(JNIEnv* env, jclass, jstring text) {
    hear(std::string(Name) + " " + engine::toText(env, text));
}

void JNICALL hearLocation(JNIEnv* env, jclass, jboolean known, jstring latitude, jstring longitude) {
    hear((known ? "at " : "nowhere ") + engine::toText(env, latitude) + " " + engine::toText(env, longitude));
}

void JNICALL hearImage(JNIEnv* env, jclass, jboolean allowed, jstring path) {
    hear((allowed ? "image " : "no image ") + engine::toText(env, path));
}

void JNICALL hearNetwork(JNIEnv*, jclass, jboolean there) { hear(there ? "online" : "offline"); }

// A link with several values gives one event for each pair.
void JNICALL hearLink(JNIEnv* env, jclass, jobject values) {
    for (const auto& [key, value] : engine::toTextMap(env, values)) hear("link " + key + "=" + value);
}

// Named arrays, because a string literal cannot be a template argument.
constexpr char kAdvertisingId[] = "advertising id";
constexpr char kToken[] = "token";

// Takes the class name with slashes, as FindClass() requires. Registering a method again replaces
// its function. ASSERT_EQ needs a function without a return value, and its failure ends this
// function but not the test that called it.
void listen(const char* type, std::vector<JNINativeMethod> natives) {
    JNIEnv* env = engine::javaEnvironment();
    jclass found = env->FindClass(type);
    ASSERT_EQ(env->RegisterNatives(found, natives.data(), static_cast<jint>(natives.size())), JNI_OK);
    env->DeleteLocalRef(found);
}

// The casts remove the compiler's check, so the signature must agree with the parameters of the
// function by hand: "(ZLjava/lang/String;)V" stands for a jboolean and a jstring.
JNINativeMethod native(const char* name, const char* signature, auto* function) {
    return {const_cast<char*>(name), const_cast<char*>(signature), reinterpret_cast<void*>(function)};
}

TEST(Device, ReportsLaterAndInOrder) {
    JavaDevice device;
    listen("com/quobi/DeviceHelper/Helper",
           {native("onLocationUpdate", "(ZLjava/lang/String;Ljava/lang/String;)V", hearLocation),
            native("externalStorageImageCb", "(ZLjava/lang/String;)V", hearImage),
            native("advertisingIdReceived", "(Ljava/lang/String;)V", hearText<kAdvertisingId>),
            native("deepIntegratedMessageRecieved", "(Lorg/json/JSONObject;)V", hearLink)});
    listen("com/quobi/DeviceHelper/NetworkChangedReceiver", {native("reachabilityCallback", "(Z)V", hearNetwork)});
    listen("engine/plugin/GCMHelper", {native("onPushTokenReceived", "(Ljava/lang/String;)V", hearText<kToken>)});
    const JavaClass push = JavaClass::ofEngine("plugin/GCMHelper");
    heard.clear();

    const std::string picture = JavaDevice::folder() + "/win.png";
    // The temporary stream closes at the end of the statement, so the picture is complete before
    // Java copies it.
    std::ofstream(picture) << "picture";
    EXPECT_TRUE(kHelper.call("getAdvertisingId"));
    EXPECT_TRUE(kHelper.call("getLocation"));
    // Only the existing picture leads to a copy; the empty and the missing path are reported as
    // "no image".
    for (const std::string& image : {std::string(), picture, JavaDevice::folder() + "/missing.png"}) {
        EXPECT_TRUE(kHelper.call("saveAndGetExternalImagePath", image));
    }
    // No token has been set, so this call succeeds but reports nothing.
    EXPECT_TRUE(push.call("getPushToken"));
    device.waitUntilIdle();
    EXPECT_THAT(heard, testing::IsEmpty()) << "not before the next frame";
    device.settle();
    const std::string copy = JavaDevice::folder() + "/shared/win.png";
    EXPECT_THAT(heard, ElementsAre("advertising id 00000000-0000-0000-0000-000000000000", "nowhere 0.0 0.0",
                                   "no image ", "image " + copy, "no image "));
    std::string copied;
    std::ifstream(copy) >> copied;
    EXPECT_EQ(copied, "picture");

    heard.clear();
    device.setAnswer("Helper.getLocation", "12.97 77.59");
    device.setAnswer("Helper.saveAndGetExternalImagePath", "");
    device.setAnswer("GCMHelper.getPushToken", "abc");
    // No call below asks about the network. The changed answer itself brings "offline", ahead of
    // the events of the later calls.
    device.setAnswer("Helper.isNetworkAvailable", "false");
    kHelper.call("getLocation");
    kHelper.call("saveAndGetExternalImagePath", picture);
    push.call("getPushToken");
    device.fire("Helper.deepIntegratedMessageRecieved", {"?code=7"});
    device.settle();
    EXPECT_THAT(heard, ElementsAre("offline", "at 12.97 77.59", "no image ", "token abc", "link code=7"));
}

jstring JNICALL findNoServer(JNIEnv* env, jclass) { return engine::toJava(env, std::string("[no address")); }
// This address needs no name lookup, so the attempt to reach it is what fails.
jstring JNICALL findServerWithoutAWay(JNIEnv* env, jclass) {
    return engine::toJava(env, std::string("255.255.255.255"));
}
jstring JNICALL findServerHere(JNIEnv* env, jclass) { return engine::toJava(env, std::string("localhost")); }

TEST(Device, TellsThatTheWayToTheServerHasGoneAndComeBack) {
    JavaDevice device;
    listen("com/quobi/DeviceHelper/NetworkChangedReceiver", {native("reachabilityCallback", "(Z)V", hearNetwork)});
    // Delivers what is still under way, so that clear() can drop it.
    device.settle();
    heard.clear();
    const JavaClass network = JavaClass::ofEngine("desktop/Network");
    // In another network, the server may have another address. Once a reachable address is known, the name lookup may
    // fail.
    for (auto* server : {findNoServer, findServerWithoutAWay, findServerHere, findNoServer}) {
        listen("engine/desktop/Network", {native("serverHost", "()Ljava/lang/String;", server)});
        EXPECT_TRUE(network.call("look"));
        device.settle();
    }
    // Four looks give two events, since only a change is reported: the first two looks together
    // give "offline", the third "online", and the failed lookup at the end changes nothing.
    EXPECT_THAT(heard, ElementsAre("offline", "online"));
}

}  // namespace
