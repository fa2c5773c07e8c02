#include "practice/web/pages.h"

#include "practice/desks/surprises.h"
#include "practice/element.h"
#include "practice/house/catalogue.h"
#include "practice/text.h"

namespace practice {
namespace {

constexpr Millis time_to_close_the_page = seconds(3);
const std::string game_link = "quobiyarvel://play";  // The client closes the page when the player taps such a link.

// The title is empty if the client shows it in its own bar above the page.
WebAnswer framed(std::string_view title, std::string_view picture, const std::string& body, int status = 200) {
    const std::map<std::string, std::string> blanks = {
        {"{title}", escape(title)}, {"{picture}", std::string(picture)}, {"{body}", body}};
    auto html = contentFile("frame.html");
    for (const auto& [blank, text] : blanks) {
        if (const auto at = html.find(blank); at != html.npos) html.replace(at, blank.size(), text);
    }
    return {"text/html; charset=utf-8", html, status};
}

std::string button(std::string_view caption, std::string_view address, std::string_view look = "button") {
    return Xml("a", caption).set("class", look).set("href", address).markup();
}

std::string paragraph(std::string_view text) { return Xml("p", text).markup(); }

std::string card(std::string_view heading, const std::string& content) {
    return group("div", {{"h2", heading}}).set("class", "card").addMarkup(content).markup();
}

// Creates a button to register and a button to enter. The page's script asks the client whether the player is
// registered, and hides the button that is not needed.
std::string describeTournament(const Tournament& tournament) {
    const auto register_at = "yarveltournamentinfo://join?tid=" + tournament.id;
    const auto order_at = game_link + "?tournament_sku=" + tournament.ticket + ":" + tournament.id;
    const auto enter_at = game_link + "?tournament=start:" + tournament.id;
    const auto content = paragraph("Ten questions against nine robots. The winner gets " +
                                   withCommas(tournament.best_prize) + " coins.") +
                         Xml("p", "You are registered.").set("class", "state").markup() +
                         (tournament.ticket.empty() ? button("Register", register_at, "button purple register")
                                                    : button("Pay for a ticket", order_at, "button purple register")) +
                         button("Enter " + tournament.name, enter_at, "button enter");
    return group("div", {{"h2", tournament.name}})
        .set("class", "card tournament")
        .set("id", tournament.id)
        .addMarkup(content)
        .markup();
}

// Returns a link to the party for a player who has opened the page from a friend's invitation.
std::string wayIntoParty(const std::string& code) {
    if (code.empty()) return "";
    return card("You are invited", paragraph("The party has the code " + code + ".") +
                                       button("Join the party", game_link + "?message=" + encodeForAddress(code)));
}

WebAnswer tournamentsPage() {
    std::string cards;
    for (const auto& tournament : tournaments()) cards += describeTournament(tournament);
    return framed("Tournaments", "page_cup.png", cards + contentFile("tournaments.html"));
}

WebAnswer resultPage(const WebRequest& request) {
    const auto figure = [&](const char* name) { return std::to_string(numberIn(request.parameter(name))); };
    const auto tournament = findTournament(request.parameter("tournament"));
    auto content = Xml("p", "Place " + figure("place") + " of " + figure("players")).set("class", "big").markup();
    content += paragraph("You knew " + figure("right") + " of " + figure("asked") + " answers.");
    const auto prize = numberIn(request.parameter("prize"));
    content += paragraph(prize > 0 ? "You have won " + withCommas(prize) + " coins!"
                                   : "The first three win coins. Try again!");
    return framed("Your result", "page_cup.png", card(tournament ? tournament->name : "Tournament", content));
}

std::string rowsOf(const auto& offers, const std::string& address) {
    std::string rows;
    int number = 0;
    for (const auto& offer : offers) {
        rows += button(offer.caption, address + "&what=" + std::to_string(++number), "row");
    }
    return rows;
}

WebAnswer surprisesPage(const House& house, const Account& person) {
    const auto at_once = paragraph("Some things seldom happen by themselves. Pick one, and the server sends it.") +
                         rowsOf(surprisesOnOffer(), pageFor(house, "/send", person));
    const auto later = rowsOf(preparationsOnOffer(), pageFor(house, "/prepare", person));
    return framed("Surprises", "page_gift.png", card("Made to order", at_once) + card("For later", later));
}

WebAnswer preparedPage(House& house, Account& person, const Preparation& preparation) {
    preparation.make(house, person);
    return framed("All set", "page_gift.png", card(preparation.caption, paragraph(preparation.way)));
}

WebAnswer sentPage(House& house, Hall& hall, Account& person, const SurpriseOnOffer& offer) {
    house.agenda.after(time_to_close_the_page,
                       [&house, &hall, &person, offer] { spring(offer.surprise, house, hall, person); });
    return framed("On its way", "page_gift.png",
                  card(offer.caption, paragraph("It comes in three seconds. Go and see!")));
}

}  // namespace

WebAnswer page(House& house, Hall& hall, const WebRequest& request) {
    const auto& path = request.path;
    if (path == "/help") {
        const auto way = wayIntoParty(std::string(request.parameter("message")));
        return framed("", "page_owl.png", way + contentFile("help.html"));
    }
    if (path == "/faq") return framed("", "page_owl.png", contentFile("faq.html"));
    if (path == "/support") return framed("Help and support", "page_owl.png", contentFile("support.html"));
    if (path == "/store") {
        return framed(
            "Yarvel Quiz", "page_owl.png",
            card("Thank you!", paragraph("On a phone this is the store's page, where players rate the game.")));
    }
    if (path == "/terms") return framed("", "page_owl.png", contentFile("terms.html"));
    if (path == "/tournaments") return tournamentsPage();
    if (path == "/result") return resultPage(request);

    const auto person = house.accounts.find(request.parameter("who"));
    const std::size_t choice = numberIn(request.parameter("what"));
    if (person && !person->isRobot()) {
        if (path == "/surprises") return surprisesPage(house, *person);
        if (path == "/send" && choice >= 1 && choice <= surprisesOnOffer().size()) {
            return sentPage(house, hall, *person, surprisesOnOffer()[choice - 1]);
        }
        if (path == "/prepare" && choice >= 1 && choice <= preparationsOnOffer().size()) {
            return preparedPage(house, *person, preparationsOnOffer()[choice - 1]);
        }
    }
    return framed("Not found", "page_owl.png", card("Hoo?", paragraph("There is no such page.")), 404);
}

std::string pageFor(const House& house, std::string_view path, const Account& person) {
    return house.address(path) + "?who=" + encodeForAddress(person.id);
}

}  // namespace practice
