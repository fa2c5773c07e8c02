/*
 * Plays the part of the tables in a running game and reads back what the game shows and sends.
 * SetUp starts the world and keeps the connection of the login; the push helpers then wrap fields
 * in a query, send it with a table as the sender, and run the world until it is idle, so a test
 * can check the effect on its next line. Requests of the game are answered by one handler per
 * namespace. The connection belongs to one login, so a test that lets the game log in again
 * fetches it anew.
 */
#pragma once

#include <string>
#include <vector>

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller_test.h"
#include "practice/server.h"
#include "table/yarvel_game.h"

// Runs the game in the lobby. The test itself writes all messages that the tables send.
class ScriptedTableTest : public ControllerTest {
protected:
    static constexpr char kTable[] = "t1@game.quiz.example";
    static constexpr char kOtherTable[] = "t2@game.quiz.example";

    // Tests that restart the world call this again to get the connection of the new login.
    void SetUp() override {
        world.start();
        connection = &world.xmppServer().waitForLogin();
        screens().clearRecords();
        screens().banners.clear();  // Removes the banners about friends who are online.
    }

    static std::string tag(const std::string& name, const std::string& content) {
        return "<" + name + ">" + content + "</" + name + ">";
    }
    static std::string query(const std::string& space, const std::string& fields = {}) {
        return "<query xmlns='" + space + "'>" + fields + "</query>";
    }
    static std::string playerElement(const std::string& id, const std::string& name) {
        return tag("player", tag("playerid", id) + tag("playername", name) + tag("player_state", "playing"));
    }

    void pushFromTable(const std::string& space, const std::string& fields, const std::string& from = kTable) {
        connection->expectAcknowledgement(connection->push(query(space, fields), from));
        world.processUntilIdle();
    }
    // Also makes the server name this table as the active one. A test that needs another answer
    // has to set it after this call.
    void pushTableInfo(const std::string& type, const std::string& state = "wait_for_players",
                       const std::string& more = {}, const std::string& from = kTable) {
        acceptRequests("game:iq:activetable", tag("table", from));
        pushFromTable("yarvel:iq:tableinfo",
                      tag("type", type) + tag("tablestate", state) + tag("money", "700") +
                          playerElement(game().me().myBareJid(), "Me") + more,
                      from);
    }
    // Accepts all requests of this namespace. gameServer() does not get them.
    void acceptRequests(const std::string& space, const std::string& fields = {}) {
        world.xmppServer().on(space, query(space, fields));
    }
    // Returns the `query` of the last request of this namespace.
    practice::Element lastRequest(const std::string& space) {
        // Runs the world first, so that a request that is still on its way is found too.
        world.processUntilIdle();
        const std::vector<practice::Element> requests = connection->receivedStanzas(space);
        return requests.empty() ? practice::Element{} : requests.back()["query"];
    }

    // Needs an open table, because the pointer is dereferenced without a check.
    const YarvelGame& model() { return *game().table().currentGame(); }
    std::vector<UiEvent> shownEvents() {
        std::vector<UiEvent> codes;
        for (const YarvelAnimations& event : screens().events) codes.push_back(event.eventCode);
        return codes;
    }
    std::vector<std::string> bannerTexts() {
        std::vector<std::string> texts;
        for (const Banner& banner : screens().banners) texts.push_back(banner.text);
        return texts;
    }

    practice::ClientConnection* connection = nullptr;
};
