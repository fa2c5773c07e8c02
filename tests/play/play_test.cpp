/*
 * Drives the game scene through a simulated server and reads the outcome back from the nodes on
 * screen and the requests the server received. `start` creates `world`, which the other steps use,
 * so it comes first; `join` and then `enterGame` follow for a game that the server runs itself.
 * `ScriptedTable` replaces those steps with `joinTable`, after which the test pushes each event as
 * XML built by `makeElement`. Pushes process pending work before they return, so a test can check
 * the effects of an event right after sending it.
 */
#include "play_test.h"

#include "controller/base/current_table.h"
#include "controller/flow/navigation.h"
#include "controller/play/seat_manager.h"
#include "engine/engine.h"
#include "practice/server.h"

// Escapes the text but not the name. Nested elements must therefore be joined around the result,
// since markup passed as `text` would arrive as plain characters.
std::string makeElement(const std::string& name, const std::string& text) {
    return "<" + name + ">" + practice::escapeXml(text) + "</" + name + ">";
}

void PlayTest::start(practice::GameOptions options) {
    // Set after the caller's options, so a test cannot turn this on through `options`.
    options.gameplay.robots_send_emoticons = false;
    world.emplace(ScreenWorld::Options{.serverOptions = std::move(options), .hasEmptyLobby = true});
    world->start();
}

void PlayTest::join(const std::string& type, const std::string& code) {
    world->game().seatManager().joinPublicTable(type, code);
    // A failed assertion leaves only this function, so the calling test continues unless it checks
    // for fatal failures.
    ASSERT_TRUE(world->runUntil([this] { return world->game().table().currentGame() != nullptr; }));
}

void PlayTest::enterGame() {
    ASSERT_TRUE(world->runUntil([this] { return world->gameServer().currentQuestion().has_value(); }));
    world->processUntilIdle();
    world->game().navigation().showGamePlayScene();
    ASSERT_TRUE(waitForOptions(question().number));
}

bool PlayTest::waitForOptions(int questionNumber) {
    // Comparing the number keeps a later question from counting as the expected one. The text
    // alone is not enough, because the option pictures must be up too.
    const auto areUp = [&] {
        const auto open = world->gameServer().currentQuestion();
        return open && open->number == questionNumber && world->shows(open->text) && world->shows("option_9patch.png");
    };
    if (!world->runUntil(areUp, 40)) return false;
    world->run(0.5f);
    return true;
}

PlayTest::Texts PlayTest::receivedFields(const std::string& topic, const std::string& field) {
    Texts texts;
    for (const auto& request : world->gameServer().receivedStanzas(topic)) {
        // Chat messages carry the field directly, while other topics carry it inside their `query`
        // element.
        texts.push_back((topic == "message" ? request : request["query"])[field].text);
    }
    return texts;
}

engine::MenuItem& PlayTest::buttonOf(const std::string& text) {
    const engine::Node* label = on_screen::findText(text);
    if (!label) throw std::runtime_error("no \"" + text + "\" among " + testing::PrintToString(on_screen::texts()));
    // The label must be a direct child of the button. With any other parent, the cast to a
    // reference throws `std::bad_cast`, which fails the test.
    return dynamic_cast<engine::MenuItem&>(*label->parent());
}

std::string PlayTest::pictureNameOf(const std::string& text) {
    return std::string(engine::as<engine::Sprite>(buttonOf(text).normalPicture())->pictureName());
}

bool PlayTest::isDownloadShown(engine::Size pixels) {
    // A named `std::function` lets the lambda call itself. A hidden node ends the search of its
    // whole subtree, so a picture below it does not count as shown.
    const std::function<bool(const engine::Node&)> holdsIt = [&](const engine::Node& node) {
        if (!node.isVisible()) return false;
        const auto* sprite = engine::as<const engine::Sprite>(&node);
        if (sprite && sprite->texture() && sprite->texture()->size() == pixels) return true;
        return std::ranges::any_of(node.children(), [&](const auto& child) { return holdsIt(*child); });
    };
    return holdsIt(*engine::mainLayer());
}

void ScriptedTable::joinTable(const Texts& otherPlayers, const Question& first, practice::GameOptions options) {
    // Overrides the caller's value, so that only the players added by the test sit at the table.
    options.gameplay.robot_count = 0;
    start(std::move(options));
    connection_ = &world->xmppServer().waitForLogin();
    join("public");
    for (const std::string& player : otherPlayers) addPlayer(player);
    sendQuestion(first);
    world->game().navigation().showGamePlayScene();
    world->run(1);
}

std::string ScriptedTable::idOf(const std::string& player) {
    if (player == kMe) return world->gameServer().playerInfo().id;
    // The same name gives the same ID within a run, so later events refer to the player that
    // `addPlayer` announced. Two names could in principle share an ID, as there are only 100000
    // values.
    return "robot" + std::to_string(std::hash<std::string>{}(player) % 100000) + "@guest.quiz.example";
}

void ScriptedTable::push(const std::string& space, const std::string& fields) {
    world->gameServer().push("yarvel:iq:" + space, fields);
    world->processUntilIdle();
}

void ScriptedTable::addPlayer(const std::string& player, const std::string& state, const std::string& letters) {
    push("playeradd", makeElement("playerid", idOf(player)) + makeElement("playername", player) +
                          makeElement("player_state", state) + makeElement("yarvel", letters));
}

void ScriptedTable::sendQuestion(const Question& question) {
    const std::string number = std::to_string(++questionCount_);
    // With a clock at 1000, an offset of 5 and 15 seconds, `utc_timeout` is 1020 and `timeout` is
    // 15000: the first is a point in time in seconds, the second a duration in milliseconds.
    const auto end = static_cast<long>(engine::unixTime()) + serverClockOffset + question.seconds;
    // Kept without `questionNumber`, so that `questionForTableInfo` can reuse the fields after the
    // push.
    questionFields_ = makeElement("id", "q" + number) + makeElement("topic", "Geography") +
                      makeElement("question", question.text) + makeElement("type", question.type) +
                      makeElement("link", question.link) + makeElement("video_link", question.video) +
                      makeElement("extraques_type", question.extra) + makeElement("correct_ans", question.right) +
                      makeElement("polled_ans", question.polled) +
                      makeElement("timeout", std::to_string(question.seconds * 1000)) +
                      makeElement("utc_timeout", std::to_string(end));
    // The outer tags are written by hand because `makeElement` would escape the inner `text`
    // element.
    for (const std::string& option : question.options)
        questionFields_ += "<option>" + makeElement("text", option) + "</option>";
    push("question", makeElement("questionNumber", number) + questionFields_);
}

void ScriptedTable::sendQuestionAndWait(const Question& question) {
    sendQuestion(question);
    world->run(2.1f);
}

// Tells only that the player has answered; the verdict follows with `sendRoundResult`.
void ScriptedTable::reportAnswered(const std::string& player) {
    push("processanswer", "<answer><player>" + makeElement("playerid", idOf(player)) + "</player></answer>");
}

void ScriptedTable::sendRoundResult(const std::vector<Row>& rows, const std::string& fastest,
                                    const std::string& moreFields) {
    std::string claim;
    for (const Row& row : rows) {
        claim += "<player>" + makeElement("playerid", idOf(row.player)) + makeElement("answercorrect", row.verdict) +
                 makeElement("yarvel", row.letters) + "</player>";
    }
    // An empty `fastest` is sent as the word "false" instead of an ID. `moreFields` is appended
    // unescaped, so it must already consist of elements.
    push("broadcast:roundresult", "<claim>" + claim + "</claim>" +
                                      makeElement("fastest", fastest.empty() ? "false" : idOf(fastest)) + moreFields);
}

void ScriptedTable::sendGameResult() {
    push("broadcast:results",
         makeElement("playerid", idOf(kMe)) + makeElement("table_type", "public") + makeElement("timeout", "15") +
             makeElement("utc_timeout", std::to_string(static_cast<long>(engine::unixTime()) + 15)));
}

void ScriptedTable::rejoinTable(const std::string& state, const std::string& fields) {
    // The reply must be in place before the join request goes out, because `processUntilIdle`
    // handles that request.
    world->gameServer().answerOnce("joinactivetable", "");
    world->game().seatManager().joinActiveTable(world->game().table().currentTableId());
    world->processUntilIdle();
    push("tableinfo", makeElement("type", "public") + makeElement("tablestate", state) + fields);
    world->run(0.5f);
}

void ScriptedTable::sendChatMessage(const std::string& player, const std::string& text) {
    // Goes through the client's own connection, not `push`, so `joinTable` must have set
    // `connection_` first.
    connection_->send("<message type='chat' from='" + idOf(player) + "'>" + makeElement("body", text) + "</message>");
    world->processUntilIdle();
}
