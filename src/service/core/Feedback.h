// The player tells the company whether he likes the game.
#pragma once

#include <string>

#include "engine/routines/Task.h"

class Feedback {
public:
    Task<void> SendFeedback(const std::string& feedback, int sentiment);  // 0: he likes it, 1: he doesn't

    // for hosts: this game asks nobody
    static void ShowFeedbackLR();
    static void ShowFeedbackLRIfNotSent();
    static bool IsFeedbackSent();
    static void SetFeedbackSent();
};
