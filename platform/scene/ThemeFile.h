#pragma once
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

namespace zarn {

/// The resource "Theme": what all other data files refer to instead of repeating it.
///
///     {
///         "Colors": {"Gold": "#e8b84a"},
///         "Sizes": {"Gap": 16},
///         "Fonts": {...},
///         "Sprites": {...},
///         "Styles": {"Title": {"TextLabel": {"Color": "$Gold"}}}
///     }
///
/// Anywhere in a file "$Gold" stands for that colour, size or font, and "$Gold 40%" for the colour made
/// transparent. Styles are pieces of templates (TemplateFile.h), sprites are drawings
/// (ui/graphics/Drawing.h).
class ThemeFile {
 public:
    using Json = nlohmann::ordered_json;
    static constexpr const char* kName = "Theme";

    explicit ThemeFile(const std::string& bytes);
    ~ThemeFile();

    /// Throws FormatException where there is none.
    const Json& Value(std::string_view name) const;
    /// Null where there is none.
    const Json* Style(std::string_view name) const { return Find("Styles", name); }
    const Json* Sprite(std::string_view name) const { return Find("Sprites", name); }

    /// The JSON of a file, with values in the place of their names.
    Json Read(const std::string& bytes) const;

 private:
    const Json* Find(std::string_view group, std::string_view name) const;
    void FillIn(Json& json) const;
    Json ValueOfReference(std::string_view reference) const;

    std::unique_ptr<Json> m_groups;
};

}  // namespace zarn
