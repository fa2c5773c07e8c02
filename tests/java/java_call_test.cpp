/*
 * Tests the bridge from C++ to static Java methods and plug-ins: the conversion of texts, lists
 * and maps, and what a call leaves behind when it fails. A call returns an optional value, or a
 * bool if no type is given, so failures show as nullopt or false. The device's answers and its
 * list of calls show what has crossed the bridge.
 */
#include <gmock/gmock.h>

#include <thread>

#include "device/java_device.h"
#include "engine/device/device_log.h"
#include "java/java_call.h"
#include "java/java_vm.h"
#include "java/plugin_manager.h"

using engine::JavaClass;
using engine::TextMap;

namespace {

const JavaClass kHelper("com/quobi/DeviceHelper/Helper");

TEST(JavaCall, PreservesUnicodeTextsAndReplacesInvalidUtf8) {
    std::string longest;
    while (longest.size() < 65535) longest += "0123456789abcdé"[longest.size() % 14];
    // A sequence that breaks off after a valid beginning becomes one U+FFFD. Bytes that cannot
    // form a character are replaced one by one, so \xc0\xaf gives two and the surrogate three.
    const std::pair<std::string, std::string> texts[] = {
        {"", ""},
        {"Zoë 🎉 ক্বিজ ناصر 王", "Zoë 🎉 ক্বিজ ناصر 王"},
        {std::string("a\0b", 3), std::string("a\0b", 3)},
        {longest, longest},
        {"\xff", "\uFFFD"},
        {"cut \xf0\x9f\x8e", "cut \uFFFD"},
        {"cut \xf0\x9f\x8e!", "cut \uFFFD!"},
        {"short form \xc0\xaf", "short form \uFFFD\uFFFD"},
        {"surrogate \xed\xa0\x80", "surrogate \uFFFD\uFFFD\uFFFD"},
        {"beyond \xf4\x90\x80\x80", "beyond \uFFFD\uFFFD\uFFFD\uFFFD"},
    };
    JavaDevice device;
    for (const auto& [sent, received] : texts) {
        // The text goes to Java here and comes back in the next line, so both conversions are
        // tested.
        device.setAnswer("Helper.getOperator", sent);
        EXPECT_EQ(kHelper.call<std::string>("getOperator"), received);
    }
}

TEST(JavaCall, PassesLargeListsAndMapsToJava) {
    engine::TextList ids;
    TextMap table;
    // JNI guarantees room for just 16 local references, far fewer than these elements would need
    // together.
    for (int i = 0; i < 1000; ++i) {
        ids.push_back("id" + std::to_string(i));
        table[ids.back()] = "🎉";
    }
    JavaDevice device;
    auto* store = engine::loadPlugin("IAPGooglePlay");
    ASSERT_TRUE(store);
    EXPECT_TRUE(store->call("getProductsInfo", ids));
    EXPECT_TRUE(store->call("consumeProduct", table));
    const auto calls = device.takeCalls();
    ASSERT_EQ(calls.size(), 2u);
    EXPECT_THAT(calls[0], testing::StartsWith("IAPGooglePlay.getProductsInfo([id0, id1, id2, "));
    // Keys arrive in text order, which puts id998 and id999 last.
    EXPECT_THAT(calls[1], testing::EndsWith("id998=🎉, id999=🎉})"));
    engine::unloadPlugin("IAPGooglePlay");
    device.processUntilIdle();
}

TEST(JavaCall, ReturnsNoValueWhenTheMethodCannotBeCalled) {
    JavaDevice device;
    const engine::LogRecorder log;
    const auto expectNothing = [] {
        EXPECT_FALSE(kHelper.call("getLocation"));
        EXPECT_EQ(kHelper.call<std::string>("getOperator"), std::nullopt);
        EXPECT_EQ(kHelper.call<TextMap>("getKeyValueFromUrl", "?a=b"), std::nullopt);
    };
    // This new thread is not attached to the Java VM.
    std::thread(expectNothing).join();

    JavaVM* vm = nullptr;
    engine::javaEnvironment()->GetJavaVM(&vm);
    // The pointer saved above must be restored before the calls that follow.
    engine::setJavaVm(nullptr);
    expectNothing();
    EXPECT_EQ(engine::loadPlugin("AdsAdmob"), nullptr);
    engine::setJavaVm(vm);

    EXPECT_FALSE(JavaClass("com/quobi/Nowhere").call("getLocation"));
    EXPECT_FALSE(kHelper.call("getLocation", 5)) << "this method has no parameters";
    EXPECT_EQ(kHelper.call<bool>("getOperator"), std::nullopt) << "this method returns a text";
    EXPECT_THAT(device.takeCalls(), testing::IsEmpty());
    EXPECT_TRUE(log.lines().empty());
}

TEST(JavaCall, RemovesItsOwnJniLocalReferenceFrame) {
    JavaDevice device;
    JNIEnv* env = engine::javaEnvironment();
    // If the call left its own frame behind, PopLocalFrame() would remove that one, and this frame
    // would keep the text alive.
    ASSERT_EQ(env->PushLocalFrame(4), 0);
    const jweak text = env->NewWeakGlobalRef(env->NewStringUTF("only this frame holds it"));
    EXPECT_EQ(kHelper.call<std::string>("getDeviceModel"), "PC");
    env->PopLocalFrame(nullptr);
    EXPECT_TRUE(JavaClass("java/lang/System").call("gc"));
    // A weak reference equals null once its object has been collected.
    EXPECT_TRUE(env->IsSameObject(text, nullptr)) << "the call has not removed its own frame";
    env->DeleteWeakGlobalRef(text);
}

TEST(JavaCall, LogsJavaExceptionsWithoutTheArgumentsOfTheCall) {
    JavaDevice device;
    const engine::LogRecorder log;
    auto* store = engine::loadPlugin("IAPGooglePlay");
    ASSERT_TRUE(store);
    // An answer without a leading code makes the Java method throw.
    device.setAnswer("IAPGooglePlay.payForProduct", "no code");
    EXPECT_FALSE(store->call("payForProduct", TextMap{{"IAPId", "secret"}}));
    ASSERT_EQ(log.lines().size(), 1u);
    // Comparing the whole line proves that "secret" is not in the log.
    EXPECT_EQ(log.lines()[0].text, "engine.plugin.IAPGooglePlay.payForProduct has thrown");
    EXPECT_EQ(kHelper.call<std::string>("getDeviceModel"), "PC") << "the exception must not affect the next call";
    engine::unloadPlugin("IAPGooglePlay");
}

}  // namespace
