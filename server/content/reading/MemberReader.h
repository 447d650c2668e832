#pragma once
#include <array>
#include <string>
#include <vector>

#include "platform/values/DateTime.h"
#include "server/content/reading/RecordReader.h"

namespace zarn::server {

/// Reads plain structs, which are no records. Each names its members once:
///
///     struct FriendRules {
///         int MostFriends = 0;
///         TimeSpan Pause{};
///         void Members(MemberReader& read) {
///             read("MostFriends", MostFriends);
///             read("Pause", Pause);
///         }
///     };
///
///     {"MostFriends": 50, "Pause": "2 days"}
///
/// Whole numbers are never below zero, unless they are ids: `read("Mission", MissionId,
/// "MissionDescription")` takes the name of one.
class MemberReader {
 public:
    template <class T>
    static T Read(const Source& source, RecordReader& records) {
        T value{};
        MemberReader(source, records).Convert(source, value, "");
        return value;
    }

    template <class T>
    void operator()(std::string_view name, T& member, std::string_view scope = "") {
        m_names.push_back(name);
        Convert(m_source[name], member, scope);
    }
    /// What is left out keeps its value.
    template <class T>
    void Optional(std::string_view name, T& member, std::string_view scope = "") {
        m_source.Has(name) ? (*this)(name, member, scope) : m_names.push_back(name);
    }
    /// To be called last, for what each member alone cannot know.
    void Require(bool isSound, std::string_view problem) const {
        if (!isSound) m_source.Fail(problem);
    }

 private:
    MemberReader(const Source& source, RecordReader& records) : m_source(source), m_records(records) {}

    template <class T>
    void Convert(const Source& source, T& value, std::string_view scope) {
        if constexpr (requires(MemberReader& read) { value.Members(read); }) {
            MemberReader read(source, m_records);
            value.Members(read);
            source.AllowOnly(read.m_names);
        } else {
            value = m_records.Read<T>(source, scope);
        }
    }
    void Convert(const Source& source, int& value, std::string_view scope);
    void Convert(const Source& source, std::string& value, std::string_view) { value = source.String(); }
    void Convert(const Source& source, TimeSpan& value, std::string_view);
    /// For what clients are told in whole minutes.
    void Convert(const Source& source, std::chrono::minutes& value, std::string_view);
    template <class T, std::size_t Count>
    void Convert(const Source& source, std::array<T, Count>& values, std::string_view scope) {
        const std::vector<Source> items = source.Items();
        if (items.size() != Count) source.Fail(fmt::format("expected {} values", Count));
        for (std::size_t i = 0; i < Count; ++i) Convert(items[i], values[i], scope);
    }
    template <class T>
    void Convert(const Source& source, std::vector<T>& values, std::string_view scope) {
        for (const Source& item : source.Items()) Convert(item, values.emplace_back(), scope);
    }

    const Source m_source;
    RecordReader& m_records;
    std::vector<std::string_view> m_names;
};

}  // namespace zarn::server
