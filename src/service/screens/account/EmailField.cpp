/*
 * Builds an e-mail field with a mark beside it and, after a failed attempt, a complaint below.
 * addTo is the way in: it stores the look, builds the parts, fills in the text and adds the whole
 * to the sheet. Typing and setText both end in show(), which keeps the state and picks the mark,
 * and then call onChange.
 */
#include "service/screens/account/EmailField.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/widgets/UIO_Sheet.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/core/EmailAddress.h"
#include "service/core/Translation.h"
#include "service/screens/SmallWidgets.h"

EmailField& EmailField::addTo(UIO_Sheet& sheet, const Look& look, std::string_view text) {
    auto* added = sheet.uiScreen()->createCustomObject<EmailField>("email");
    added->look = look;
    // check() calls isValid without testing it, so a default must be there before the text is set.
    if (!look.isValid) added->look.isValid = isPlainAddress;
    added->build(sheet.body().width, sheet.scroll());
    // Comes after build(), which creates the field and the mark. The caller can set onChange only
    // once addTo has returned, so it isn't told of this first text.
    added->setText(text);
    sheet.body().add(*added);
    return *added;
}

void EmailField::build(float width, ListScroll* scroll) {
    mark = uiScreen()->createCustomObject<conditionCheck>("mark");
    mark->build();
    constexpr float gap = 10.0f;
    // Room for the mark is taken off on both sides. A width of 400 and a mark of 30 leave 400 - 80
    // = 320; the field ends at 160, and the mark begins at 170.
    const float fieldWidth = width - 2.0f * (mark->w() + gap);  // in the middle, whether there is a mark or not

    field = uiScreen()->createCustomObject<UIO_InputField>("email");
    field->build({.width = fieldWidth,
                  .placeholder = Translation::GetTranslation(look.placeholder),
                  .keyboard = Keyboard::Email,
                  .scroll = scroll});
    _w = width;
    _h = field->h();
    if (!look.complaint.empty()) {
        complaint = uiScreen()->createCustomObject<UIO_RichText>("complaint");
        complaint->setText(look.complaint, {.color = Palette::gcol_uiRed, .width = fieldWidth});
        // The height must be complete before anything is placed by h2(). A field of 50 and a
        // complaint of 20 make 80: the field's middle goes to 40 - 25 = 15, the complaint's to 10
        // - 40 = -30, with the gap of 10 between.
        _h += gap + complaint->h();
        complaint->object().setParent(&object());
        complaint->object().setLocalPosition({complaint->w2() - field->w2(), complaint->h2() - h2(), -1.0f});
    }
    const float fieldY = h2() - field->h2();
    field->object().setParent(&object());
    field->object().setLocalPosition({0.0f, fieldY, -1.0f});
    mark->object().setParent(&object());
    mark->object().setLocalPosition({w2() - mark->w2(), fieldY, -1.0f});

    // Screen and id are copied into strings because edits come long after the look's views were
    // passed in. The action stays a view, which suits the literals given below.
    const auto report = [screen = std::string(look.screen),
                         id = std::string(look.element_id)](std::string_view action) {
        return [=](EditReason reason) {
            ServiceAnalytics::SendInteractionAnalytics(screen, "input", id, action, nameOf(reason));
        };
    };
    field->onBeginEdit = report("begin_edit");
    field->onEndEdit = report("end_edit");
    field->onChange = [this](const std::string&) {
        // Hidden before the check, because show() gives no good mark while the complaint can be
        // seen.
        if (complaint) complaint->setVisible(false);
        check();
        if (onChange) onChange();
    };
    show(Validity::Unknown);
}

void EmailField::setText(std::string_view text) {
    field->setText(text);
    // Only here does an empty text go unmarked. When the player deletes everything, check() asks
    // isValid about the empty text as about any other.
    if (text.empty())
        show(Validity::Unknown);
    else
        check();
    if (onChange) onChange();
}

void EmailField::check() { show(look.isValid(text()) ? Validity::Valid : Validity::Invalid); }
void EmailField::markWrong() { show(Validity::Invalid); }

void EmailField::show(Validity now) {
    state = now;
    if (now == Validity::Unknown)
        mark->hide();
    else
        mark->setCondition(isValid() && !(complaint && complaint->visible()));
}
