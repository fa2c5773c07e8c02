#pragma once

#include <gmock/gmock.h>

#include "screens/screen_world.h"
#include "support/web_server.h"
#include "widgets/kit.h"

// Tests with a player who is logged in, an empty scene, and a web server that returns a picture for every URL.
class WidgetTest : public testing::Test {
protected:
    void SetUp() override { world.start(); }

    static engine::Node& screen() { return *engine::mainLayer(); }

    WebServer web{[](WebServer::Connection& connection) { connection.respond(engine::readFile("avtar_3.png")); }};
    ScreenWorld world{
        {.serverOptions = {.config = {{"brand_impressions_url", web.url("/seen?")}}}, .hasEmptyLobby = true}};
};
