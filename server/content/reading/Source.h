#pragma once
#include <string>
#include <string_view>

#include "core/json/Json.h"

namespace zarn::server {

/// A value in a file of the content, which knows where it stands and so can say what is wrong with it.
/// Whatever asks for a form that the value does not have throws ContentException.
class Source {
 public:
    /// The JSON must outlive this object and those that it gives.
    Source(const JSON& json, std::string file) : m_json(&json), m_place(std::move(file) + ":") {}

    const JSON& Json() const { return *m_json; }
    /// Without the folder: "duel.json: Script[2]".
    std::string Place() const;
    /// Another value that stands for this one.
    Source With(const JSON& json) const;

    bool Has(std::string_view name) const { return m_json->is_object() && m_json->contains(name); }
    Source operator[](std::string_view name) const;
    std::vector<std::pair<std::string_view, Source>> Members() const;
    std::vector<Source> Items() const;
    /// Fails when the object has a member besides these and a comment.
    void AllowOnly(const std::vector<std::string_view>& names) const;

    const std::string& String() const;
    bool Boolean() const;
    std::int64_t Integer(std::int64_t least, std::int64_t most) const;

    [[noreturn]] void Fail(std::string_view problem) const;
    [[noreturn]] void Expected(std::string_view what) const;

 private:
    explicit Source(const JSON& json) : m_json(&json) {}
    Source Below(const JSON& json, std::string_view step) const;

    const JSON* m_json;
    std::string m_place;
};

/// The member that any object may have for its readers.
inline constexpr std::string_view kComment = "Comment";

/// Unlike plain JSON, this refuses an object that has a name twice.
JSON ParseContent(std::string_view text, const std::string& file);

}  // namespace zarn::server
