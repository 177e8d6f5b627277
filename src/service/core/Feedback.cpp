/*
 * Sends the player's opinion to the back end and remembers that it was sent. SendFeedback ends in
 * one of two ways: success emits the closing event and sets the mark, while failure shows a banner
 * and files a report. ShowFeedbackLRIfNotSent reads that mark, so a failed attempt leaves the form
 * available.
 */
#include "service/core/Feedback.h"

#include "engine/storage/Preferences.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/backend/StoredKeys.h"
#include "service/core/CloudFunctions.h"
#include "service/core/ServiceBase.h"
#include "service/core/ServiceHub.h"

namespace {

// The order matters: failure() is read only for a call that failed, and value() only for one that
// succeeded. The last line serves an answer that came but that recordCall didn't accept.
std::string whatWentWrong(const Task<std::string>& call) {
    if (call.wasCancelled()) return "SendFeedback was canceled.";
    if (!call.hasSucceeded()) return "SendFeedback encountered an error: " + call.failure().message;
    return "feedback sent failed. " + call.value();
}

}  // namespace

Task<void> Feedback::SendFeedback(const std::string& feedback, int sentiment) {
    ServiceBase& service = serviceBase();
    service.clearLastError();
    // The continuation runs after this method has returned, so it holds copies of the arguments;
    // only the service is held by reference.
    return CloudFunctions::saveFeedback(feedback, sentiment)
        .then(service, [=, &service](const Task<std::string>& call) {
            if (service.recordCall(call, "SendFeedback")) {
                EmitEvent(ServiceEvents::popup_feedback_lr_closed{.closing_reason = "feedback_sent",
                                                                  .like_state = std::to_string(sentiment)});
                SetFeedbackSent();
            } else {
                // There may be no hub to show the banner, but the report is filed either way.
                if (ServiceHub::instance) ServiceHub::instance->playErrorBanner();
                service.backend().crashReports->report("FeedbackLRSentFailure", whatWentWrong(call));
            }
        });
}

void Feedback::ShowFeedbackLR() {
    if (ServiceHub::instance) ServiceHub::instance->showFeedbackForm();
}
void Feedback::ShowFeedbackLRIfNotSent() {
    if (!IsFeedbackSent()) ShowFeedbackLR();
}
// Any stored value other than 1 counts as not sent.
bool Feedback::IsFeedbackSent() { return Preferences::getInt(storedKeys.feedbackSent) == 1; }
void Feedback::SetFeedbackSent() { Preferences::setInt(storedKeys.feedbackSent, 1); }
