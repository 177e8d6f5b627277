// A page of the web over the whole screen. It closes when its object goes.
#pragma once

#include <functional>
#include <memory>
#include <string>

class WebView {
public:
    struct Listener {
        std::function<void(const std::string& message)> onMessage = [](const auto&) {};  // from the page
        std::function<void(const std::string& reason)> onError = [](const auto&) {};     // it cannot be loaded
    };

    virtual ~WebView() = default;

    // Whoever can show one fills this in at start-up. The listener is never called in the frame of the opening, and may
    // destroy the view.
    inline static std::function<std::unique_ptr<WebView>(const std::string& address, Listener listener)> open;
};
