/*
 * Swaps the key letters in a prompt for what the player's keyboard shows on them, by cutting the
 * text into runs of letters and changing a run that is a lone capital or WASD, but not the words A
 * and I.
 */
#include "readout/key_names.h"

#include <cctype>

namespace {

// Digits and apostrophes belong to a run, so F5 and Oyla's are not split into single letters.
bool isLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '\''; }
bool isKey(char c) { return c >= 'A' && c <= 'Z'; }

// "A light" and "I crossed" are words, "A to the stairs" and "I    Inspect" are keys.
bool startsSentence(const std::string& text, std::size_t at) {
    if (text[at] != 'A' && text[at] != 'I') return false;
    const std::string rest = text.substr(at + 1);
    return rest.size() > 1 && rest[0] == ' ' && std::islower(static_cast<unsigned char>(rest[1])) &&
           !rest.starts_with(" to ") && !rest.starts_with(" then ");
}

}  // namespace

std::string withPrintedKeys(std::string text, char (*printed)(char letter)) {
    for (std::size_t at = 0, end = 0; at < text.size(); at = end + 1) {
        for (end = at; end < text.size() && isLetter(text[end]);) ++end;
        const bool keys = end == at + 1 ? isKey(text[at]) && !startsSentence(text, at)
                                        : text.compare(at, end - at, "WASD") == 0;
        for (std::size_t i = at; keys && i < end; ++i) text[i] = printed(text[i]);
    }
    return text;
}
