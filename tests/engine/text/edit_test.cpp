/*
 * Drives a TextEdit through moves, selections, insertions and erasures, and compares its state as
 * one string from shown(). The steps of a test build on each other, so their order matters. Places
 * in the text are offsets in bytes, while steps and the limit count letters.
 */
#include <gmock/gmock.h>

#include "engine/text/TextEdit.h"

namespace {

// With "|" at the caret and "[" "]" around the selection.
std::string shown(const TextEdit& edit) {
    std::string text = edit.text();
    if (!edit.hasSelection()) return text.insert(edit.caret(), "|");
    // The end goes in first, since a bracket at the start would shift its offset by one.
    text.insert(edit.selectionEnd(), "]");
    return text.insert(edit.selectionStart(), "[");
}

TEST(TextEdit, StepsGoByLetters) {
    TextEdit edit;
    edit.setText("ae\u0301👨‍👩‍👧b");  // an accent of its own, a family of five characters
    EXPECT_EQ(countLetters(edit.text()), 4u);
    edit.moveBy(-2);
    EXPECT_EQ(shown(edit), "ae\u0301|👨‍👩‍👧b");
    edit.eraseAfter();
    EXPECT_EQ(shown(edit), "ae\u0301|b");
    edit.moveBy(-1, true);
    edit.insert("xy");
    EXPECT_EQ(shown(edit), "axy|b");
    edit.moveBy(-100);
    EXPECT_FALSE(edit.eraseBefore());
    EXPECT_EQ(shown(edit), "|axyb");
}

TEST(TextEdit, SelectsWords) {
    TextEdit edit;
    edit.setText("one two, three");
    edit.selectWordAt(5);
    EXPECT_EQ(shown(edit), "one [two], three");
    edit.moveBy(1);
    EXPECT_EQ(shown(edit), "one two|, three");
    edit.moveByWord(-1);
    EXPECT_EQ(shown(edit), "one |two, three");
    edit.moveByWord(1, true);
    EXPECT_EQ(edit.selected(), "two");
    edit.selectAll();
    edit.insert("");
    EXPECT_EQ(edit.selected(), "one two, three");
    edit.eraseBefore();
    EXPECT_EQ(shown(edit), "|");
}

TEST(TextEdit, TakesWhatThereIsRoomFor) {
    TextEdit edit;
    edit.longest = 5;
    edit.setText("ab");
    edit.moveBy(-1);
    // Two of the five letters are taken, so 12ä still fits although it has four bytes, and a
    // shortened insertion counts as done.
    EXPECT_TRUE(edit.insert("12ä45"));
    EXPECT_EQ(shown(edit), "a12ä|b");
    EXPECT_FALSE(edit.insert("z"));
    EXPECT_EQ(shown(edit), "a12ä|b");
    edit.selectAll();
    EXPECT_TRUE(edit.insert("line\nbreak"));
    EXPECT_EQ(edit.text(), "line ");
}

}  // namespace
