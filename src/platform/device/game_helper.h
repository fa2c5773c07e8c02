#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

// Small services for every screen: amounts of coins as text, shortened names, vibration. Main thread only.
//
//     label->setText(GameHelper::getInstance()->getChipsInShortFormat(coins));  // "1.5 Lakh"
//
// Texts are UTF-8 and are counted in characters; bytes that are not valid become U+FFFD.
class GameHelper {
public:
    static GameHelper* getInstance();

    std::string getChipsInShortFormat(std::int64_t amount) const;
    std::string getChipsInFormat(std::int64_t amount) const;

    // The first occurrence only; false when there is none.
    bool replace(std::string& text, std::string_view from, std::string_view to) const;
    // A longer text ends in ".." at the limit.
    std::string getTrimmedStringWithRange(std::string_view text, int limit) const;
    // Shortens every word but the last; the result begins with a blank.
    std::string trimWordsInStringToLength(std::string_view text, unsigned limit) const;
    bool checkIfStringEmptyOrWithOnlyWhiteSpace(std::string_view text) const;
    bool isDeepLinkUrl(std::string_view text) const;

    void playVibration() const;  // if the player wants it
    void printCrashlyticsLog(const std::string& text) const;
    void closeApplication() const;

    // What the in-app web page asks: how much of a tournament's content is there. The question comes on a
    // thread of Java's while the main thread goes on. May be replaced at any time.
    using ContentInfo = std::function<std::string(const std::string& content)>;
    void setContentDownloadInfo(ContentInfo info);
};

std::wstring utf8_to_wstring(std::string_view text);
std::string wstring_to_utf8(std::wstring_view text);

// The calls into Java behind the above. Of a number without an answer becomes "0".
std::string getNoFormaterFor(const std::string& number);
std::string getNoFormaterForLorC(const std::string& number);
void Vibrate();
void printCrashlyticsLogJNI(const std::string& text);
void closeApplicationJNI();
