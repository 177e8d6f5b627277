// Asks the player whether he likes the game, and why. His answer goes to the company.
#pragma once

#include <functional>
#include <string>

#include "service/screens/HubScreen.h"

class UIO_InputField;
class UIO_TextButton;

enum class LikeState { None = -1, Like = 0, Dislike = 1 };

class popupFeedbackLRScreen : public HubScreen {
public:
    static constexpr std::string_view key = "screenFeedback";

    void activeLike() { choose(LikeState::Like); }
    void activeDislike() { choose(LikeState::Dislike); }
    void deactivateButton() { choose(LikeState::None); }
    LikeState likeState() const { return state; }

    void okAction();                                   // sends it; the form stays open if that fails
    void cancelAction();                               // closes it
    std::function<void()> m_okAction, m_cancelAction;  // besides

    void whenShown() override;
    void createScreenArrangement() override;
    void goBackHandler() override { cancelAction(); }

private:
    void choose(LikeState choice);
    RVBaseObject* addFace(std::string_view sprite, LikeState choice);

    LikeState state = LikeState::None;
    std::string comment;
    Ref<RVBaseObject> like, dislike;
    Ref<UIO_TextButton> send;
};
