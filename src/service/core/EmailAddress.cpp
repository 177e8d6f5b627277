/*
 * Tests the spelling of e-mail addresses in two grades, without asking whether a mailbox exists.
 * isMailbox takes quoted names, bracketed domains and a display name before angle brackets;
 * isPlainAddress takes none of these and wants a dot in the domain. Both cut the text at its "@"
 * and hand the parts to allBetweenDots with a test for the pieces. The helpers work on views into
 * the caller's text and copy nothing.
 */
#include "service/core/EmailAddress.h"

#include <algorithm>

namespace {

bool isLetterOrDigit(char sign) {
    return ('a' <= sign && sign <= 'z') || ('A' <= sign && sign <= 'Z') || ('0' <= sign && sign <= '9');
}
bool isWordSign(char sign) {
    return isLetterOrDigit(sign) || std::string_view("!#$%&'*+/=?^_`{|}~-").find(sign) != std::string_view::npos;
}
bool isWord(std::string_view text) { return !text.empty() && std::ranges::all_of(text, isWordSign); }

// Cuts the text at its dots and puts each piece to the test until one fails. "a..b" gives "a" and
// then an empty piece, which isWord and isLabel refuse; so dots at either end or in a row fail,
// and so does an empty text.
template <class Test>
bool allBetweenDots(std::string_view text, const Test& test) {
    while (true) {
        const size_t dot = text.find('.');
        if (!test(text.substr(0, dot))) return false;
        if (dot == std::string_view::npos) return true;
        text.remove_prefix(dot + 1);
    }
}

bool isQuoted(std::string_view text) {  // "any signs", with \" for a quotation mark
    if (text.size() < 2 || text.front() != '"' || text.back() != '"') return false;
    const std::string_view inside = text.substr(1, text.size() - 2);
    for (size_t place = 0; place < inside.size(); ++place) {
        if (inside[place] == '"' || inside[place] == '\n' || inside[place] == '\r') return false;
        // A backslash takes the next sign with it, which lets \" pass. One at the very end would
        // have escaped the closing quotation mark, so the text isn't closed.
        if (inside[place] == '\\' && ++place == inside.size()) return false;
    }
    return true;
}

bool isBracketed(std::string_view domain) {  // [192.168.0.1]
    return domain.size() > 2 && domain.front() == '[' && domain.back() == ']' &&
           domain.substr(1, domain.size() - 2).find_first_of("[]\\ ") == std::string_view::npos;
}

bool isPlainMailbox(std::string_view text) {
    // The last "@" divides, since a quoted name may hold one itself: "a@b"@example.com has the
    // domain example.com.
    const size_t at = text.rfind('@');
    if (at == std::string_view::npos) return false;
    const std::string_view name = text.substr(0, at), domain = text.substr(at + 1);
    return (isQuoted(name) || allBetweenDots(name, isWord)) && (isBracketed(domain) || allBetweenDots(domain, isWord));
}

std::string_view withoutSpacesAround(std::string_view text) {
    while (!text.empty() && (text.front() == ' ' || text.front() == '\t')) text.remove_prefix(1);
    while (!text.empty() && (text.back() == ' ' || text.back() == '\t')) text.remove_suffix(1);
    return text;
}

bool isDisplayName(std::string_view text) {  // words, each of them bare or quoted
    text = withoutSpacesAround(text);
    while (!text.empty()) {
        size_t end = text.find_first_of(" \t");
        if (text.front() == '"') {
            // Looks for the closing quotation mark and steps over escaped signs, so that spaces
            // inside the quotes don't end the word.
            for (end = 1; end < text.size() && text[end] != '"'; ++end) end += text[end] == '\\';
            if (end >= text.size()) return false;
            ++end;
        }
        const std::string_view word = text.substr(0, end);
        if (!isQuoted(word) && !allBetweenDots(word, isWord)) return false;
        text = end >= text.size() ? std::string_view() : withoutSpacesAround(text.substr(end));
    }
    return true;
}

}  // namespace

bool isMailbox(std::string_view text) {
    text = withoutSpacesAround(text);
    const size_t bracket = text.rfind('<');
    if (text.empty() || text.back() != '>' || bracket == std::string_view::npos) return isPlainMailbox(text);
    return isDisplayName(text.substr(0, bracket)) &&
           isPlainMailbox(withoutSpacesAround(text.substr(bracket + 1, text.size() - bracket - 2)));
}

bool isPlainAddress(std::string_view text) {
    // The first "@" divides here. A second one falls into the domain, where isLabel refuses it.
    const size_t at = text.find('@');
    if (at == std::string_view::npos) return false;
    const std::string_view domain = text.substr(at + 1);
    const auto isLabel = [](std::string_view label) {
        const auto fits = [](char sign) { return isLetterOrDigit(sign) || sign == '-'; };
        return !label.empty() && label.front() != '-' && label.back() != '-' && std::ranges::all_of(label, fits);
    };
    return allBetweenDots(text.substr(0, at), isWord) && domain.find('.') != std::string_view::npos &&
           allBetweenDots(domain, isLabel);
}
