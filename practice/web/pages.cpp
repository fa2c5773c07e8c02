/*
 * Builds the client's HTML pages from a shared frame, small markup helpers and content files.
 * servePage() first compares the path with the pages that need no account; the surprise pages come
 * after the lookup of "who" and need an account that is not a robot. The surprise menu links to
 * /send and /prepare with the player's id and an item number, which servePage() turns back into an
 * entry of the same menu. /send schedules an event, while /prepare calls the item's function at
 * once. Whatever matches no page gets the 404 page.
 */
#include "practice/web/pages.h"

#include "practice/element.h"
#include "practice/handlers/server_events.h"
#include "practice/state/catalogue.h"
#include "practice/text.h"

namespace practice {
namespace {

// eventPage() also tells the player this delay in words, so change both together.
constexpr Millis time_to_close_the_page = seconds(3);
const std::string game_link = "quobiyarvel://play";  // The client closes the page when the player taps such a link.

// The title is empty if the client shows it in its own bar above the page.
WebResponse makePage(std::string_view title, std::string_view picture, const std::string& body, int status = 200) {
    // Only the title is escaped here. The picture and the body go in as they are, so a body must
    // already be valid markup.
    const std::map<std::string, std::string> blanks = {
        {"{title}", escapeXml(title)}, {"{picture}", std::string(picture)}, {"{body}", body}};
    auto html = readContentFile("frame.html");
    // The map's order fills the body first, then the picture, then the title. Each blank is
    // replaced once, at its first place in the text, and a blank that the frame lacks is skipped.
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
    return makeElement("div", {{"h2", heading}}).set("class", "card").addMarkup(content).markup();
}

// Creates a button to register and a button to enter. The page's script asks the client whether the player is
// registered, and hides the button that is not needed.
std::string describeTournament(const Tournament& tournament) {
    const auto register_at = "yarveltournamentinfo://join?tid=" + tournament.id;
    // For the ticket product cup and the tournament t7, this ends in "?tournament_sku=cup:t7". It
    // is used only if the tournament has a ticket product; otherwise the button leads to
    // register_at.
    const auto order_at = game_link + "?tournament_sku=" + tournament.ticket_product_id + ":" + tournament.id;
    const auto enter_at = game_link + "?tournament=start:" + tournament.id;
    const auto content =
        paragraph("Ten questions against nine robots. The winner gets " + withCommas(tournament.first_prize) +
                  " coins.") +
        Xml("p", "You are registered.").set("class", "state").markup() +
        (tournament.ticket_product_id.empty() ? button("Register", register_at, "button purple register")
                                              : button("Pay for a ticket", order_at, "button purple register")) +
        button("Enter " + tournament.name, enter_at, "button enter");
    return makeElement("div", {{"h2", tournament.name}})
        .set("class", "card tournament")
        .set("id", tournament.id)
        .addMarkup(content)
        .markup();
}

// Returns a link to the party for a player who has opened the page from a friend's invitation.
std::string describePartyInvitation(const std::string& code) {
    // Without a code the help page was not opened from an invitation, so it gets no card.
    if (code.empty()) return "";
    return card("You are invited", paragraph("The party has the code " + code + ".") +
                                       button("Join the party", game_link + "?message=" + encodeForUrl(code)));
}

WebResponse tournamentsPage() {
    std::string cards;
    for (const auto& tournament : tournaments()) cards += describeTournament(tournament);
    return makePage("Tournaments", "page_cup.png", cards + readContentFile("tournaments.html"));
}

WebResponse resultPage(const WebRequest& request) {
    // Passes each figure through parseNumber(), so that the page shows a number whatever the
    // parameter contains. A missing one appears as 0.
    const auto figure = [&](const char* name) { return std::to_string(parseNumber(request.parameter(name))); };
    const auto tournament = findTournament(request.parameter("tournament"));
    auto content = Xml("p", "Place " + figure("place") + " of " + figure("players")).set("class", "big").markup();
    content += paragraph("You knew " + figure("right") + " of " + figure("asked") + " answers.");
    const auto prize = parseNumber(request.parameter("prize"));
    content += paragraph(prize > 0 ? "You have won " + withCommas(prize) + " coins!"
                                   : "The first three win coins. Try again!");
    // An unknown tournament still gets a result page, under a general heading.
    return makePage("Your result", "page_cup.png", card(tournament ? tournament->name : "Tournament", content));
}

std::string describeMenuItems(const auto& items, const std::string& address) {
    std::string rows;
    int number = 0;
    for (const auto& item : items) {
        // The numbers start at 1, because parseNumber() gives 0 for a missing choice. The address
        // already has "?who=" from pageUrl(), so "&" adds the next parameter.
        rows += button(item.caption, address + "&what=" + std::to_string(++number), "row");
    }
    return rows;
}

WebResponse eventMenuPage(const ServerState& state, const Account& person) {
    const auto at_once = paragraph("Some things seldom happen by themselves. Pick one, and the server sends it.") +
                         describeMenuItems(eventMenu(), pageUrl(state, "/send", person));
    const auto later = describeMenuItems(futureEventMenu(), pageUrl(state, "/prepare", person));
    return makePage("Surprises", "page_gift.png", card("Made to order", at_once) + card("For later", later));
}

WebResponse futureEventPage(ServerState& state, Account& person, const FutureEventMenuItem& item) {
    item.prepare(state, person);
    return makePage("All set", "page_gift.png", card(item.caption, paragraph(item.instructions)));
}

WebResponse eventPage(ServerState& state, TableRegistry& tables, Account& person, const EventMenuItem& item) {
    // The task runs after this function has returned. It holds its own copy of the item, but only
    // references to the state, the tables and the account, which must therefore still exist when
    // the delay ends.
    state.scheduler.runAfter(time_to_close_the_page, [&state, &tables, &person, item] {
        triggerServerEvent(item.event, state, tables, person);
    });
    return makePage("On its way", "page_gift.png",
                    card(item.caption, paragraph("It comes in three seconds. Go and see!")));
}

}  // namespace

WebResponse servePage(ServerState& state, TableRegistry& tables, const WebRequest& request) {
    const auto& path = request.path;
    if (path == "/help") {
        const auto invitation = describePartyInvitation(std::string(request.parameter("message")));
        return makePage("", "page_owl.png", invitation + readContentFile("help.html"));
    }
    if (path == "/faq") return makePage("", "page_owl.png", readContentFile("faq.html"));
    if (path == "/support") return makePage("Help and support", "page_owl.png", readContentFile("support.html"));
    if (path == "/store") {
        return makePage(
            "Yarvel Quiz", "page_owl.png",
            card("Thank you!", paragraph("On a phone this is the store's page, where players rate the game.")));
    }
    if (path == "/terms") return makePage("", "page_owl.png", readContentFile("terms.html"));
    if (path == "/tournaments") return tournamentsPage();
    if (path == "/result") return resultPage(request);

    const auto person = state.accounts.find(request.parameter("who"));
    // A negative number becomes a huge std::size_t, so the range checks below reject it, just as
    // they reject 0 and numbers past the menu's end.
    const std::size_t choice = parseNumber(request.parameter("what"));
    if (person && !person->isRobot()) {
        if (path == "/surprises") return eventMenuPage(state, *person);
        if (path == "/send" && choice >= 1 && choice <= eventMenu().size()) {
            return eventPage(state, tables, *person, eventMenu()[choice - 1]);
        }
        if (path == "/prepare" && choice >= 1 && choice <= futureEventMenu().size()) {
            return futureEventPage(state, *person, futureEventMenu()[choice - 1]);
        }
    }
    return makePage("Not found", "page_owl.png", card("Hoo?", paragraph("There is no such page.")), 404);
}

std::string pageUrl(const ServerState& state, std::string_view path, const Account& person) {
    // The id is encoded, so that a character such as "&" in it cannot end the parameter.
    return state.url(path) + "?who=" + encodeForUrl(person.id);
}

}  // namespace practice
