// Notices from the company: now and then the game reads a small XML document from the web, which announces a
// notification for the device, an alert, or both.
//
//     <notice>
//       <uid>summer</uid>  <title>Summer sale</title>  <message>All gems glitter.</message>
//       <notification/>  <delay>3600</delay>  <ticker>Sale!</ticker>  <returndata>sale</returndata>
//       <alert/>  <count>3</count>  <yes>Show me</yes>  <no>Later</no>  <url>https://...</url>
//     </notice>
//
// A new notice shows its alert in its first `count` checks, until its link is followed; its notification comes from the
// second check on.
#pragma once

#include <chrono>
#include <optional>
#include <string>

#include "engine/routines/Routine.h"

struct XmlElement;

class TRV_LocalNotifications : public Component {
public:
    static void Initialise(const std::string& url);  // and checks
    static void Check();

    bool Working() const { return checking.isRunning(); }
    void OnAlertCallback(std::string_view button);  // the alert's answer

    inline static Ref<TRV_LocalNotifications> instance;
    inline static std::string url;
    inline static std::optional<std::chrono::steady_clock::time_point> lastNotificationCheck;  // in this run

private:
    Routine CheckNotifications(std::string address);
    void pushNotification(const XmlElement& notice);
    void pushAlert(const XmlElement& notice);

    RoutineRef checking;
    std::string destinationUrl;  // of the alert
    std::string returnString;    // the button that leads there
};
