#include "platform/device/game_helper.h"

#include <mutex>

#include "engine/device/device_log.h"
#include "engine/device/settings.h"
#include "java/java_call.h"
#include "java/native_guard.h"
#include "java/unicode.h"
#include "platform/settings_keys.h"
#include "platform/text/amount_formatter.h"

using engine::JavaClass;

namespace {

constexpr std::string_view kWhiteSpace = " \t\n\v\f\r";

struct ProgressProviderSlot {
    std::mutex mutex;
    GameHelper::DownloadProgressProvider provider;
};

ProgressProviderSlot& progressProviderSlot() {
    // Never destroyed, because Java threads may use it until the process ends.
    static auto* slot = new ProgressProviderSlot;
    return *slot;
}

AmountFormatter customAmountFormatter = nullptr;

std::string formatAmount(std::int64_t amount, AmountFormatter defaultFormatter) {
    engine::writeDebugLog("Android getChipsInShortFormat");
    std::string text = (customAmountFormatter ? customAmountFormatter : defaultFormatter)(std::to_string(amount));
    GameHelper::getInstance()->replace(text, "US", "");
    return text;
}

}  // namespace

void setAmountFormatter(AmountFormatter formatter) { customAmountFormatter = formatter; }

GameHelper* GameHelper::getInstance() {
    static GameHelper helper;
    return &helper;
}

std::string GameHelper::getChipsInShortFormat(std::int64_t amount) const {
    return formatAmount(amount, getNoFormaterForLorC);
}

std::string GameHelper::getChipsInFormat(std::int64_t amount) const { return formatAmount(amount, getNoFormaterFor); }

bool GameHelper::replace(std::string& text, std::string_view from, std::string_view to) const {
    const std::size_t position = text.find(from);
    if (position == std::string::npos) return false;
    text.replace(position, from.size(), to);
    return true;
}

std::string GameHelper::getTrimmedStringWithRange(std::string_view text, int limit) const {
    std::wstring characters = utf8_to_wstring(text);
    if (static_cast<std::int64_t>(characters.size()) > limit) {
        if (limit >= 2) characters.resize(limit - 2);
        characters += L"..";
    }
    return wstring_to_utf8(characters);
}

std::string GameHelper::trimWordsInStringToLength(std::string_view text, unsigned limit) const {
    if (text.empty()) return "";
    const std::string valid = wstring_to_utf8(utf8_to_wstring(text));
    std::string_view rest = valid;
    std::string result;
    char separator = ' ';
    for (std::size_t end; (end = rest.find_first_of(" \n")) != std::string_view::npos; rest.remove_prefix(end + 1)) {
        const std::string_view word = rest.substr(0, end);
        // The last word of a line is not shortened. In a text without spaces, such as Chinese, it is the whole line.
        const bool isTooLong = rest[end] == ' ' && word.size() > limit;
        result += separator;
        result += isTooLong ? getTrimmedStringWithRange(word, static_cast<int>(limit)) : std::string(word);
        separator = rest[end];
    }
    return (result += separator).append(rest);
}

bool GameHelper::checkIfStringEmptyOrWithOnlyWhiteSpace(std::string_view text) const {
    return text.find_first_not_of(kWhiteSpace) == std::string_view::npos;
}

bool GameHelper::isDeepLinkUrl(std::string_view text) const {
    return text.find("intent://") != std::string_view::npos || text.find("quobiyarvel://") != std::string_view::npos;
}

void GameHelper::playVibration() const {
    if (engine::settings().getBool(keys::kVibration, true)) Vibrate();
}

void GameHelper::printCrashlyticsLog(const std::string& text) const { printCrashlyticsLogJNI(text); }

void GameHelper::closeApplication() const { closeApplicationJNI(); }

void GameHelper::setDownloadProgressProvider(DownloadProgressProvider provider) {
    const std::lock_guard lock(progressProviderSlot().mutex);
    progressProviderSlot().provider = std::move(provider);
}

std::wstring utf8_to_wstring(std::string_view text) {
    std::wstring characters;
    while (!text.empty()) characters += static_cast<wchar_t>(engine::popFirstCharacter(text));
    return characters;
}

std::string wstring_to_utf8(std::wstring_view text) {
    std::string utf8;
    for (const wchar_t each : text) {
        const auto character = static_cast<char32_t>(each);
        const bool valid = character < 0xD800 || (character > 0xDFFF && character <= 0x10FFFF);
        engine::appendCharacter(utf8, valid ? character : 0xFFFD);
    }
    return utf8;
}

std::string getNoFormaterFor(const std::string& number) {
    return JavaClass::fromEnginePackage("app/NumberFormatter").call<std::string>("formatNumber", number).value_or("0");
}

std::string getNoFormaterForLorC(const std::string& number) {
    return JavaClass::fromEnginePackage("app/NumberFormatter")
        .call<std::string>("getNumInLakhOrCrore", number)
        .value_or("0");
}

void Vibrate() { JavaClass::fromEnginePackage("app/SoundUtil").call("vibrate"); }

void printCrashlyticsLogJNI(const std::string& text) {
    JavaClass::fromEnginePackage("app/AppActivity").call<std::string>("printCrashlyticsLog", text);
}

void closeApplicationJNI() { JavaClass::fromEnginePackage("app/AppActivity").call("closeApplication"); }

extern "C" JNIEXPORT jstring JNICALL
Java_engine_lib_MyJavascriptInterface_getTournamentContentDownloadInfo(JNIEnv* env, jclass, jstring content) {
    return engine::catchAndLogExceptions([&] {
        engine::writeDeviceLog(engine::LogPriority::Debug, "GameHelper", "getTournamentContentDownloadInfo");
        GameHelper::DownloadProgressProvider info;
        {
            const std::lock_guard lock(progressProviderSlot().mutex);
            info = progressProviderSlot().provider;
        }
        return engine::toJava(env, info ? info(engine::toText(env, content)) : "0");
    });
}
