#include "platform/files/ini_reader.h"

#include <gtest/gtest.h>

#include "engine/device/device_log.h"
#include "engine/device/http_transfer.h"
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

// Returns the values of assets/deployment.ini and of this file, which the environment variable names.
std::unique_ptr<quobi::DeploymentConfig> readDeployment(const std::string& file) {
    setenv(quobi::DeploymentConfig::kFileEnvironmentVariable, file.c_str(), 1);
    auto values = std::make_unique<quobi::DeploymentConfig>();
    unsetenv(quobi::DeploymentConfig::kFileEnvironmentVariable);
    return values;
}

TEST(DeploymentConfig, FileNamedInTheEnvironmentVariableOverridesSingleValues) {
    const World world;
    const engine::LogRecorder device;
    world.put("dev.ini", "# my machine\n[server]\nhost = localhost\nport=x1\nsecret without a name\n");
    const auto config = readDeployment(world.path("dev.ini"));
    quobi::DeploymentConfig& values = *config;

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

TEST(DeploymentConfig, RelativeCaCertificatesPathBeginsInTheFolderOfTheFile) {
    const World world;
    const engine::LogRecorder device;
    std::filesystem::create_directory(world.path("own"));
    world.put("own/dev.ini", "[server]\nextra_roots = ca.pem\n");
    readDeployment(world.path("own/dev.ini"));
    EXPECT_TRUE(device.contains("Could NOT read the CA certificates in " + world.path("own/ca.pem")));

    std::size_t lineCount = device.lines().size();
    world.put("own/ca.pem", "not in the PEM format");
    readDeployment(world.path("own/dev.ini"));
    EXPECT_EQ(device.lines().size(), ++lineCount);

    world.put("own/ca.pem", "-----BEGIN CERTIFICATE-----");
    EXPECT_EQ(readDeployment(world.path("own/dev.ini"))->text("server", "extra_roots"), world.path("own/ca.pem"));
    EXPECT_EQ(engine::caCertificatesFile(), world.path("own/ca.pem"));
    EXPECT_EQ(device.lines().size(), lineCount);
    engine::setCaCertificatesFile("");
}

TEST(DeploymentConfig, ServicesWithoutADomainAreInTheDomainOfTheGameServer) {
    const World world;
    world.put("dev.ini", "[domains]\ngame=own.example\nweb=web.example\n");
    const auto values = readDeployment(world.path("dev.ini"));
    EXPECT_EQ(values->serviceDomain("accounts"), "own.example");
    EXPECT_EQ(values->serviceDomain("web"), "web.example");
}

}  // namespace
