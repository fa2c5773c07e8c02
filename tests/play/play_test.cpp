#include "play_test.h"

#include "controller/base/current_table.h"
#include "controller/flow/navigation.h"
#include "controller/play/joining.h"
#include "engine/engine.h"
#include "practice/server.h"

std::string field(const std::string& name, const std::string& text) {
    return "<" + name + ">" + practice::escape(text) + "</" + name + ">";
}

void PlayTest::start(practice::GameOptions house) {
    house.shape.emoticons = false;
    world.emplace(ScreenWorld::Options{.house = std::move(house), .plainLobby = true});
    world->start();
}

void PlayTest::join(const std::string& type, const std::string& code) {
    world->game().joining().joinPublicTable(type, code);
    ASSERT_TRUE(world->runUntil([this] { return world->game().table().currentGame() != nullptr; }));
}

void PlayTest::enterGame() {
    ASSERT_TRUE(world->runUntil([this] { return world->house().question().has_value(); }));
    world->settle();
    world->game().navigation().showGamePlayScene();
    ASSERT_TRUE(waitForOptions(question().number));
}

bool PlayTest::waitForOptions(int questionNumber) {
    const auto areUp = [&] {
        const auto open = world->house().question();
        return open && open->number == questionNumber && world->shows(open->text) && world->shows("option_9patch.png");
    };
    if (!world->runUntil(areUp, 40)) return false;
    world->run(0.5f);
    return true;
}

PlayTest::Texts PlayTest::heard(const std::string& topic, const std::string& field) {
    Texts texts;
    for (const auto& request : world->house().heard(topic)) {
        texts.push_back((topic == "message" ? request : request["query"])[field].text);
    }
    return texts;
}

engine::MenuItem& PlayTest::buttonOf(const std::string& text) {
    const engine::Node* label = sight::findText(text);
    if (!label) throw std::runtime_error("no \"" + text + "\" among " + testing::PrintToString(sight::texts()));
    return dynamic_cast<engine::MenuItem&>(*label->parent());
}

std::string PlayTest::lookOf(const std::string& text) {
    return std::string(engine::as<engine::Sprite>(buttonOf(text).normalPicture())->pictureName());
}

bool PlayTest::showsDownload(engine::Size pixels) {
    const std::function<bool(const engine::Node&)> holdsIt = [&](const engine::Node& node) {
        if (!node.isVisible()) return false;
        const auto* sprite = engine::as<const engine::Sprite>(&node);
        if (sprite && sprite->texture() && sprite->texture()->size() == pixels) return true;
        return std::ranges::any_of(node.children(), [&](const auto& child) { return holdsIt(*child); });
    };
    return holdsIt(*engine::mainLayer());
}

void ScriptedTable::sitDown(const Texts& others, const Question& first, practice::GameOptions house) {
    house.shape.robots = 0;
    start(std::move(house));
    line_ = &world->server().player();
    join("public");
    for (const std::string& player : others) seat(player);
    ask(first);
    world->game().navigation().showGamePlayScene();
    world->run(1);
}

std::string ScriptedTable::idOf(const std::string& player) {
    if (player == kMe) return world->house().person().id;
    return "robot" + std::to_string(std::hash<std::string>{}(player) % 100000) + "@guest.quiz.example";
}

void ScriptedTable::push(const std::string& space, const std::string& fields) {
    world->house().push("yarvel:iq:" + space, fields);
    world->settle();
}

void ScriptedTable::seat(const std::string& player, const std::string& state, const std::string& letters) {
    push("playeradd", field("playerid", idOf(player)) + field("playername", player) + field("player_state", state) +
                          field("yarvel", letters));
}

void ScriptedTable::ask(const Question& question) {
    const std::string number = std::to_string(++count_);
    const auto end = static_cast<long>(engine::currentTime()) + serverAhead + question.seconds;
    asked_ = field("id", "q" + number) + field("topic", "Geography") + field("question", question.text) +
             field("type", question.type) + field("link", question.link) + field("video_link", question.video) +
             field("extraques_type", question.extra) + field("correct_ans", question.right) +
             field("polled_ans", question.polled) + field("timeout", std::to_string(question.seconds * 1000)) +
             field("utc_timeout", std::to_string(end));
    for (const std::string& option : question.options) asked_ += "<option>" + field("text", option) + "</option>";
    push("question", field("questionNumber", number) + asked_);
}

void ScriptedTable::askAndWait(const Question& question) {
    ask(question);
    world->run(2.1f);
}

void ScriptedTable::tellAnswered(const std::string& player) {
    push("processanswer", "<answer><player>" + field("playerid", idOf(player)) + "</player></answer>");
}

void ScriptedTable::tellResult(const std::vector<Row>& rows, const std::string& fastest, const std::string& more) {
    std::string claim;
    for (const Row& row : rows) {
        claim += "<player>" + field("playerid", idOf(row.player)) + field("answercorrect", row.verdict) +
                 field("yarvel", row.letters) + "</player>";
    }
    push("broadcast:roundresult",
         "<claim>" + claim + "</claim>" + field("fastest", fastest.empty() ? "false" : idOf(fastest)) + more);
}

void ScriptedTable::tellGameResult() {
    push("broadcast:results", field("playerid", idOf(kMe)) + field("table_type", "public") + field("timeout", "15") +
                                  field("utc_timeout", std::to_string(static_cast<long>(engine::currentTime()) + 15)));
}

void ScriptedTable::comeBack(const std::string& state, const std::string& fields) {
    world->house().answerOnce("joinactivetable", "");
    world->game().joining().joinActiveTable(world->game().table().currentTableId());
    world->settle();
    push("tableinfo", field("type", "public") + field("tablestate", state) + fields);
    world->run(0.5f);
}

void ScriptedTable::chat(const std::string& player, const std::string& text) {
    line_->send("<message type='chat' from='" + idOf(player) + "'>" + field("body", text) + "</message>");
    world->settle();
}
