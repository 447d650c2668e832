#pragma once
#include <boost/container/small_vector.hpp>

#include "platform/ui/text/TextLayout.h"

namespace zarn {

/// A text that shows just as it is, wherever it is put among tags. Whatever a player has typed goes through
/// here.
std::string EscapeTags(std::string_view text);

/// Turns a text with tags into the characters of a layout.
class TextTags {
 public:
    TextTags(TextLayout& layout, const TextLook& look);
    void Read(std::string_view text);

 private:
    struct Tag {
        std::string_view Name;
        std::string_view Value;       // what stands behind the first "="
        std::string_view Attributes;  // all behind the name
        bool IsClosing = false;
    };
    /// Values that tags put over one another.
    template <class T>
    using Stack = boost::container::small_vector<T, 16>;
    /// Takes the uppermost value away and gives the one below it.
    template <class T>
    static T Pop(Stack<T>& values, T bottom) {
        if (!values.empty()) values.pop_back();
        return values.empty() ? bottom : values.back();
    }

    bool Apply(const Tag& tag);
    bool Open(const Tag& tag);
    bool Close(std::string_view name);
    void AddSprite(const Tag& tag);
    void Append(char32_t character);
    /// A number with its unit: points, percent of `whole`, or em.
    std::optional<float> Length(std::string_view value, float whole) const;

    TextLayout& m_layout;
    const TextLook& m_look;
    TextCharacter m_next{};
    Stack<float> m_sizes;
    Stack<std::optional<Color>> m_colors;
    int m_bold = 0;
    char32_t m_sprites = 0;
    bool m_isPlain = false;
};

}  // namespace zarn
