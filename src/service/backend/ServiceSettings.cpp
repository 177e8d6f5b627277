#include "service/backend/ServiceSettings.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/crypto/Crypto.h"
#include "engine/crypto/Encoding.h"
#include "engine/log/Log.h"
#include "engine/resources/Resources.h"

extern const char* const serviceSecrets;  // the text of the file that the build was configured with

namespace {

std::filesystem::path otherFile;  // empty: the game's own
std::optional<ServiceSettings> settings;

// Fills a record from an element, and reports what nobody asked for.
class Reader {
public:
    Reader(const XmlElement& element, std::string_view fileName) : element(element), file(fileName) {}
    ~Reader() {
        for (const auto& [name, value] : element.attributes) reportUnlessKnown(name, element.line);
        for (const XmlElement& child : element.children) reportUnlessKnown(child.name, child.line);
    }
    Reader(const Reader&) = delete;
    Reader& operator=(const Reader&) = delete;

    void know(std::string_view name) { known.push_back(name); }

    void operator()(std::string_view name, std::string& value) {
        know(name);
        if (const std::string_view text = element.attribute(name, ""); !text.empty()) value = text;
    }
    void operator()(std::string_view name, bool& value) {
        know(name);
        const std::string_view text = element.attribute(name, value ? "true" : "false");
        value = text == "true";
        if (!value && text != "false") logError("{}:{}: {} is true or false, not '{}'", file, element.line, name, text);
    }
    void operator()(std::string_view name, auto& record) {
        know(name);
        const XmlElement* child = element.child(name);
        if (!child) return;
        Reader reader(*child, file);
        record.fields(reader);
    }

private:
    void reportUnlessKnown(std::string_view name, int line) const {
        if (std::ranges::find(known, name) == known.end())
            logError("{}:{}: there is no setting '{}'", file, line, name);
    }

    const XmlElement& element;
    std::string_view file;
    std::vector<std::string_view> known;
};

void add(ServiceSettings& all, const std::optional<XmlElement>& file, std::string_view name) {
    if (!file) return;
    Reader reader(*file, name);
    for (const std::string_view storeKey : {"analytics", "crashReports"}) reader.know(storeKey);  // StoreServices.h
    all.fields(reader);
}

std::optional<XmlElement> readOther(const std::filesystem::path& file) {
    const auto bytes = Resources::bytes(file);
    if (bytes) return parseXml({reinterpret_cast<const char*>(bytes->data()), bytes->size()}, file.string());
    logError("{} cannot be read, so the games service has no settings", file.string());
    return std::nullopt;
}

void checkKey(const std::string& credentialsKey) {
    if (!credentialsKey.empty() && fromHex(credentialsKey).value_or("").size() != Crypto::aesBlock)
        logError("The games service's credentialsKey is not {} bytes in hex: no password is stored", Crypto::aesBlock);
}

void tellWhatIsMissing(const ServiceSettings& all) {
    const struct {
        std::string_view setting;
        bool isThere;
        std::string_view feature;
    } needs[] = {
        {"project apiKey", !all.project.ApiKey().empty(), "accounts"},
        {"project projectId", !all.project.ProjectId().empty(), "functions"},
        {"project appId", !all.project.AppId().empty(), "remote values"},
        {"secrets countrySecret", !all.secrets.countrySecret.empty(), "countries"},
        {"secrets customTokenPassword", !all.secrets.customTokenPassword.empty(), "signing in by itself"},
        {"secrets credentialsKey", !all.secrets.credentialsKey.empty(), "stored passwords"},
        {"secrets pushPassword", !all.secrets.pushPassword.empty(), "notifications to others"},
        {"social address", !all.social.address.empty(), "friends"},
        {"addresses time", !all.addresses.time.empty(), "the right time"},
        {"game supportLink", !all.game.SupportLink().empty(), "support"},
        {"links agreement", !all.links.agreement.empty(), "the terms of use"},
        {"links privacy", !all.links.privacy.empty(), "the privacy notice"},
    };
    std::string missing;
    for (const auto& need : needs)
        if (!need.isThere) missing += fmt::format("{}{} ({})", missing.empty() ? "" : ", ", need.feature, need.setting);
    if (!missing.empty()) logInfo("The games service has no settings for {}", missing);
}

ServiceSettings read() {
    ServiceSettings all;
    if (otherFile.empty()) {
        add(all, Resources::xml("data/services"), "data/services.xml");
        if (*serviceSecrets) add(all, parseXml(serviceSecrets, "the file of secrets"), "the file of secrets");
    } else {
        add(all, readOther(otherFile), otherFile.string());
    }
    checkKey(all.secrets.credentialsKey);
    tellWhatIsMissing(all);
    return all;
}

}  // namespace

const ServiceSettings& ServiceSettings::get() {
    if (!settings) settings = read();
    return *settings;
}

void ServiceSettings::useFile(std::filesystem::path file) {
    otherFile = std::move(file);
    settings.reset();
}
