/*
 * Checks how the service's settings are read from XML and what is logged about them. There is no
 * engine or service here: use() writes a small file and makes it the current one, and the test
 * then asks for the settings and looks at the captured log. The last test covers ServiceOptions,
 * which falls back on a component's own field if the file has no game name.
 */
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/storage/Files.h"
#include "service/backend/CorvellPlusSystemOptions.h"
#include "service/backend/ServiceSettings.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct SettingsTest : testing::Test {
    // No engine sets the content folder here, so the fixture has to do it itself.
    SettingsTest() { Resources::setFolder(CONTENT_DIR); }
    ~SettingsTest() override {
        // The chosen file is shared by the whole process; it is reset before the file is deleted,
        // so that nobody is left pointing at it.
        ServiceSettings::useFile({});
        std::filesystem::remove(file);
    }
    void use(std::string_view text) {
        writeFile(file, text);
        ServiceSettings::useFile(file);
    }

    std::filesystem::path file = std::filesystem::temp_directory_path() / "settings-test.xml";
    LogCapture log;
};

TEST_F(SettingsTest, OneLineTellsWhatIsMissing) {
    EXPECT_EQ(CorvellPlusSystemOptions::Instance().GameName(), "bruntkeep");
    ServiceSettings::get();
    // Exactly one line may be there, although the options and the settings were both asked for.
    EXPECT_THAT(log.texts(LogLevel::Information), ElementsAre(HasSubstr("accounts (project apiKey), ")));
    EXPECT_THAT(log.texts(LogLevel::Error), ElementsAre());
}

TEST_F(SettingsTest, MistakesAreReportedWithTheirPlace) {
    // Each mistake stands on a line of its own, so the reported places must be 1, 2 and 3. Names
    // are compared by case: apikey is unknown, while apiKey beside it is still read.
    use("<services isDevelopment='yes'>\n<project apiKey='k' apikey='k'/>\n<porject/></services>");
    EXPECT_EQ(ServiceSettings::get().project.ApiKey(), "k");
    const std::string name = file.string();
    EXPECT_THAT(log.texts(LogLevel::Error),
                ElementsAre(HasSubstr(name + ":1: isDevelopment"), HasSubstr(name + ":2: there is no setting 'apikey'"),
                            HasSubstr(name + ":3: there is no setting 'porject'")));

    // Four hex digits are two bytes, and the key needs 16.
    use("<services><secrets credentialsKey='0001'/></services>");
    ServiceSettings::get();
    EXPECT_TRUE(log.has("not 16 bytes in hex"));
}

TEST_F(SettingsTest, APlatformsOwnKeyHoldsWhereThereIsNoCommonOne) {
    use("<services><project apiKeyAndroid='a' appId='b' appIdAndroid='c'/></services>");
    EXPECT_EQ(ServiceSettings::get().project.ApiKey(), "a");
    // With both given, the common appId wins over the one for Android.
    EXPECT_EQ(ServiceSettings::get().project.AppId(), "b");
}

// corvellPlusSystem, as far as its options are concerned.
struct System : ServiceOptions {
    using ServiceOptions::ownOptions;
};

TEST_F(SettingsTest, GamesFromBeforeTheFileHaveTheirOwn) {
    use("<services/>");
    const System system;
    EXPECT_EQ(system.GameName(), "");
    EXPECT_FALSE(System::IsRegistrationApp());
    EXPECT_TRUE(log.has("please migrate it; using the original component field: gameName"));

    // The same system object follows each new file, so the name is not remembered from the first
    // question. Case matters: cvplus is the hub and CVPlus is an ordinary game.
    for (const auto& [name, isHub] : {std::pair("cvplus", true), std::pair("CVPlus", false)}) {
        use(std::string("<services><game gameName='") + name + "'/></services>");
        // Otherwise the message from the empty file above would still be found.
        log.clear();
        EXPECT_EQ(system.GameName(), name);
        EXPECT_EQ(System::IsRegistrationApp(), isHub);
        EXPECT_FALSE(log.has("migrate"));
    }
}

}  // namespace
