/*
 * Turns the server's reply with the game's configuration into one large record, and exchanges
 * clock times with the server. GameConfigTask passes the query element through five readers, one
 * for each subject, which fill a shared GameConfigStruct; smaller readers convert single elements
 * and lists for them. What happens to a missing element differs by field: it may leave a key out
 * of a map, or bring in a fixed default. SyncUTCTimeTask sends the device's time and returns the
 * times from the reply.
 */
#include "protocol/account/config_requests.h"

#include "engine/device/device_clock.h"
#include "platform/deployment_config.h"

using buzz::FlagNamed;
using buzz::ReadAllNamed;
using buzz::TextNamed;
using buzz::TextsNamed;
using buzz::XmlElement;

namespace game_tasks {

namespace {

using Names = std::initializer_list<std::pair<std::string_view, const char*>>;

// Returns the texts of the listed elements that the query contains. Each pair in `names` consists of the name of an
// element and the key of its text in the result.
std::map<std::string, std::string> ReadExistingTexts(const XmlElement& query, Names names) {
    std::map<std::string, std::string> stored;
    for (const auto& [element, name] : names) {
        // An element that is present but empty is stored with an empty text, while a missing one
        // gets no key at all, so whoever reads the map can tell the two apart. If two pairs had
        // the same key, the first would win, since emplace does not overwrite.
        if (const XmlElement* const text = query.FirstNamed(element)) stored.emplace(name, text->BodyText());
    }
    return stored;
}

std::map<std::string, std::string> ReadSettingsLinks(const XmlElement& query) {
    return ReadExistingTexts(query, {{"faqurl", "FAQ URL"},
                                     {"tutorialurl", "SEE TUTORIAL URL"},
                                     {"conditionsurl", "TERMS & CONDITIONS URL"},
                                     {"tncurl", "TERMS N CONDITIONS URL"}});
}

// The keys equal the element names with one exception: the text of "sharevia_home_image_url" is
// stored as "sharevia_image_home_url" and has to be looked up under that second spelling.
std::map<std::string, std::string> ReadShareTexts(const XmlElement& query) {
    return ReadExistingTexts(query, {{"sharevia_url", "sharevia_url"},
                                     {"sharevia_home_image_url", "sharevia_image_home_url"},
                                     {"sharevia_home_text", "sharevia_home_text"},
                                     {"sharevia_party_text", "sharevia_party_text"},
                                     {"sharevia_result_text", "sharevia_result_text"},
                                     {"sharevia_home_subject", "sharevia_home_subject"},
                                     {"sharevia_party_subject", "sharevia_party_subject"},
                                     {"sharevia_result_subject", "sharevia_result_subject"}});
}

std::string DefaultLegendsUrl() {
    const std::string host = quobi::deploymentConfig().text("hosts", "content");
    // Without a configured host the result is empty, because joining the parts would give an
    // address that names no host.
    return host.empty() ? "" : "https://" + host + "/yarvel/yarvel_legends.txt";
}

// Returns true unless the element `name` is missing, empty or "false".
bool IsOfferWallEnabled(const XmlElement& query, std::string_view name) {
    // The comparison is exact, so "0" or "False" also counts as enabled.
    const std::string& text = query.TextNamed(name);
    return !text.empty() && text != "false";
}

ConfigurableButtons ReadButton(const XmlElement& button) {
    return {
        .image = button.TextNamed("image"),
        .text = button.TextNamed("text"),
        .position = button.TextNamed("position"),
        .call_to = button.TextNamed("call_to"),
        .energyrequired = button.TextNamed("energyrequired"),
        .promotion = button.TextNamed("promotion"),
        .type = button.TextNamed("type"),
    };
}

EnergyStruct ReadEnergy(const XmlElement& energy) {
    return {
        .name = energy.TextNamed("name"),
        .energyonconsume = energy.TextNamed("energyonconsume"),
        .url = energy.TextNamed("url"),
    };
}

RewardedVideoConfig ReadRewardedVideo(const XmlElement& video) {
    return {
        .channel = video.TextNamed("channel"),
        .unitid = video.TextNamed("unitid"),
        .appid = video.TextNamed("appid"),
        .enable = video.TextNamed("enable"),
    };
}

std::vector<std::string> ReadFiles(const XmlElement& query) {
    std::vector<std::string> files;
    for (const XmlElement& file : query.ChildrenNamed("files")) {
        // Takes the first "url" of each "files" element and skips an element that has none, so
        // three elements of which one lacks it give two entries.
        if (const XmlElement* const url = file.FirstNamed("url")) files.push_back(url->BodyText());
    }
    return files;
}

// Fills only three fields of the record that registration replies use too; the others keep their
// defaults. The ID comes from "tid" here, but from "tour_id" in such a reply.
TournamentRegistrationInfoStruct ReadTournament(const XmlElement& tournament) {
    return {
        .tour_id = tournament.TextNamed("tid"),
        .media_link = tournament.TextNamed("media_link"),
        .ttl = tournament.TextNamed("ttl"),
    };
}

void ReadTexts(const XmlElement& query, GameConfigStruct& config) {
    config.settings_links = ReadSettingsLinks(query);
    config.share_texts = ReadShareTexts(query);
    config.help_support = query.TextNamed("help_support");
    config.support_email = query.TextNamed("support_email");
    config.sharevia = TextsNamed(query, "sharevia");
    config.pdm = TextsNamed(query, "pdm");
    config.ingame_leave_message = query.TextNamed("ingame_leave_message");
    config.power_up_store_message = query.TextNamed("power_up_store_message");
}

void ReadEconomy(const XmlElement& query, GameConfigStruct& config) {
    config.energy = ReadAllNamed(query, "energy", ReadEnergy);
    config.energy_data = {.max_energy = query.TextNamed("max_energy"),
                          .public_energy = query.TextNamed("public_energy"),
                          .party_energy = query.TextNamed("party_energy")};
    config.energy_by_invite = query.TextNamed("energy_by_invite");
    // The text field of login_details is not named here, so it keeps the default from its
    // declaration.
    config.login_details = {.google_reward_money = query.TextNamed("google_reward_money"),
                            .facebook_reward_money = query.TextNamed("facebook_reward_money")};
    config.minimumbid = query.TextNamed("minimumbid");
    config.tapjoyenabledcoin = IsOfferWallEnabled(query, "tapjoyenabledcoin");
    config.tapjoyenabledenergy = IsOfferWallEnabled(query, "tapjoyenabledenergy");
    // Without this element, rewarded_video and rewarded_video_enable both keep their defaults.
    // With it, the enable text goes into both.
    if (const XmlElement* const video = query.FirstNamed("rewarded_video")) {
        config.rewarded_video = ReadRewardedVideo(*video);
        config.rewarded_video_enable = config.rewarded_video->enable;
    }
}

void ReadLobby(const XmlElement& query, GameConfigStruct& config) {
    const std::string relearning = TextNamed(query, "show_relearning_button", "false");
    // An empty text counts as a yes, as "true" does. The default "false" and any other text, such
    // as "1", turn the flag off.
    config.show_relearning_button = relearning.empty() || relearning == "true";
    config.button = ReadAllNamed(query, "button", ReadButton);
    config.rateus = FlagNamed(query, "rateus");
    config.brand_impressions_url = query.TextNamed("brand_impressions_url");
    config.next_applaunch_webpage_url = query.TextNamed("next_applaunch_webpage_url");
}

void ReadTournaments(const XmlElement& query, GameConfigStruct& config) {
    config.tournaments_theme_url = TextsNamed(query, "tournaments_theme_url");
    config.tournaments_cloud_image_url = TextsNamed(query, "tournaments_cloud_image_url");
    // These URLs are children of a list element, one level deeper than the two lists above, hence
    // the extra step through ChildNamed.
    config.tournaments_button_image_list =
        TextsNamed(buzz::ChildNamed(query, "tournaments_button_image_list"), "tournaments_button_url");
    config.tournaments_enrolled = ReadAllNamed(query, "tournaments_enrolled", ReadTournament);
    config.enable_tournament = FlagNamed(query, "enable_tournament");
    config.shake_tournament = FlagNamed(query, "shake_tournament");
    config.tournament_url = query.TextNamed("tournament_url");
    config.show_tournament_promo_button = FlagNamed(query, "show_tournament_promo_button");
    config.tournament_promo_button_goto_url = query.TextNamed("tournament_promo_button_goto_url");
    config.tournament_promo_button_image_url = query.TextNamed("tournament_promo_button_image_url");
}

void ReadDownloads(const XmlElement& query, GameConfigStruct& config) {
    config.files = ReadFiles(query);
    config.delete_url_file = TextsNamed(query, "delete_url_file");
    config.interestingfact = query.TextNamed("interestingfact");
    config.interestingfactfilehash = TextNamed(query, "interestingfactfilehash", "-1");
    config.legend = TextNamed(query, "legend", DefaultLegendsUrl());
    config.legendfilehash = TextNamed(query, "legendfilehash", "-1");
    config.splash_screen_logo_url = query.TextNamed("splash_screen_logo_url");
}

}  // namespace

GameConfigStruct GameConfigTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    // A failed reply yields a record with the error text alone; the other fields keep their
    // defaults, so the receiver must look at the error before using them.
    if (!ok) return {.error = ErrorText(iq)};
    const XmlElement& query = QueryElement(iq);
    GameConfigStruct config;
    // The readers set different fields and none depends on what another has stored, so their order
    // is free. If two of them set the same field, the later one would win.
    ReadTexts(query, config);
    ReadEconomy(query, config);
    ReadLobby(query, config);
    ReadTournaments(query, config);
    ReadDownloads(query, config);
    return config;
}

void SyncUTCTimeTask::SyncUTCTime(const buzz::Jid& game_server) {
    // Becomes an integer first, because std::to_string of a floating-point value would add
    // decimals to the text.
    const auto now = static_cast<std::int64_t>(engine::unixTime());
    MakeQuery(buzz::STR_GET, game_server, {{"client_time", std::to_string(now)}});
}

// Puts request_time_ms_, which the task holds itself, next to the two times from the reply, so the
// receiver gets them in one record.
GameTimeSyncStruct SyncUTCTimeTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, "Error retrieving server time")};
    const XmlElement& query = QueryElement(iq);
    return {
        .server_time = buzz::NumberNamed<std::int64_t>(query, "server_time"),
        .client_time = buzz::NumberNamed<std::int64_t>(query, "client_time"),
        .monotonic_request_time_ms = request_time_ms_,
    };
}

}  // namespace game_tasks
