// A field for an e-mail address, with a mark beside it: right, wrong, or none while nothing was typed.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "framework/widgets/UIO_InputField.h"
#include "framework/widgets/UIO_RichText.h"

class conditionCheck;
class UIO_Sheet;

class EmailField : public RVBaseObject {
public:
    enum class Validity { Unknown, Invalid, Valid };

    struct Look {
        std::string_view screen, element_id = "email_input";  // for analytics
        std::string_view placeholder = "Account/EmailHint";   // a term
        std::function<bool(std::string_view)> isValid = {};   // none: any plain address is
        std::string complaint = {};                           // what was wrong with it at the last attempt
    };
    static EmailField& addTo(UIO_Sheet& sheet, const Look& look, std::string_view text);

    const std::string& text() const { return field->text(); }
    void setText(std::string_view text);  // and checks it; an empty one is neither right nor wrong
    void check();
    Validity validity() const { return state; }
    bool isValid() const { return state == Validity::Valid; }
    void markWrong();
    UIO_InputField& input() const { return *field; }

    std::function<void()> onChange;  // after the check, whoever changed it

private:
    void build(float width, ListScroll* scroll);
    void show(Validity now);

    Look look;
    Validity state = Validity::Unknown;
    Ref<UIO_InputField> field;
    Ref<conditionCheck> mark;
    Ref<UIO_RichText> complaint;  // until he changes something
};
