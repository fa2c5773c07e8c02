#include "platform/files/ini_reader.h"

#include <gtest/gtest.h>

#include "engine/device/device_log.h"
#include "platform/deployment_config.h"
#include "world.h"

namespace {

using quobi::IniReader;

TEST(IniReader, ReadsSectionsKeysAndValues) {
    const World world;
    const engine::LogRecorder device;
    world.put("events.ini",
              "early = 1\r\n[Android]\rEventName = abc \na=b=c\n\n100%s words\n[ two ] rest\n;x=comment\nempty=\n"
              "twice=first\ntwice=last\n[open\nk=  v  ");
    IniReader reader(world.path("events.ini"));
    const auto pairs = reader.read_ini_file("=");
    const IniReader::Table expected = {{"_early", "1"},         {"android_eventname", "abc"}, {"android_a", "b=c"},
                                       {" two _;x", "comment"}, {" two _empty", ""},          {" two _twice", "first"},
                                       {"open_k", "v"}};
    EXPECT_EQ(pairs, expected);
    EXPECT_EQ(reader.get_value("ANDROID", "eventName", ""), "abc");
    EXPECT_EQ(reader.get_value(" two ", "twice", ""), "last");
    EXPECT_EQ(reader.get_value("android", "missing", "default"), "default");
    ASSERT_EQ(device.lines().size(), 1u);
    EXPECT_EQ(device.lines()[0].tag, " Line not captured ");
    EXPECT_EQ(device.lines()[0].text, "100%s words\n");

    EXPECT_TRUE(IniReader(world.path("missing.ini")).read_ini_file("=").empty());
}

TEST(IniReader, DecryptsSectionsKeysAndValues) {
    EXPECT_EQ(IniReader::encrypt_data("Attack at 12, Dawn!", "Lem"), "Lxflgw lx 12, Plaz!");
    const World world;
    const auto hidden = [](const char* text) { return IniReader::encrypt_data(text, "kEy"); };
    world.put("keys.ini", "[" + hidden("Android") + "]\n" + hidden("flurry_key") + "=" + hidden("Zz-09 aB"));
    IniReader reader(world.path("keys.ini"));
    EXPECT_TRUE(reader.read_encrypted_file("KeY", "=").contains("android_flurry_key"));
    EXPECT_EQ(reader.get_value("android", "flurry_key", ""), "Zz-09 aB");
}

TEST(DeploymentConfig, FileNamedInTheEnvironmentVariableOverridesSingleValues) {
    const World world;
    const engine::LogRecorder device;
    world.put("dev.ini", "# my machine\n[server]\nhost = localhost\nport=x1\nsecret without a name\n");
    setenv(quobi::DeploymentConfig::kFileEnvironmentVariable, world.path("dev.ini").c_str(), 1);
    quobi::DeploymentConfig values;
    unsetenv(quobi::DeploymentConfig::kFileEnvironmentVariable);

    EXPECT_EQ(values.text("server", "host"), "localhost");
    EXPECT_EQ(values.text("domains", "guest"), quobi::DeploymentConfig().text("domains", "guest"));
    EXPECT_NE(values.text("domains", "guest"), "");
    EXPECT_EQ(values.text("keys", "ini_cipher"), "");
    EXPECT_EQ(values.number("server", "port", 5223), 5223) << "not a number";
    EXPECT_EQ(values.number("server", "plain_port", 0), 5222);
    EXPECT_TRUE(device.contains("dev.ini: line 5 has no value"));
    EXPECT_FALSE(device.contains("secret"));

    values.set("server", "port", "41234");
    EXPECT_EQ(values.number("server", "port", 5223), 41234);
}

}  // namespace
