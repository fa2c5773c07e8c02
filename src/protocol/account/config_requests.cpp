#include "protocol/account/config_requests.h"

#include "engine/device/device_clock.h"
#include "platform/deployment.h"

using buzz::FlagNamed;
using buzz::ListNamed;
using buzz::TextNamed;
using buzz::TextsNamed;
using buzz::XmlElement;

namespace game_tasks {

namespace {

using Names = std::initializer_list<std::pair<std::string_view, const char*>>;

// The texts of those elements that are there, by the names that belong to them.
std::map<std::string, std::string> ReadStored(const XmlElement& query, Names names) {
    std::map<std::string, std::string> stored;
    for (const auto& [element, name] : names) {
        if (const XmlElement* const text = query.FirstNamed(element)) stored.emplace(name, text->BodyText());
    }
    return stored;
}

std::map<std::string, std::string> ReadSettingsLinks(const XmlElement& query) {
    return ReadStored(query, {{"faqurl", "FAQ URL"},
                              {"tutorialurl", "SEE TUTORIAL URL"},
                              {"conditionsurl", "TERMS & CONDITIONS URL"},
                              {"tncurl", "TERMS N CONDITIONS URL"}});
}

std::map<std::string, std::string> ReadShareTexts(const XmlElement& query) {
    return ReadStored(query, {{"sharevia_url", "sharevia_url"},
                              {"sharevia_home_image_url", "sharevia_image_home_url"},
                              {"sharevia_home_text", "sharevia_home_text"},
                              {"sharevia_party_text", "sharevia_party_text"},
                              {"sharevia_result_text", "sharevia_result_text"},
                              {"sharevia_home_subject", "sharevia_home_subject"},
                              {"sharevia_party_subject", "sharevia_party_subject"},
                              {"sharevia_result_subject", "sharevia_result_subject"}});
}

std::string DefaultLegends() {
    const std::string host = quobi::deployment().text("hosts", "content");
    return host.empty() ? "" : "https://" + host + "/yarvel/yarvel_legends.txt";
}

// Everything but "false" switches an offer wall on.
bool ReadOfferWall(const XmlElement& query, std::string_view name) {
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
    for (const XmlElement& file : query.EachNamed("files")) {
        if (const XmlElement* const url = file.FirstNamed("url")) files.push_back(url->BodyText());
    }
    return files;
}

TournamentRegistrationInfoStruct ReadTournament(const XmlElement& tournament) {
    return {
        .tour_id = tournament.TextNamed("tid"),
        .media_link = tournament.TextNamed("media_link"),
        .ttl = tournament.TextNamed("ttl"),
    };
}

}  // namespace

GameConfigStruct GameConfigTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq)};
    const XmlElement& query = Query(iq);
    const XmlElement* const video = query.FirstNamed("rewarded_video");
    const std::string relearning = TextNamed(query, "show_relearning_button", "false");
    return {
        .settings_links = ReadSettingsLinks(query),
        .share_texts = ReadShareTexts(query),
        .help_support = query.TextNamed("help_support"),
        .support_email = query.TextNamed("support_email"),
        .rateus = FlagNamed(query, "rateus"),
        .sharevia = TextsNamed(query, "sharevia"),
        .pdm = TextsNamed(query, "pdm"),
        .button = ListNamed(query, "button", ReadButton),
        .energy = ListNamed(query, "energy", ReadEnergy),
        .rewarded_video = video ? std::optional(ReadRewardedVideo(*video)) : std::nullopt,
        .energy_data = {.max_energy = query.TextNamed("max_energy"),
                        .public_energy = query.TextNamed("public_energy"),
                        .party_energy = query.TextNamed("party_energy")},
        .login_details = {.google_reward_money = query.TextNamed("google_reward_money"),
                          .facebook_reward_money = query.TextNamed("facebook_reward_money")},
        .tapjoyenabledcoin = ReadOfferWall(query, "tapjoyenabledcoin"),
        .tapjoyenabledenergy = ReadOfferWall(query, "tapjoyenabledenergy"),
        .interestingfact = query.TextNamed("interestingfact"),
        .interestingfactfilehash = TextNamed(query, "interestingfactfilehash", "-1"),
        .legend = TextNamed(query, "legend", DefaultLegends()),
        .legendfilehash = TextNamed(query, "legendfilehash", "-1"),
        .minimumbid = query.TextNamed("minimumbid"),
        .tournaments_theme_url = TextsNamed(query, "tournaments_theme_url"),
        .tournaments_cloud_image_url = TextsNamed(query, "tournaments_cloud_image_url"),
        .delete_url_file = TextsNamed(query, "delete_url_file"),
        .tournaments_button_image_list =
            TextsNamed(buzz::ChildNamed(query, "tournaments_button_image_list"), "tournaments_button_url"),
        .files = ReadFiles(query),
        .tournaments_enrolled = ListNamed(query, "tournaments_enrolled", ReadTournament),
        .rewarded_video_enable = video ? video->TextNamed("enable") : "",
        .energy_by_invite = query.TextNamed("energy_by_invite"),
        .enable_tournament = FlagNamed(query, "enable_tournament"),
        .shake_tournament = FlagNamed(query, "shake_tournament"),
        .tournament_url = query.TextNamed("tournament_url"),
        .splash_screen_logo_url = query.TextNamed("splash_screen_logo_url"),
        .brand_impressions_url = query.TextNamed("brand_impressions_url"),
        .ingame_leave_message = query.TextNamed("ingame_leave_message"),
        .show_tournament_promo_button = FlagNamed(query, "show_tournament_promo_button"),
        .show_relearning_button = relearning.empty() || relearning == "true",
        .tournament_promo_button_goto_url = query.TextNamed("tournament_promo_button_goto_url"),
        .tournament_promo_button_image_url = query.TextNamed("tournament_promo_button_image_url"),
        .next_applaunch_webpage_url = query.TextNamed("next_applaunch_webpage_url"),
        .power_up_store_message = query.TextNamed("power_up_store_message"),
    };
}

void SyncUTCTimeTask::SyncUTCTime(const buzz::Jid& game_server) {
    const auto now = static_cast<std::int64_t>(engine::currentTime());
    MakeQuery(buzz::STR_GET, game_server, {{"client_time", std::to_string(now)}});
}

GameTimeSyncStruct SyncUTCTimeTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, "Error retrieving server time")};
    const XmlElement& query = Query(iq);
    return {
        .server_time = buzz::NumberNamed<std::int64_t>(query, "server_time"),
        .client_time = buzz::NumberNamed<std::int64_t>(query, "client_time"),
    };
}

}  // namespace game_tasks
