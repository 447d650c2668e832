/*
 * Takes the names that compilers and stack traces give to functions apart into class, method and
 * parameters, and shortens the paths of source files. The constructor of MethodName first removes
 * what would mislead the search for brackets, then cuts the text from the back: parameters, type
 * of the result, method, class.
 */
#include "core/logging/CallSite.h"

#include <fmt/format.h>

namespace zarn {
namespace {

void Replace(std::string& text, std::string_view from, std::string_view to) {
    // The search goes on behind the inserted text, so it ends even if that contains what is
    // replaced.
    for (std::size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size())) {
        text.replace(at, from.size(), to);
    }
}

/// The last of these characters that stands outside of template arguments.
std::size_t FindLastOutside(std::string_view text, std::string_view characters) {
    int depth = 0;
    for (std::size_t i = text.size(); i-- > 0;) {
        if (text[i] == '>') ++depth;
        if (text[i] == '<') --depth;
        if (depth == 0 && characters.find(text[i]) != characters.npos) return i;
    }
    return text.npos;
}

/// Where the parameters begin.
std::size_t FindParameters(std::string_view text) {
    int depth = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '<') ++depth;
        if (text[i] == '>') --depth;
        // In "operator()(int)" the first bracket belongs to the name, and the second one opens the
        // parameters.
        if (depth == 0 && text[i] == '(' && !text.substr(0, i).ends_with("operator")) return i;
    }
    return text.size();
}

/// Where the bracket closes that opens there.
std::size_t FindClosing(std::string_view text, std::size_t open) {
    int depth = 0;
    for (std::size_t i = open; i < text.size(); ++i) {
        if (text[i] == '(') ++depth;
        if (text[i] == ')' && --depth == 0) return i;
    }
    return text.npos;
}

}  // namespace

MethodName::MethodName(std::string_view signature) {
    std::string text(signature);
    // This has to go before the parameters are looked for, as its bracket would be taken for
    // theirs.
    Replace(text, "(anonymous namespace)::", "");
    Replace(text, "[abi:cxx11]", "");
    for (const std::string_view lambda : {"::(anonymous class)", "::{lambda", "::$_", "::'lambda"}) {
        // Everything from the lambda on is dropped, which leaves the function around it. If there
        // is none, npos is larger than the size and the text stays whole.
        text.resize(std::min(text.find(lambda), text.size()));
    }
    const std::size_t open = FindParameters(text);
    if (const std::size_t close = FindClosing(text, open); close != text.npos)
        Parameters = text.substr(open + 1, close - open - 1);
    text.resize(open);
    // If nothing is found, npos + 1 is 0 and nothing is erased. "void zarn::Shop::Buy" becomes
    // "zarn::Shop::Buy".
    text.erase(0, FindLastOutside(text, " &*") + 1);  // the type of the result
    const std::size_t colon = FindLastOutside(text, ":");
    Method = text.substr(colon + 1);
    // The position is that of the second colon, so one more character is cut off: "zarn::Shop",
    // then "zarn.Shop".
    if (colon != text.npos && colon > 0) Class = text.substr(0, colon - 1);
    Replace(Class, "::", ".");
}

std::string MethodName::FullName(std::string_view separator) const {
    return fmt::format("{}{}{}({})", Class, Class.empty() ? "" : separator, Method, Parameters);
}

std::string_view SourceFile(const std::source_location& where) {
    std::string_view file = where.file_name();
    // The compiler names some files in full and others from the build folder. No inner folder is called so.
    for (const std::string_view part :
         {"/platform/", "/core/", "/shared/", "/client/", "/server/", "/program/"}) {
        if (const std::size_t at = file.rfind(part); at != file.npos) file.remove_prefix(at + 1);
    }
    return file;
}

}  // namespace zarn
