// Boxes for a code, a letter each. A tap opens the keyboard; the box that comes next is lit.
//
//     auto* code = createCustomObject<UIO_CodeBoxes>("code");
//     code->build(4);
//     code->onComplete = [this](const std::string& typed) { verify(typed); };
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/widgets/UIO_InputField.h"

class UIO_CodeBoxes : public RVBaseObject {
public:
    void build(int count, ListScroll* scroll = nullptr);

    const std::string& code() const { return typed.text(); }
    int letterCount() const;
    void add(std::string_view text);  // a full code gives way to a new one; what is too much is dropped
    void removeLast();
    void clear();

    std::function<void(const std::string&code)> onChange, onComplete;  // by the player
    UIO_InputField& keyboard() const { return *field; }  // to select, and to hear when that begins and ends

    void onStep() override;

private:
    bool hear(const Typed& event);
    void show();

    TextEdit typed;
    bool isLit = false;  // as shown
    Ref<UIO_InputField> field;
    std::vector<Ref<UIO_SlicedPanel>> boxes;
    std::vector<Ref<UIO_RichText>> letters;
};
