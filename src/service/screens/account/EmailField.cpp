#include "service/screens/account/EmailField.h"

#include "framework/screens/RVUIScreenBase.h"
#include "service/core/EmailAddress.h"
#include "service/core/Translation.h"
#include "service/core/corvellPlusSystem.h"
#include "service/screens/SmallWidgets.h"

void EmailField::build(const Look& given) {
    look = given;
    if (!look.isValid) look.isValid = isPlainAddress;
    mark = uiScreen()->createCustomObject<conditionCheck>("mark");
    mark->build();
    constexpr float gap = 10.0f;
    const float room = mark->w() + gap;

    field = uiScreen()->createCustomObject<UIO_InputField>("email");
    field->build({.width = look.width - room,
                  .placeholder = Translation::GetTranslation(look.placeholder),
                  .keyboard = Keyboard::Email,
                  .scroll = look.scroll});
    _w = look.width;
    _h = field->h();
    field->object().setParent(&object());
    field->object().setLocalPosition({room * -0.5f, 0.0f, -1.0f});
    mark->object().setParent(&object());
    mark->object().setLocalPosition({w2() - mark->w2(), 0.0f, -1.0f});

    const auto report = [screen = std::string(look.screen),
                         id = std::string(look.element_id)](std::string_view action) {
        return [=](EditReason reason) {
            ServiceAnalytics::SendInteractionAnalytics(screen, "input", id, action, nameOf(reason));
        };
    };
    field->onBeginEdit = report("begin_edit");
    field->onEndEdit = report("end_edit");
    field->onChange = [this](const std::string&) {
        check();
        if (onChange) onChange();
    };
    show(Validity::Unknown);
}

void EmailField::setText(std::string_view text) {
    field->setText(text);
    if (text.empty())
        show(Validity::Unknown);
    else
        check();
}

void EmailField::check() { show(look.isValid(text()) ? Validity::Valid : Validity::Invalid); }
void EmailField::markWrong() { show(Validity::Invalid); }

void EmailField::show(Validity now) {
    state = now;
    if (now == Validity::Unknown)
        mark->hide();
    else
        mark->setCondition(isValid());
}
