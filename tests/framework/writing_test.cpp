// What people write, and how they write it: texts of any script, fields, buttons and pictures from the net.
#include <gmock/gmock.h>

#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/scene/ControlListener.h"
#include "engine/storage/Files.h"
#include "framework/MenuStage.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/widgets/UIO_CodeBoxes.h"
#include "framework/widgets/UIO_Column.h"
#include "framework/widgets/UIO_InputField.h"
#include "framework/widgets/UIO_Page.h"
#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_Sheet.h"
#include "framework/widgets/UIO_Spinner.h"
#include "framework/widgets/UIO_TextButton.h"
#include "framework/widgets/UIO_Toggle.h"
#include "framework/widgets/UIO_WebPicture.h"

using testing::ElementsAre;

namespace {

// Mixes nested tags with a bare < in "1 < 2" that opens none. The link has to remain the first in
// the text, because a test takes it by its index.
constexpr std::string_view news =
    "<align=center><size=160%>The horde writes back</size></align>\n"
    "Dear <b>valued customer</b>, your <i>pre-emptive defence</i> has been <s>ignored</s> <u>noted</u>. "
    "<color=#f8b94b>Read <link=\"https://example.com/terms\">all 400 pages of it</link></color>, or ask E = "
    "mc<sup>2</sup>.\n"
    "* free lamps\n* 1 < 2 <b><i>crustaceans</i></b> a day";
// Runs from right to left, while the digit and the Latin name inside it run the other way, so both
// directions meet within one line and within one tag.
constexpr std::string_view arabic =
    "<size=160%>أخبار من المقر</size>\nمرحبا <b>أيها القائد</b>، وصلت <color=#f8b94b>3 رسائل جديدة</color>. "
    "<link=\"https://example.com\">اقرأ المزيد</link> عن Bruntkeep اليوم.";
constexpr std::string_view hebrew =
    "<size=160%>חדשות מהמטה</size>\nשלום <b>מפקד</b>, הגיעו <color=#f8b94b>3 הודעות חדשות</color>. "
    "<link=\"https://example.com\">קראו עוד</link> על Bruntkeep היום.";

// Reads the whole file at once and shares the bytes, so whoever shows them may hold them longer
// than the caller does.
std::shared_ptr<const std::string> contentFile(std::string_view name) {
    return std::make_shared<const std::string>(readFile(std::filesystem::path(CONTENT_DIR) / name).value());
}

// A form and a page, beside each other or, on an upright screen, below.
struct Desk : RVUIScreenBase {
    void createScreenArrangement() override {
        static_cast<UI_MenuSystem*>(parentSystem())->CreateBG();
        const bool isUpright = height() > width();
        // Leaves 30 units of a half or, upright, of the whole width free, and stops at 640. A
        // width of 1024 gives 512 - 30 = 482, with the sheets' middles at -256 and 256.
        const float side = std::min((isUpright ? width() : width() * 0.5f) - 30.0f, 640.0f);
        UIO_Sheet& form = addSheet("A FORM", side, isUpright ? 0.0f : -width() * 0.25f);
        fillForm(form);
        UIO_Sheet& page = addSheet("AN EXCEPTIONALLY INTERESTING PAGE", side, isUpright ? 0.0f : width() * 0.25f);
        fillPage(page);
        if (!isUpright) return;
        // Only now can the sheets be stacked: their heights are known once they are filled and
        // settled. The form goes first, because the page hangs 20 units below its lower border.
        form.setY(topBorder() - 20.0f - form.h2());
        page.setY(form.borderBottom() - 20.0f - page.h2());
    }

    UIO_Sheet& addSheet(std::string_view title, float side, float x) {
        auto* sheet = createCustomObject<UIO_Sheet>("sheet");
        // Upright, two sheets of this height and the two gaps of 20 units still fit: at a height
        // of 1000 they take 2 * 470 + 40 = 980. Side by side, each may use all but 40 units.
        const float most = height() > width() ? height() * 0.5f - 30.0f : height() - 40.0f;
        sheet->build(title, {.width = side, .mostHeight = most, .onClose = [] {}});
        sheet->setX(x);
        return *sheet;
    }

    void fillForm(UIO_Sheet& sheet) {
        UIO_Column& form = sheet.body();
        email = createCustomObject<UIO_InputField>("email");
        email->build({.width = form.width, .placeholder = "you@example.com", .keyboard = Keyboard::Email});
        comment = createCustomObject<UIO_InputField>("comment");
        comment->build({.width = form.width, .height = 110.0f, .placeholder = "Tell us all", .hasLines = true});
        secret = createCustomObject<UIO_InputField>("secret");
        secret->build({.width = form.width * 0.5f, .isSecret = true, .isCentered = true});
        toggle = createCustomObject<UIO_Toggle>("toggle");
        toggle->build("Yes, send me <b>news</b> of lamps, crustaceans and whatever else comes to mind", form.width);
        button = createCustomObject<UIO_TextButton>("button");
        button->build("LOG IN", {.width = form.width * 0.6f, .color = Palette::gcol_btnOrange}, [this] { ++presses; });
        off = createCustomObject<UIO_TextButton>("off");
        // Counts into the same number as the other button, so a press that gets through although
        // this one is switched off shows in the tests.
        off->build("Eine ungewöhnlich lange Aufschrift für einen Knopf", {.width = form.width * 0.6f},
                   [this] { ++presses; });
        off->setInteractable(false);
        code = createCustomObject<UIO_CodeBoxes>("code");
        code->build(4);
        auto* spinner = createCustomObject<UIO_Spinner>("spinner");
        spinner->build(48.0f);
        // The type is spelled out because the parts are of different classes, from which a plain
        // list could not deduce one. Their order here is their order in the column.
        for (RVBaseObject* part : std::initializer_list<RVBaseObject*>{email.get(), comment.get(), secret.get(),
                                                                       toggle.get(), code.get(), spinner})
            form.add(*part);
        // Enter in the first field skips the comment, though that lies between the two on the
        // screen. The order of the keyboard is set by this link and not by the column.
        email->next = secret;
        sheet.foot().add(*button);
        sheet.foot().add(*off);
        sheet.settle();
    }

    void fillPage(UIO_Sheet& sheet) {
        UIO_Column& page = sheet.body();
        for (const std::string_view text : {news, arabic, hebrew}) {
            auto* shown = createCustomObject<UIO_RichText>("text");
            shown->onLink = [this](const std::string& address) { opened = address; };
            shown->setText(text, {.width = page.width});
            page.add(*shown);
            texts.push_back(shown);
        }
        // Of two windows above each other, each hides what lies in the other: only one sheet may be too long.
        const bool isShort = height() > width() && height() < 1.5f * width();
        // 768 by 1024 is short, as 1024 is below 1.5 * 768 = 1152, but 800 by 1280 is not, as 1280
        // is above 1200. On a short screen picture stays empty, so a test that needs it must take
        // another shape. This way out has to settle the sheet as well.
        if (isShort) return sheet.settle();
        picture = createCustomObject<UIO_WebPicture>("picture");
        picture->build({page.width * 0.5f, 90.0f}, PictureFit::Filling);
        page.add(*picture);
        picture->showFile(contentFile("spritesheets/ui_shared.png"));
        sheet.settle();
    }

    // These are filled while the screen is arranged, so they can be used only after it has been
    // opened.
    Ref<UIO_InputField> email, comment, secret;
    Ref<UIO_Toggle> toggle;
    Ref<UIO_CodeBoxes> code;
    Ref<UIO_TextButton> button, off;
    Ref<UIO_WebPicture> picture;
    std::vector<UIO_RichText*> texts;
    int presses = 0;
    std::string opened;
};

// A page of fifty paragraphs with a link each, and a button at its end.
struct Reading : RVUIScreenBase {
    void createScreenArrangement() override {
        page = createCustomObject<UIO_Page>("page");
        page->build(600.0f, 400.0f);
        const float width = page->column().width;
        for (int number = 0; number < 50; ++number) {
            auto* text = createCustomObject<UIO_RichText>("text");
            text->onLink = [this](const std::string& address) { opened = address; };
            // Ties the text to the page's scrolling: a drag that begins on a link has to move the
            // page and not open the link, and a text far from the window can go without its
            // letters.
            text->scroll = &page->scroll;
            text->setText(
                fmt::format("<size=200%><link={}>This is the paragraph with number {}</link></size>", number, number),
                {.width = width});
            page->column().add(*text);
            texts.push_back(text);
        }
        button = createCustomObject<UIO_TextButton>("button");
        button->build("END", {.scroll = &page->scroll}, [this] { opened = "end"; });
        page->column().add(*button);
    }

    Ref<UIO_Page> page;
    Ref<UIO_TextButton> button;
    std::vector<UIO_RichText*> texts;
    std::string opened;
};

struct Writing : testing::Test {
    explicit Writing(const EngineOptions& options = {.width = 1024, .height = 768})
        : stage(options, {MenuStage::entry<Desk>("desk")}), desk(static_cast<Desk&>(stage.open("desk"))) {}

    void tap(const RVBaseObject& widget) { play(fmt::format("{} tap {} {}", 0, widget.x(), widget.y())); }
    // Runs sixty frames even if the touches are over sooner, which gives the widgets time to react
    // before the caller looks. Touches set for a later frame would never be played.
    void play(const std::string& touches) {  // relative to now
        TouchList list(touches, "touches");
        for (int frame = 0; frame < 60; ++frame) {
            list.play(frame);
            stage.run(1);
        }
    }

    // Has to stand above desk, which is a reference to a screen that is opened in this stage.
    MenuStage stage;
    Desk& desk;
};

TEST_F(Writing, GoesFromFieldToField) {
    std::vector<std::string> told;
    desk.email->onBeginEdit = [&](EditReason reason) { told.push_back("email " + std::string(nameOf(reason))); };
    // Begin and end share one callback and so leave the same words. Only their order in the list
    // and the reason tell them apart.
    desk.email->onEndEdit = desk.email->onBeginEdit;
    desk.secret->onBeginEdit = [&](EditReason reason) { told.push_back("secret " + std::string(nameOf(reason))); };
    desk.secret->onEndEdit = desk.secret->onBeginEdit;
    desk.email->onChange = [&](const std::string& text) { told.push_back(text); };
    desk.secret->onSubmit = [&](const std::string& text) { told.push_back("sends " + text); };

    tap(*desk.email);
    // Each letter in the first field is a change of its own. The second has no onChange, so its
    // "12" shows up only when it is sent. The back key comes when no field is being edited any
    // more and must add nothing.
    play("0 type ab\n+1 key enter\n+2 type 12\n+1 key enter\n+5 key back");
    EXPECT_THAT(told, ElementsAre("email user_select", "a", "ab", "email keyboard_next", "secret keyboard_next",
                                  "secret keyboard_done", "sends 12"));
    EXPECT_FALSE(Input::isTyping());
    told.clear();
    tap(*desk.email);
    tap(*desk.button);
    EXPECT_THAT(told, ElementsAre("email user_select", "email user_deselect"));
    EXPECT_EQ(desk.presses, 1);  // one tap does both
    EXPECT_FALSE(desk.email->object().find("gameSprite_gWhiteSquare")->get<RVBaseObject>()->visible());  // the caret
    tap(*desk.off);
    EXPECT_EQ(desk.presses, 1);
    EXPECT_EQ(desk.email->text(), "ab");
}

TEST_F(Writing, KeysThatAreTypedReachNothingElse) {
    tap(*desk.email);
    TouchList("0 key back", "touches").play(0);
    // One frame only, where play would run sixty: the question is whether the press is seen in the
    // very frame in which it arrives.
    stage.run(1);
    EXPECT_FALSE(Input::wasPressed(Key::Back));
    EXPECT_FALSE(desk.email->isSelected());
    stage.run(2);
    TouchList("0 key back", "touches").play(0);
    stage.run(1);
    EXPECT_TRUE(Input::wasPressed(Key::Back));  // the next one is the screen's
}

TEST_F(Writing, CopiesAndPastes) {
    Device::setClipboard("lamp\n");
    tap(*desk.email);
    const auto press = [this](Key key) {
        Input::reportKey(Key::Control, true);
        Input::reportKey(key, true);
        // Control is let go before the frame runs, so the field has to know that it was down when
        // the key came and can't ask for its state afterwards.
        Input::reportKey(Key::Control, false);
        stage.run(1);
    };
    press(Key::V);
    press(Key::V);
    // A field of one line turns the pasted line break into a space, which is why each "lamp" is
    // followed by one.
    EXPECT_EQ(desk.email->text(), "lamp lamp ");
    press(Key::A);
    press(Key::X);
    EXPECT_EQ(desk.email->text(), "");
    EXPECT_EQ(Device::clipboard(), "lamp lamp ");
    desk.secret->setText("secret");
    desk.secret->select();
    press(Key::A);
    press(Key::C);
    // Still the text that was cut before: a secret field doesn't give its content to the
    // clipboard.
    EXPECT_EQ(Device::clipboard(), "lamp lamp ");
}

TEST_F(Writing, ACodeIsTypedOrPasted) {
    std::vector<std::string> complete;
    desk.code->onComplete = [&](const std::string& code) { complete.push_back(code); };
    tap(*desk.code);
    // The backspace takes the B, so A and CDE fill the four boxes. That completes the code once
    // and ends the typing.
    play("0 type AB\n+1 key backspace\n+1 type CDE");
    EXPECT_THAT(complete, ElementsAre("ACDE"));
    EXPECT_FALSE(Input::isTyping());
    desk.code->add("X");  // a full code gives way
    EXPECT_EQ(desk.code->code(), "X");
    desk.code->removeLast();
    // The first call took the X, so this one meets an empty code and must do no harm.
    desk.code->removeLast();
    // Spaces are dropped and what is left is cut to the four boxes: 12345 becomes 1234.
    desk.code->add(" 12 345 ");
    EXPECT_THAT(complete, ElementsAre("ACDE", "1234"));
}

TEST_F(Writing, AHiddenFieldLetsGoOfTheKeyboard) {
    tap(*desk.email);
    EXPECT_TRUE(Input::isTyping());
    // Nothing is tapped here, so it is the change of screens alone that has to end the typing.
    stage.menus.openUIScreen("desk");
    stage.run(3);
    EXPECT_FALSE(Input::isTyping());
}

TEST_F(Writing, OpensTheLinkUnderTheFinger) {
    const UIO_RichText& text = *desk.texts[0];
    const Rect area = text.layout()->links().at(0).areas.at(0);
    // Areas are measured from the text's upper left corner with y going down, while on the screen
    // y goes up, hence the minus. The 5 units lead from the area's corner to its inside.
    play(fmt::format("0 tap {} {}", text.borderLeft() + area.x + 5.0f, text.borderTop() - area.y - 5.0f));
    EXPECT_EQ(desk.opened, "https://example.com/terms");
    desk.opened.clear();
    // Hits the heading in the first line, which carries no link.
    play(fmt::format("0 tap {} {}", text.x(), text.borderTop() - 5.0f));
    EXPECT_EQ(desk.opened, "");
}

TEST_F(Writing, ABrokenPictureKeepsItsGround) {
    bool hasFailed = false;
    desk.picture->onFailed = [&] { hasFailed = true; };
    // Has to exist before the file is shown, or it could miss the message. The file is there and
    // readable but holds XML, so it is the decoding that fails.
    const LogCapture log;
    desk.picture->showFile(contentFile("spritesheets/ui_shared.xml"));
    stage.finishDrawing();
    EXPECT_TRUE(hasFailed);
    EXPECT_FALSE(desk.picture->isShown());
    EXPECT_TRUE(log.has("can't be shown"));
}

TEST(ReadingTest, APageMovesUnderTheFingerAndKeepsOnlyWhatIsNear) {
    MenuStage stage({.width = 1024, .height = 768}, {MenuStage::entry<Reading>("page")});
    auto& screen = static_cast<Reading&>(stage.open("page"));
    const auto play = [&](std::string_view touches) {
        TouchList list(touches, "touches");
        for (int frame = 0; frame < 60; ++frame) {
            list.play(frame);
            stage.run(1);
        }
    };
    // The child with this name exists only while the text is drawn, so it tells which paragraphs
    // the page keeps ready.
    const auto hasLetters = [](const UIO_RichText* text) { return text->object().find("letters") != nullptr; };
    stage.finishDrawing();
    EXPECT_TRUE(hasLetters(screen.texts.front()));
    EXPECT_FALSE(hasLetters(screen.texts.back()));

    // Pulls down a page that is already at its start. The finger sets out on a paragraph, yet no
    // link may open, and the tap that follows finds the first paragraph back in its place.
    play("0 drag 0 150 to 0 -100");  // against its end
    EXPECT_EQ(screen.opened, "");
    play("0 tap 0 170");
    EXPECT_EQ(screen.opened, "0");
    play("0 drag 0 -100 to 0 150");
    // The finger went up by 250 units. The bound is well below that, so the test doesn't rest on
    // how much of the way is used up before the drag begins.
    EXPECT_GT(screen.page->scroll.offset(), 100.0f);

    screen.page->scroll.jumpTo(screen.page->scroll.length());
    stage.finishDrawing();
    EXPECT_FALSE(hasLetters(screen.texts.front()));
    EXPECT_TRUE(hasLetters(screen.texts.back()));
    // The button's y already includes the scrolling, so it can be tapped where it now lies.
    play(fmt::format("0 tap 0 {}", screen.button->y()));
    EXPECT_EQ(screen.opened, "end");
}

struct Listener : Component, ControlListener {
    void onClicked() override { heard += "click "; }
    void onChanged() override { heard += "change "; }
    std::string heard;
};

TEST_F(Writing, TellsWhoeverListensBesideAControl) {
    // The listeners are added to the very objects that carry the controls, as that is where a
    // control's listeners are looked for.
    const Listener &atButton = desk.button->object().add<Listener>(), &atToggle = desk.toggle->object().add<Listener>(),
                   &atOff = desk.off->object().add<Listener>();
    tap(*desk.button);
    tap(*desk.toggle);
    tap(*desk.toggle);
    tap(*desk.off);
    EXPECT_EQ(atButton.heard, "click ");
    // On each tap the click is told before the change. The switched off button tells neither.
    EXPECT_EQ(atToggle.heard, "click change click change ");
    EXPECT_EQ(atOff.heard, "");
}

// Draws the filled form and page in three wide shapes and the same three turned upright, one
// picture for each size. It sets states that are hard to fit together: a text wider than its field
// and marked as an error, a selected field with two lines, and a code with two of its four boxes
// filled.
TEST(WritingPictures, FitEveryScreen) {
    const std::pair<int, int> sizes[] = {{1024, 768}, {2400, 1080}, {1280, 800},
                                         {768, 1024}, {1080, 2400}, {800, 1280}};
    for (const auto& [width, height] : sizes) {
        MenuStage stage({.display = Display::Offscreen, .width = width, .height = height},
                        {MenuStage::entry<Desk>("desk")});
        auto& desk = static_cast<Desk&>(stage.open("desk"));
        desk.comment->setText("My lamp\nworks.");
        desk.secret->setText("secret");
        desk.toggle->setOn(true);
        desk.email->setText(
            "ann.with.a.very.long.name.that.nobody.can.remember@a-company-of-the-same-kind.example.com");
        desk.email->setError(true);
        desk.comment->select();
        desk.code->add("R2");
        stage.draw(fmt::format("writing_{}x{}", width, height));
    }
}

}  // namespace
