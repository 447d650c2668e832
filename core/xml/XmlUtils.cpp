/*
 * Turns pugixml documents into text and back, and moves whole texts through streams, with failures
 * thrown as exceptions.
 */
#include "core/xml/XmlUtils.h"

#include <sstream>

namespace zarn::XmlUtils {

std::string TextOf(const pugi::xml_document& document, XmlSettings settings) {
    std::ostringstream text;
    document.save(text, "\t",
                  pugi::format_no_declaration |
                      (settings == SettingsHumanReadable ? pugi::format_indent : pugi::format_raw),
                  pugi::encoding_utf8);
    return text.str();
}

pugi::xml_node Parse(pugi::xml_document& document, std::string_view text, const char* rootName) {
    // By default the parser drops text made only of whitespace; the extra flag keeps it where it
    // is the sole content of an element, so a value of " " is not lost.
    const pugi::xml_parse_result result =
        document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    if (!result) throw FormatException(fmt::format("{} (at {})", result.description(), result.offset));
    if (document.document_element().name() != std::string_view(rootName)) {
        throw FormatException(fmt::format("The root element is '{}' in place of '{}'",
                                          document.document_element().name(), rootName));
    }
    // The node points into the caller's document and is valid only as long as that document lives.
    return document.document_element();
}

std::string ReadAll(std::istream& stream) {
    if (!stream) throw IOException("The document cannot be read");
    return std::string(std::istreambuf_iterator<char>(stream), {});
}

void WriteAll(std::ostream& stream, std::string_view text) {
    if (!(stream << text << std::flush)) throw IOException("The document cannot be written");
}

}  // namespace zarn::XmlUtils
