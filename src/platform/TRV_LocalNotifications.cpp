#include "platform/TRV_LocalNotifications.h"

#include <limits>
#include <memory>
#include <stdexcept>

#include "engine/log/Log.h"
#include "engine/net/Http.h"
#include "engine/platform/Device.h"
#include "engine/resources/Xml.h"
#include "engine/scene/Scene.h"
#include "engine/storage/Preferences.h"
#include "platform/StoreServices.h"

namespace {

constexpr std::string_view uidKey = "Notifications_UID", countKey = "Notifications_Count";
constexpr int linkWasFollowed = std::numeric_limits<int>::max();  // a count that no alert reaches

// The document names its parts wherever it likes; the first one counts.
const XmlElement* find(const XmlElement& notice, std::string_view name) {
    const std::vector<const XmlElement*> all = notice.all(name);
    return all.empty() ? nullptr : all.front();
}

std::string textOf(const XmlElement& notice, std::string_view name) {
    const XmlElement* element = find(notice, name);
    return element ? element->text : "";
}

int numberOf(const XmlElement& notice, std::string_view name) {
    const XmlElement* element = find(notice, name);
    if (!element) return 0;
    const std::optional<int> number = parseInt(element->text);
    if (!number) throw std::runtime_error(fmt::format("the notice's {} '{}' is no number", name, element->text));
    return *number;
}

}  // namespace

void TRV_LocalNotifications::Initialise(const std::string& address) {
    url = address;
    if (!instance) {
        SceneObject& poller = SceneObject::create("TRV_LocalNotifications");
        Scene::keep(poller);
        instance = poller.add<TRV_LocalNotifications>();
    }
    Check();
}

void TRV_LocalNotifications::Check() {
    if (!instance || url.empty() || instance->Working()) return;
    instance->checking = startRoutine(*instance, instance->CheckNotifications(url));
}

Routine TRV_LocalNotifications::CheckNotifications(std::string address) {
    using namespace std::chrono;
    constexpr minutes betweenChecks{30};
    returnString.clear();
    destinationUrl.clear();
    logInfo("ping ping pingedy ping");
    const auto now = steady_clock::now();
    if (lastNotificationCheck && now - *lastNotificationCheck < betweenChecks) co_return;
    lastNotificationCheck = now;

    const Task<HttpReply> reply = askWeb({.address = address});
    co_await reply;
    if (const std::string problem = problemOf(reply); !problem.empty()) {
        logError("WWW error when trying to check for notifications. Error: {}", problem);
        co_return;
    }
    const std::optional<XmlElement> notice = parseXml(reply.value().body, "the notice");
    if (!notice || !find(*notice, "uid")) co_return;

    const std::string uid = textOf(*notice, "uid"), lastSeen = Preferences::getText(uidKey);
    int count = Preferences::getInt(countKey);
    if (lastSeen.empty() || lastSeen != uid)
        count = 0;
    else if (count != linkWasFollowed)
        ++count;
    if (count > 0 && find(*notice, "notification")) {
        pushNotification(*notice);
        co_await nextFrame();
    }
    const bool isAlertDue = find(*notice, "alert") && count < numberOf(*notice, "count");
    Preferences::setText(uidKey, uid);
    Preferences::setInt(countKey, count);
    if (isAlertDue) pushAlert(*notice);  // last: whoever follows it changes the count
}

void TRV_LocalNotifications::pushNotification(const XmlElement& notice) {
    const std::string title = textOf(notice, "title"), message = textOf(notice, "message"),
                      ticker = textOf(notice, "ticker");
    returnString = textOf(notice, "returndata");
    const int delay = numberOf(notice, "delay");
    logInfo("Pushing notification: {}", title);
    TRV_Etc::ShowLocalNotification(
        {.delaySeconds = delay, .title = title, .body = message, .ticker = ticker, .returnData = returnString});
}

void TRV_LocalNotifications::pushAlert(const XmlElement& notice) {
    const std::string title = textOf(notice, "title");
    returnString = textOf(notice, "yes");
    destinationUrl = textOf(notice, "url");
    logInfo("Pushing alert: {}", title);
    const auto hear = [poller = Ref(this)](std::string_view button) {
        if (poller) poller->OnAlertCallback(button);
    };
    TRV_Etc::ShowAlert(title, textOf(notice, "message"), returnString, hear, textOf(notice, "no"));
}

void TRV_LocalNotifications::OnAlertCallback(std::string_view button) {
    logInfo("Alert returned. Button: {}", button);
    if (button != returnString || destinationUrl.empty()) return;
    logInfo("Attempting to follow AlertUrl: {}", destinationUrl.substr(0, destinationUrl.find('?')));
    Device::openLink(destinationUrl);
    Preferences::setInt(countKey, linkWasFollowed);
}
