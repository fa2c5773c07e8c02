/*
 * Calls the Java classes that imitate a phone on a desktop computer, and checks what they return,
 * store and report. A value set with setAnswer under "Class.method" replaces the usual result.
 * Events go the other way: Java calls the native functions that registerNatives has installed,
 * these turn their arguments into text, and recordEvent queues that text for the main thread. So a
 * test must register its functions first, let the device process its work, and then read
 * reportedEvents.
 */
#include <gmock/gmock.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>

#include "device/java_device.h"
#include "engine/core/main_thread.h"
#include "java/java_call.h"
#include "java/java_vm.h"
#include "support/full_disk.h"

using engine::JavaClass;
using engine::TextMap;
using testing::ElementsAre;
using testing::MatchesRegex;

namespace {

const JavaClass kHelper("com/quobi/DeviceHelper/Helper");
const JavaClass kNumbers = JavaClass::fromEnginePackage("app/NumberFormatter");

TEST(SimulatedPhone, ReportsPropertiesOfThisComputerUnlessOtherValuesAreSet) {
    // The usual value is a regular expression that has to match the whole result, so "" accepts
    // nothing but an empty text.
    const struct {
        JavaClass type;
        const char* name;
        const char* method;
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
        // A call without a result becomes "not found", which keeps it apart from a method that
        // returns an empty text.
        EXPECT_THAT(type.call<std::string>(method).value_or("not found"), MatchesRegex(usual)) << method;
        // The key uses the class name without its package. The emoji needs a surrogate pair in
        // Java, so this also checks the conversion between UTF-16 and UTF-8.
        device.setAnswer(std::string(name) + "." + method, "set 🎉");
        EXPECT_EQ(type.call<std::string>(method), "set 🎉");
    }
    EXPECT_EQ(kHelper.call<bool>("isNetworkAvailable"), true);
    EXPECT_EQ(JavaClass::fromEnginePackage("app/AppActivity").call<std::string>("printCrashlyticsLog", "a line"), "");

    device.takeCalls();
    EXPECT_TRUE(JavaClass::fromEnginePackage("app/SoundUtil").call("vibrate"));
    const JavaClass notifier("com/quobi/installreferernotifier/InstallReferrerNotifier");
    EXPECT_TRUE(notifier.call("notifyInstall", "PlayStore", "", "2.0"));
    EXPECT_TRUE(notifier.call("notifyLogin", "PlayStore", "me", "", "guest", "", "2.0", ""));
    EXPECT_THAT(device.takeCalls(),
                ElementsAre("SoundUtil.vibrate()", "InstallReferrerNotifier.notifyInstall(PlayStore, , 2.0)",
                            "InstallReferrerNotifier.notifyLogin(PlayStore, me, , guest, , 2.0, )"));
}

TEST(SimulatedPhone, KeepsItsDeviceIdsInAPrivateFileForTheNextStart) {
    const auto readIds = [] {
        return std::pair(kHelper.call<std::string>("getDeviceId", false), kHelper.call<std::string>("getAndroidId"));
    };
    JavaDevice device;
    const auto ids = readIds();
    EXPECT_THAT(*ids.first, MatchesRegex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}"));
    JavaClass::fromEnginePackage("desktop/Device").call("reset");  // simulates a restart of the program
    EXPECT_EQ(readIds(), ids);
    struct stat file {};
    ASSERT_EQ(stat((JavaDevice::dataFolder() + "/desktop.properties").c_str(), &file), 0);
    // The mask drops the file type bits. 0600 lets the owner read and write, and gives nothing to
    // others.
    EXPECT_EQ(file.st_mode & 0777, 0600u);
}

TEST(SimulatedPhone, KeepsNoPartOfItsSettingsWhenTheDiskIsFull) {
    JavaDevice device;
    const std::string folder = JavaDevice::dataFolder();
    std::ofstream(folder + "/desktop12345.tmp") << "left behind by an earlier save";
    {
        // The inner block ends the shortage before the folder is searched. By then, the older
        // temporary file must be gone as well.
        const FullDisk full(10);
        kHelper.call<std::string>("getAndroidId");
    }
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        EXPECT_NE(file.path().extension(), ".tmp") << file.path();
    }
}

TEST(NumberFormatter, GroupsDigitsInLakhsAndCrores) {
    // The last three digits form a group, and the digits before them form pairs. The short form
    // starts at 100,000 and cuts after two decimals instead of rounding: 1234567 / 100000 =
    // 12.34567 gives 12.34 Lakh. From 10,000,000 on it counts in crores. The smallest 64-bit
    // number has no positive counterpart in 64 bits, so simply negating it would fail.
    const struct {
        const char* number;
        const char* grouped;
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

TEST(SimulatedPhone, ParsesTheParametersOfALink) {
    // Parameters lie between "?" and "#". A repeated name keeps its last value, and the first "="
    // ends the name, so c becomes "d=e". "+" becomes a space, while invalid or incomplete escapes
    // such as "%zz" and "%4" stay as they are.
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
std::vector<std::string> reportedEvents;

// Takes text and not a Java reference, because a local reference ends when the native method
// returns, and the task may run later.
void recordEvent(std::string event) {
    engine::performOnMainThread([event = std::move(event)] { reportedEvents.push_back(event); });
}

// JNI calls a plain function pointer, which cannot carry a label along, so each label gets its own
// instance of this function.
template <const char* Name>
void JNICALL recordText(JNIEnv* env, jclass, jstring text) {
    recordEvent(std::string(Name) + " " + engine::toText(env, text));
}

void JNICALL recordLocation(JNIEnv* env, jclass, jboolean isKnown, jstring latitude, jstring longitude) {
    recordEvent((isKnown ? "at " : "nowhere ") + engine::toText(env, latitude) + " " + engine::toText(env, longitude));
}

void JNICALL recordImage(JNIEnv* env, jclass, jboolean isAllowed, jstring path) {
    recordEvent((isAllowed ? "image " : "no image ") + engine::toText(env, path));
}

void JNICALL recordNetworkState(JNIEnv*, jclass, jboolean isAvailable) {
    recordEvent(isAvailable ? "online" : "offline");
}

void JNICALL recordLinkValues(JNIEnv* env, jclass, jobject values) {
    for (const auto& [key, value] : engine::toTextMap(env, values)) recordEvent("link " + key + "=" + value);
}

// A string literal is not allowed as a template argument, hence these named arrays.
constexpr char kAdvertisingId[] = "advertising id";
constexpr char kToken[] = "token";

// Registering a method again replaces its function, which lets a test change the answer between
// calls. A failed assertion leaves this helper, but the calling test goes on.
void registerNatives(const char* className, std::vector<JNINativeMethod> natives) {
    JNIEnv* env = engine::javaEnvironment();
    jclass found = env->FindClass(className);
    ASSERT_EQ(env->RegisterNatives(found, natives.data(), static_cast<jint>(natives.size())), JNI_OK);
    env->DeleteLocalRef(found);
}

// The cast hides the parameter types from the compiler, so signature and function must be kept in
// agreement by hand: "(ZLjava/lang/String;)V" means a jboolean and a jstring after the environment
// and the class, and no result.
JNINativeMethod makeNativeMethod(const char* name, const char* signature, auto* function) {
    return {const_cast<char*>(name), const_cast<char*>(signature), reinterpret_cast<void*>(function)};
}

TEST(SimulatedPhone, ReportsDeviceEventsToTheGameInOrderInTheNextFrame) {
    JavaDevice device;
    registerNatives("com/quobi/DeviceHelper/Helper",
                    {makeNativeMethod("onLocationUpdate", "(ZLjava/lang/String;Ljava/lang/String;)V", recordLocation),
                     makeNativeMethod("externalStorageImageCb", "(ZLjava/lang/String;)V", recordImage),
                     makeNativeMethod("advertisingIdReceived", "(Ljava/lang/String;)V", recordText<kAdvertisingId>),
                     makeNativeMethod("deepIntegratedMessageRecieved", "(Lorg/json/JSONObject;)V", recordLinkValues)});
    registerNatives("com/quobi/DeviceHelper/NetworkChangedReceiver",
                    {makeNativeMethod("reachabilityCallback", "(Z)V", recordNetworkState)});
    registerNatives("engine/plugin/GCMHelper",
                    {makeNativeMethod("onPushTokenReceived", "(Ljava/lang/String;)V", recordText<kToken>)});
    const JavaClass push = JavaClass::fromEnginePackage("plugin/GCMHelper");
    // The list is shared between tests, so events of an earlier test have to go first.
    reportedEvents.clear();

    const std::string picture = JavaDevice::dataFolder() + "/win.png";
    std::ofstream(picture) << "picture";
    EXPECT_TRUE(kHelper.call("getAdvertisingId"));
    EXPECT_TRUE(kHelper.call("getLocation"));
    // No picture, an existing one and a missing one: just the second gives a path, that of its
    // copy in the shared folder.
    for (const std::string& image : {std::string(), picture, JavaDevice::dataFolder() + "/missing.png"}) {
        EXPECT_TRUE(kHelper.call("saveAndGetExternalImagePath", image));
    }
    EXPECT_TRUE(push.call("getPushToken"));
    // Waits for the device without running main-thread tasks, so the events are queued but not yet
    // recorded.
    device.waitUntilIdle();
    EXPECT_THAT(reportedEvents, testing::IsEmpty()) << "events must wait for the next frame";
    device.processUntilIdle();
    const std::string copy = JavaDevice::dataFolder() + "/shared/win.png";
    EXPECT_THAT(reportedEvents, ElementsAre("advertising id 00000000-0000-0000-0000-000000000000", "nowhere 0.0 0.0",
                                            "no image ", "image " + copy, "no image "));
    std::string copied;
    std::ifstream(copy) >> copied;
    EXPECT_EQ(copied, "picture");

    reportedEvents.clear();
    device.setAnswer("Helper.getLocation", "12.97 77.59");
    device.setAnswer("Helper.saveAndGetExternalImagePath", "");
    device.setAnswer("GCMHelper.getPushToken", "abc");
    // This answer causes a report by itself, before the calls below, which is why "offline" comes
    // first in the list.
    device.setAnswer("Helper.isNetworkAvailable", "false");
    kHelper.call("getLocation");
    kHelper.call("saveAndGetExternalImagePath", picture);
    push.call("getPushToken");
    device.callNative("Helper.deepIntegratedMessageRecieved", {"?code=7"});
    device.processUntilIdle();
    EXPECT_THAT(reportedEvents, ElementsAre("offline", "at 12.97 77.59", "no image ", "token abc", "link code=7"));
}

jstring JNICALL returnInvalidHost(JNIEnv* env, jclass) { return engine::toJava(env, std::string("[no address")); }
jstring JNICALL returnUnreachableHost(JNIEnv* env, jclass) {
    return engine::toJava(env, std::string("255.255.255.255"));
}
jstring JNICALL returnLocalHost(JNIEnv* env, jclass) { return engine::toJava(env, std::string("localhost")); }

TEST(SimulatedPhone, ReportsWhenTheGameServerBecomesUnreachableOrReachableAgain) {
    JavaDevice device;
    registerNatives("com/quobi/DeviceHelper/NetworkChangedReceiver",
                    {makeNativeMethod("reachabilityCallback", "(Z)V", recordNetworkState)});
    // Lets the reports from the start of the device arrive, and then drops them.
    device.processUntilIdle();
    reportedEvents.clear();
    const JavaClass network = JavaClass::fromEnginePackage("desktop/Network");
    // In another network, the server may have another address. Once a reachable address is known, the name lookup may
    // fail.
    for (auto* server : {returnInvalidHost, returnUnreachableHost, returnLocalHost, returnInvalidHost}) {
        // Replaces the function from the previous round. Four looks give two events, because just
        // changes are reported: the first two hosts together give one "offline", localhost gives
        // "online", and the failed lookup in the last round changes nothing.
        registerNatives("engine/desktop/Network", {makeNativeMethod("serverHost", "()Ljava/lang/String;", server)});
        EXPECT_TRUE(network.call("look"));
        device.processUntilIdle();
    }
    EXPECT_THAT(reportedEvents, ElementsAre("offline", "online"));
}

}  // namespace
