#pragma once
#include <optional>
#include <string_view>

#include "platform/math/LocalPlace.h"

namespace zarn::art {

/// Reads a line of a model's description from left to right. What does not fit throws FormatException.
class Words {
 public:
    explicit Words(std::string_view line) : m_rest(line) { SkipBlanks(); }

    bool IsAtEnd() const { return m_rest.empty(); }
    std::string_view Word();
    /// Takes the next word if it is that one.
    bool Take(std::string_view word);
    float Number();
    Vector3 Three();

 private:
    std::string_view Peek() const { return m_rest.substr(0, m_rest.find_first_of(" ,")); }
    void SkipBlanks() { m_rest.remove_prefix(std::min(m_rest.find_first_not_of(" ,"), m_rest.size())); }

    std::string_view m_rest;
};

/// Where something stands, as the words `at X Y Z`, `turn X Y Z` and `scale S` say it.
struct Placing {
    Vector3 At{0}, Turn{0};
    float Scale = 1;

    /// Says whether the next word was one of those.
    bool Take(Words& words);
    LocalPlace ToPlace() const { return {At, FromEuler(Turn), Vector3(Scale)}; }
    Matrix ToMatrix() const { return ToPlace().ToMatrix(); }
};

}  // namespace zarn::art
