/*
 * Checks how the XML reply to a settings request turns into a GameConfigStruct, with its texts,
 * flags, lists, maps and nested records. The tests pass child elements to read, which sends a new
 * request and answers it with them, so one result does not depend on another. makeElements gives
 * an element its own name as text. The expected values are therefore mostly the element names
 * themselves, and a field filled from the wrong element shows up as a wrong word.
 */
#include "message_test.h"
#include "platform/deployment_config.h"
#include "protocol/account/config_requests.h"

namespace {

class GameConfig : public MessageTest {
protected:
    // The children are pasted unescaped into the query, so they must be well-formed XML.
    std::unique_ptr<GameConfigStruct> read(const std::string& children) {
        return sendRequest(&game_tasks::GameConfigTask::AskForGameConfig, buzz::Jid("game.quiz.test"))
            .replyWithResult("<query xmlns='game:iq:getgameconfig'>" + children + "</query>");
    }
};

using Texts = std::vector<std::string>;
using Stored = std::map<std::string, std::string>;

TEST_F(GameConfig, ReadsAllTextSettingsSentByTheServer) {
    // The order of these names must match the order of the fields joined below. A new setting has
    // to be added at the same position in both lists.
    const std::string names =
        "help_support support_email interestingfact interestingfactfilehash legend legendfilehash minimumbid "
        "energy_by_invite tournament_url splash_screen_logo_url brand_impressions_url ingame_leave_message "
        "tournament_promo_button_goto_url tournament_promo_button_image_url next_applaunch_webpage_url "
        "power_up_store_message max_energy public_energy party_energy google_reward_money facebook_reward_money";
    const auto config = read(makeElements(names));
    // The elements are flat in the reply, but the energy limits and the reward amounts land in the
    // nested energy_data and login_details.
    EXPECT_EQ(
        joinFields(config->help_support, config->support_email, config->interestingfact,
                   config->interestingfactfilehash, config->legend, config->legendfilehash, config->minimumbid,
                   config->energy_by_invite, config->tournament_url, config->splash_screen_logo_url,
                   config->brand_impressions_url, config->ingame_leave_message,
                   config->tournament_promo_button_goto_url, config->tournament_promo_button_image_url,
                   config->next_applaunch_webpage_url, config->power_up_store_message, config->energy_data.max_energy,
                   config->energy_data.public_energy, config->energy_data.party_energy,
                   config->login_details.google_reward_money, config->login_details.facebook_reward_money),
        names);
}

TEST_F(GameConfig, UsesDefaultsForMissingXmlElements) {
    // The default link of legend contains this host, so it is set before the reply is read.
    quobi::deploymentConfig().set("hosts", "content", "content.quiz.test");
    const auto missing = read("");
    EXPECT_EQ(joinFields(missing->interestingfactfilehash, missing->legend, missing->legendfilehash),
              "-1 https://content.quiz.test/yarvel/yarvel_legends.txt -1");
    EXPECT_FALSE(missing->rewarded_video);
    // An element that is present but empty overrides the default with an empty text. Three empty
    // fields joined by spaces give the two spaces expected below.
    const auto empty = read("<interestingfactfilehash/><legend/><legendfilehash/>");
    EXPECT_EQ(joinFields(empty->interestingfactfilehash, empty->legend, empty->legendfilehash), "  ");
    // The defaults belong to a successful reply. After an error the same fields are empty, without
    // the -1 and without the link.
    const auto refused =
        sendRequest(&game_tasks::GameConfigTask::AskForGameConfig, buzz::Jid("game.quiz.test")).replyWithError("");
    EXPECT_EQ(joinFields(refused->interestingfactfilehash, refused->legend, refused->legendfilehash), "  ");
}

TEST_F(GameConfig, ConvertsTrueFalseAndInvalidTextsToFlags) {
    // Reads a flag from an element with the text "true", "yes" or "false", from an empty element, and without the
    // element.
    const auto read_flag = [this](const std::string& name, bool GameConfigStruct::*flag) {
        // Sends a separate request for each text and reads the flag through the member pointer, so
        // one lambda can check any of the flags.
        const auto with = [&](const std::string& text) {
            return (*read("<" + name + ">" + text + "</" + name + ">")).*flag;
        };
        // The order in which C++ evaluates these arguments is unspecified. That does no harm,
        // because each of them reads its own reply.
        return joinFields(with("true"), with("yes"), with("false"), with(""), (*read("")).*flag);
    };
    // The words stand for the texts true, yes and false, then the empty element, then the missing
    // one. These flags are set by the exact text true and by none of the other four.
    const std::string exact = "true false false false false";
    EXPECT_EQ(read_flag("rateus", &GameConfigStruct::rateus), exact);
    EXPECT_EQ(read_flag("enable_tournament", &GameConfigStruct::enable_tournament), exact);
    EXPECT_EQ(read_flag("shake_tournament", &GameConfigStruct::shake_tournament), exact);
    EXPECT_EQ(read_flag("show_tournament_promo_button", &GameConfigStruct::show_tournament_promo_button), exact);
    // For this flag an empty element counts as true, while a missing element, yes and false do
    // not.
    EXPECT_EQ(read_flag("show_relearning_button", &GameConfigStruct::show_relearning_button),
              "true false false true false");
    // Here yes sets the flag too, but false, an empty element and a missing element leave it off.
    const std::string anything = "true true false false false";
    EXPECT_EQ(read_flag("tapjoyenabledcoin", &GameConfigStruct::tapjoyenabledcoin), anything);
    EXPECT_EQ(read_flag("tapjoyenabledenergy", &GameConfigStruct::tapjoyenabledenergy), anything);
}

TEST_F(GameConfig, ReadsRepeatedXmlElementsAsLists) {
    // Mixes elements that occur once with repeated ones. A single pdm still gives a list, with one
    // entry.
    const auto config = read(
        makeElements("sharevia sharevia pdm tournaments_theme_url tournaments_cloud_image_url delete_url_file") +
        "<tournaments_button_image_list>" + makeElements("tournaments_button_url tournaments_button_url") +
        "</tournaments_button_image_list><tournaments_button_image_list>" + makeElements("tournaments_button_url") +
        "</tournaments_button_image_list><files><url>a.zip</url><url>b.zip</url></files><files/>");
    EXPECT_EQ(config->sharevia, (Texts{"sharevia", "sharevia"}));
    EXPECT_EQ(config->pdm, Texts{"pdm"});
    EXPECT_EQ(config->tournaments_theme_url, Texts{"tournaments_theme_url"});
    EXPECT_EQ(config->tournaments_cloud_image_url, Texts{"tournaments_cloud_image_url"});
    EXPECT_EQ(config->delete_url_file, Texts{"delete_url_file"});
    // Counts the enclosing lists and not the three links inside them: the first list holds two
    // links and the second holds one.
    EXPECT_EQ(config->tournaments_button_image_list.size(), 2);
    // A files element contributes its first url, so b.zip is left out. The empty files element
    // adds no entry.
    EXPECT_EQ(config->files, Texts{"a.zip"});
}

TEST_F(GameConfig, StoresLinksAndShareTextsUnderTheirSettingsKeys) {
    const auto config = read(
        makeElements("faqurl tutorialurl conditionsurl tncurl sharevia_url sharevia_home_image_url sharevia_home_text "
                     "sharevia_party_text sharevia_result_text sharevia_home_subject sharevia_party_subject "
                     "sharevia_result_subject"));
    // The keys differ from the element names, so code that looks up a link must use these exact
    // texts.
    EXPECT_EQ(config->settings_links, (Stored{{"FAQ URL", "faqurl"},
                                              {"SEE TUTORIAL URL", "tutorialurl"},
                                              {"TERMS & CONDITIONS URL", "conditionsurl"},
                                              {"TERMS N CONDITIONS URL", "tncurl"}}));
    // Four of the twelve elements are links, and the other eight are share texts. The size is
    // checked before the lookups below, because the index operator of a map inserts an entry for a
    // key that is missing.
    EXPECT_EQ(config->share_texts.size(), 8);
    // The key has image and home in the opposite order from the element's name.
    EXPECT_EQ(config->share_texts["sharevia_image_home_url"], "sharevia_home_image_url");
    EXPECT_EQ(config->share_texts["sharevia_party_subject"], "sharevia_party_subject");
    // An empty element still creates an entry, with an empty text. The missing links create none.
    EXPECT_EQ(read("<tncurl/>")->settings_links, (Stored{{"TERMS N CONDITIONS URL", ""}}));
}

TEST_F(GameConfig, ReadsButtonsEnergyItemsAndTournaments) {
    const std::string button = "image text position call_to energyrequired promotion type";
    const std::string video = "channel unitid appid enable";
    // The second button is empty but still counts, which makes the 2 in the sizes below.
    const auto config = read("<button>" + makeElements(button) + "</button><button/><energy>" +
                             makeElements("name amount energyonconsume url") + "</energy><rewarded_video>" +
                             makeElements(video) + "</rewarded_video><tournaments_enrolled>" +
                             makeElements("tid media_link ttl") + "</tournaments_enrolled>");
    // Must stop the test on a mismatch, because the first entry of each list is read afterwards.
    ASSERT_EQ(joinFields(config->button.size(), config->energy.size(), config->tournaments_enrolled.size()), "2 1 1");
    const ConfigurableButtons& first = config->button[0];
    EXPECT_EQ(joinFields(first.image, first.text, first.position, first.call_to, first.energyrequired, first.promotion,
                         first.type),
              button);
    const EnergyStruct& energy = config->energy[0];
    // The text of amount does not reach the record. The field is empty, which leaves two spaces
    // between name and energyonconsume.
    EXPECT_EQ(joinFields(energy.name, energy.amount, energy.energyonconsume, energy.url), "name  energyonconsume url");
    ASSERT_TRUE(config->rewarded_video);
    EXPECT_EQ(joinFields(config->rewarded_video->channel, config->rewarded_video->unitid, config->rewarded_video->appid,
                         config->rewarded_video->enable),
              video);
    // The text of enable is kept twice, in the nested record and directly in the configuration.
    EXPECT_EQ(config->rewarded_video_enable, "enable");
    const TournamentRegistrationInfoStruct& tournament = config->tournaments_enrolled[0];
    // The element tid fills tour_id. Nothing in the reply gives a registration, yet it is true for
    // a tournament listed as enrolled.
    EXPECT_EQ(joinFields(tournament.tour_id, tournament.media_link, tournament.ttl, tournament.registration),
              "tid media_link ttl true");
}

}  // namespace
