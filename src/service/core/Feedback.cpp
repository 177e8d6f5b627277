#include "service/core/Feedback.h"

#include "engine/storage/Preferences.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/core/corvellPlusSystem.h"

Task<void> Feedback::SendFeedback(const std::string& feedback, int sentiment) {
    const TaskSource<void> done;
    corvellPlusSystem& service = theService();
    service.clearLastError();
    CloudFunctions::saveFeedback(feedback, sentiment).onEnd(service, [&service, sentiment, done](const auto& call) {
        if (service.recordCall(call, "SendFeedback")) {
            EmitEvent(ServiceEvents::popup_feedback_lr_closed{.closing_reason = "feedback_sent",
                                                              .like_state = std::to_string(sentiment)});
            SetFeedbackSent();
            service.PopScreen();
        } else {
            if (ServiceHub::instance) ServiceHub::instance->playErrorBanner();
            service.backend().crashReports->report("FeedbackLRSentFailure", service.GetLastError());
        }
        done.succeed();
    });
    return done.task();
}

void Feedback::ShowFeedbackLR() {
    if (ServiceHub::instance) ServiceHub::instance->showFeedbackForm();
}
void Feedback::ShowFeedbackLRIfNotSent() {
    if (!IsFeedbackSent()) ShowFeedbackLR();
}
bool Feedback::IsFeedbackSent() { return Preferences::getInt("feedbackSent") == 1; }
void Feedback::SetFeedbackSent() { Preferences::setInt("feedbackSent", 1); }
