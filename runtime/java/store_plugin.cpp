/*
 * Sells products through the Java store plug-in and brings its results back. A purchase counts as
 * running while a timer on the plug-in is scheduled: purchase() starts the timer, and
 * reportPayResult() or the timeout ends it. Payment results from Java take two paths, first to the
 * saver on the reporting thread, then to the listener on the main thread. Product lists arrive as
 * JSON texts and are parsed before they are posted.
 */
#include "java/store_plugin.h"

#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <mutex>

#include "engine/device/device_log.h"
#include "engine/scene/scheduler.h"
#include "java/native_guard.h"
#include "java/plugin_results.h"

namespace engine {
namespace {

constexpr char kPurchaseTimer[] = "paying";  // the timer that runs while a purchase waits for its result
constexpr float kPurchaseTimeoutSeconds = 30;

struct PayResultSaverState {
    std::mutex mutex;
    PayResultSaver saver;
};

// Never destroyed, because Java's threads may report a purchase until the process ends.
PayResultSaverState& payResultSaverState() {
    static auto* state = new PayResultSaverState;
    return *state;
}

void log(std::string_view text) { writeDeviceLog(LogPriority::Debug, StorePlugin::kTag, text); }

void logPayResult(int code, const std::string& message) {
    log("Pay result is : " + std::to_string(code) + "(" + message + ")");
}

// Returns a string without its quotes and any other value as compact JSON. For example, "gem"
// becomes gem, 5 becomes 5, and a nested object stays JSON text.
std::string jsonToText(const rapidjson::Value& value) {
    if (value.IsString()) return {value.GetString(), value.GetStringLength()};
    rapidjson::StringBuffer json;
    rapidjson::Writer writer(json);
    value.Accept(writer);
    return {json.GetString(), json.GetSize()};
}

std::vector<TextMap> parseProducts(const TextList& texts) {
    std::vector<TextMap> products;
    for (const std::string& text : texts) {
        rapidjson::Document json;
        json.Parse(text.data(), text.size());
        if (json.HasParseError() || !json.IsObject()) {
            writeDeviceLog(LogPriority::Warning, StorePlugin::kTag, "The store sent a product that is no JSON object");
            // Skips only this product, so the result can be shorter than the list from Java.
            continue;
        }
        TextMap& product = products.emplace_back();
        for (const auto& member : json.GetObject()) product[jsonToText(member.name)] = jsonToText(member.value);
    }
    return products;
}

}  // namespace

bool StorePlugin::isPurchaseRunning() const { return scheduler().isScheduled(*this, kPurchaseTimer); }

void StorePlugin::purchase(const std::string& product_id, const std::string& payload) {
    if (isPurchaseRunning()) {
        // The listener gets no result for the ignored call.
        log("Now is paying");
        return;
    }
    // Reports the failure in a later frame, like a result from Java, so the listener is not called
    // inside purchase(). The weak handle covers a plug-in that is unloaded before then. Only the
    // pointer to the message is captured, so it must be a string literal.
    const auto fail = [this](const char* message) {
        performOnMainThread([self = Weak<StorePlugin>(this), message] {
            if (self) self->reportPayResult(1, message, "", "");
        });
    };
    if (product_id.empty()) {
        log("The product info is empty!");
        return fail("Product info error");
    }
    if (!call("payForProduct", TextMap{{"IAPId", product_id}, {"IAPSecKey", payload}})) return fail("Store error");
    // The action is empty because only the timer's presence matters. After 30 seconds purchase()
    // accepts calls again, but no result is reported. Starting the timer after the Java call is
    // early enough, because the result is delivered in a later frame.
    scheduler().scheduleOnce(*this, kPurchaseTimer, kPurchaseTimeoutSeconds, [] {});
}

void StorePlugin::consumePurchase(const std::string& purchase_json, const std::string& signature) const {
    call("consumeProduct", TextMap{{"originaljson", purchase_json}, {"signature", signature}});
}

void StorePlugin::reportPayResult(int code, const std::string& message, const std::string& purchase_json,
                                  const std::string& signature) {
    // Ends the running state before the listener is called, so that the listener can start the
    // next purchase from within onPayResult().
    scheduler().unschedule(*this, kPurchaseTimer);
    if (listener()) {
        listener()->onPayResult(code, message, purchase_json, signature);
    } else {
        log("Result listener is null!");
    }
    logPayResult(code, message);
}

void setPayResultSaver(PayResultSaver saver) {
    const std::lock_guard lock(payResultSaverState().mutex);
    // After the swap the parameter holds the old saver. It is destroyed after the lock is
    // released, so its destructor does not run under the mutex.
    std::swap(payResultSaverState().saver, saver);
}

void savePayResult(int code, const std::string& purchase_json, const std::string& signature) {
    PayResultSaver saver;
    {
        const std::lock_guard lock(payResultSaverState().mutex);
        // Copies the saver so that it runs without the lock. It may then take its time or call
        // setPayResultSaver() without blocking on this mutex.
        saver = payResultSaverState().saver;
    }
    if (saver) saver(code, purchase_json, signature);
}

}  // namespace engine

using namespace engine;

extern "C" {

JNIEXPORT void JNICALL Java_engine_plugin_IAPWrapper_nativeOnPayResult(JNIEnv* env, jclass, jstring plugin, jint code,
                                                                       jstring message, jstring purchase_json,
                                                                       jstring signature) {
    catchAndLogExceptions([&] {
        const std::string json = toText(env, purchase_json);
        const std::string proof = toText(env, signature);
        // Runs before the result is posted, and does not depend on whether the plug-in is still
        // loaded.
        savePayResult(code, json, proof);
        postResultToPlugin<StorePlugin>({StorePlugin::kTag, "nativeOnPayResult"}, toText(env, plugin),
                                        [code, message = toText(env, message), json, proof](StorePlugin& store) {
                                            store.reportPayResult(code, message, json, proof);
                                        });
    });
}

JNIEXPORT void JNICALL Java_engine_plugin_IAPWrapper_nativeOnQueryInventoryResult(JNIEnv* env, jclass, jstring plugin,
                                                                                  jint code, jobjectArray products) {
    catchAndLogExceptions([&] {
        // The capture parses the products on the Java thread, so the main thread receives finished
        // maps.
        postResultToListener<StorePlugin>(
            {StorePlugin::kTag, "nativeOnQueryInventoryResult"}, toText(env, plugin),
            [code, products = parseProducts(toTextList(env, products))](StoreListener& listener) {
                listener.onRequestProductsResult(code, products);
            });
    });
}

}  // extern "C"
