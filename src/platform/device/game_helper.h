#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

// Helper functions, for example to format amounts of coins, to shorten names and to vibrate. Main thread only.
//
//     label->setText(GameHelper::getInstance()->getChipsInShortFormat(coins));  // "1.5 Lakh"
//
// Texts are encoded in UTF-8. The functions that shorten a text count characters, and replace invalid bytes by U+FFFD.
class GameHelper {
public:
    static GameHelper* getInstance();

    std::string getChipsInShortFormat(std::int64_t amount) const;
    std::string getChipsInFormat(std::int64_t amount) const;

    // Replaces the first occurrence of `from`. Returns false if there is none.
    bool replace(std::string& text, std::string_view from, std::string_view to) const;
    // Shortens a text to `limit` characters if it is longer. The shortened text ends with "..", so `limit` must be at
    // least 2.
    std::string getTrimmedStringWithRange(std::string_view text, int limit) const;
    // Shortens each word that is longer than `limit` characters, except the last word of each line. The result begins
    // with a space, unless the text is empty.
    std::string trimWordsInStringToLength(std::string_view text, unsigned limit) const;
    bool checkIfStringEmptyOrWithOnlyWhiteSpace(std::string_view text) const;
    bool isDeepLinkUrl(std::string_view text) const;

    void playVibration() const;  // only if vibration is enabled in the settings
    void printCrashlyticsLog(const std::string& text) const;
    void closeApplication() const;

    // Sets the function that returns how much of a tournament's content has been downloaded. The Java side calls this
    // function for web pages that request the value. It may do so on any thread.
    using DownloadProgressProvider = std::function<std::string(const std::string& content)>;
    void setDownloadProgressProvider(DownloadProgressProvider provider);
};

std::wstring utf8_to_wstring(std::string_view text);
std::string wstring_to_utf8(std::wstring_view text);

// These functions call the Java methods that GameHelper uses. The first two return "0" if the call fails.
std::string getNoFormaterFor(const std::string& number);
std::string getNoFormaterForLorC(const std::string& number);
void Vibrate();
void printCrashlyticsLogJNI(const std::string& text);
void closeApplicationJNI();
