#include "client/art/Words.h"

#include <charconv>
#include <glm/ext/matrix_transform.hpp>

namespace zarn::art {

std::string_view Words::Word() {
    if (IsAtEnd()) throw FormatException("The line ends too early");
    const std::string_view word = Peek();
    m_rest.remove_prefix(word.size());
    SkipBlanks();
    return word;
}

bool Words::Take(std::string_view word) { return Peek() == word && !Word().empty(); }

float Words::Number() {
    const std::string_view word = Word();
    float number = 0;
    if (std::from_chars(word.begin(), word.end(), number).ptr != word.end()) {
        throw FormatException(fmt::format("'{}' stands where a number belongs", word));
    }
    return number;
}

Vector3 Words::Three() { return Vector3{Number(), Number(), Number()}; }

bool Placing::Take(Words& words) {
    if (words.Take("at")) {
        At = words.Three();
    } else if (words.Take("turn")) {
        Turn = words.Three();
    } else if (words.Take("scale")) {
        Scale = words.Number();
    } else {
        return false;
    }
    return true;
}

}  // namespace zarn::art
