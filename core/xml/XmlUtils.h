#pragma once
#include <concepts>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <utility>

#include <iosfwd>
#include "core/collections/ListUtils.h"
#include "core/xml/XmlValues.h"

// Objects as XML. A class names its root element and lists its parts once, for both directions:
//
//     struct Cluster {
//         static constexpr const char* XmlName = "cluster";
//         void XmlParts(auto& xml) {
//             xml.Attribute("name", Name);
//             xml.Element("size", Size);
//             xml.Items("regions", "region", Regions);  // <regions><region>...</region></regions>
//         }
//         Text Name;
//         std::optional<int> Size;
//         List<Region> Regions;
//     };
//
// What is absent is not written, and what a document does not hold keeps its value. Unknown parts of a
// document are ignored.

namespace zarn {

class XmlWriter {
 public:
    explicit XmlWriter(pugi::xml_node node) : m_node(node) {}

    template <class T>
    void Attribute(const char* name, const T& value) {
        if (!IsNull(value)) m_node.append_attribute(name) = XmlValues::ToText(value).c_str();
    }
    template <class T>
    void Element(const char* name, const T& value) {
        if (!IsNull(value)) Write(m_node.append_child(name), value);
    }
    template <class T>
    void Items(const char* name, const char* itemName, const T& items) {
        if (IsNull(items)) return;
        XmlWriter(m_node.append_child(name)).Repeated(itemName, items);
    }
    /// Items without an element around them.
    template <class T>
    void Repeated(const char* itemName, const T& items) {
        for (const auto& item : items) Element(itemName, item);
    }

    template <class T>
    static void Write(pugi::xml_node node, const T& value) {
        XmlWriter writer(node);
        if constexpr (requires { value.has_value(); }) {
            Write(node, *value);
        } else if constexpr (requires(T object) { object.XmlParts(writer); }) {
            const_cast<T&>(value).XmlParts(writer);  // a writer only looks
        } else {
            node.text() = XmlValues::ToText(value).c_str();
        }
    }

 private:
    pugi::xml_node m_node;
};

class XmlReader {
 public:
    explicit XmlReader(pugi::xml_node node) : m_node(node) {}

    template <class T>
    void Attribute(const char* name, T& value) {
        if (const auto attribute = m_node.attribute(name)) XmlValues::Read(attribute.value(), value);
    }
    template <class T>
    void Element(const char* name, T& value) {
        if (const auto child = m_node.child(name)) Read(child, value);
    }
    template <class T>
    void Items(const char* name, const char* itemName, T& items) {
        if (const auto list = m_node.child(name)) XmlReader(list).Repeated(itemName, items);
    }
    template <class T>
    void Repeated(const char* itemName, T& items) {
        items = T();
        if constexpr (requires { T(Present); }) CreateIfNull(items);
        for (const pugi::xml_node child : m_node.children(itemName)) {
            ItemOf<T> item{};
            Read(child, item);
            detail::Append(items, std::move(item));
        }
    }

    template <class T>
    static void Read(pugi::xml_node node, T& value) {
        XmlReader reader(node);
        if constexpr (requires { value.has_value(); }) {
            Read(node, value.emplace());
        } else if constexpr (requires { value.XmlParts(reader); }) {
            value.XmlParts(reader);
        } else {
            XmlValues::Read(node.text().get(), value);
        }
    }

 private:
    pugi::xml_node m_node;
};

/// Documents have neither a declaration nor namespaces.
namespace XmlUtils {

enum class XmlSettings { SettingsCompactly, SettingsHumanReadable };
using enum XmlSettings;

std::string TextOf(const pugi::xml_document& document, XmlSettings settings);
/// Throws FormatException where the text is no XML or has another root element.
pugi::xml_node Parse(pugi::xml_document& document, std::string_view text, const char* rootName);
/// Both throw IOException where the stream fails.
std::string ReadAll(std::istream& stream);
void WriteAll(std::ostream& stream, std::string_view text);

template <class T>
std::string SerializeToString(const T& object, XmlSettings settings = SettingsCompactly) {
    pugi::xml_document document;
    XmlWriter::Write(document.append_child(T::XmlName), object);
    return TextOf(document, settings);
}
template <class T>
T DeserializeFromString(std::string_view text) {
    pugi::xml_document document;
    T object{};
    XmlReader::Read(Parse(document, text, T::XmlName), object);
    return object;
}

template <class T>
void SerializeToStream(const T& object, std::ostream& stream, XmlSettings settings = SettingsCompactly) {
    WriteAll(stream, SerializeToString(object, settings));
}
template <class T>
T DeserializeFromStream(std::istream& stream) {
    return DeserializeFromString<T>(ReadAll(stream));
}

}  // namespace XmlUtils
}  // namespace zarn
