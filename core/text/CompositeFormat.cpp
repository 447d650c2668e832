#include "core/text/CompositeFormat.h"

#include <cmath>

#include "platform/values/Letters.h"
#include "platform/values/ParseNumber.h"
#include "platform/values/Utf16.h"

namespace zarn {
namespace {

constexpr int kWidest = 1000;

[[noreturn]] void ThrowMalformed() { throw FormatException("The pattern is not well-formed"); }

int SmallNumber(std::string_view text) {
    const std::optional<int> number = ParseNumber<int>(Trim(text));
    if (!number || *number < -kWidest || *number > kWidest) ThrowMalformed();
    return *number;
}

std::string Fixed(double number, int digits, int decimals) {
    const int width = digits + (decimals > 0 ? decimals + 1 : 0) + (number < 0 ? 1 : 0);
    return fmt::format("{:0{}.{}f}", number, std::max(width, 1), decimals);
}

std::string Grouped(std::string number) {
    const int first = number.starts_with('-') ? 1 : 0;
    for (int at = static_cast<int>(std::min(number.find('.'), number.size())) - 3; at > first; at -= 3) {
        number.insert(at, ",");
    }
    return number;
}

/// "00" or "0.##": a nought is a digit that is always written.
std::string ByPicture(double number, std::string_view picture) {
    const std::string_view whole = picture.substr(0, picture.find('.'));
    const std::string_view decimals = picture.substr(std::min(whole.size() + 1, picture.size()));
    std::string text = Fixed(number, static_cast<int>(std::ranges::count(whole, '0')), std::ssize(decimals));
    for (auto spare = std::ranges::count(decimals, '#'); spare > 0 && text.ends_with('0'); --spare)
        text.pop_back();
    if (text.ends_with('.')) text.pop_back();
    return text;
}

std::string InForm(double number, std::string_view form) {
    if (form.find_first_not_of("0#.") == std::string_view::npos) return ByPicture(number, form);
    const auto precision = [form](int otherwise) {
        return form.size() > 1 ? std::abs(SmallNumber(form.substr(1))) : otherwise;
    };
    if (form[0] == 'D' || form[0] == 'd') return Fixed(number, precision(1), 0);
    if (form[0] == 'F' || form[0] == 'f') return Fixed(number, 1, precision(2));
    if (form[0] == 'N' || form[0] == 'n') return Grouped(Fixed(number, 1, precision(2)));
    ThrowMalformed();
}

/// Takes what stands behind the mark off the text.
std::string_view TakeBehind(std::string_view& text, char mark) {
    const std::size_t at = text.find(mark);
    if (at == std::string_view::npos) return {};
    return std::exchange(text, text.substr(0, at)).substr(at + 1);
}

std::string Filled(std::string_view placeholder, FormatArguments arguments) {
    const std::string_view form = TakeBehind(placeholder, ':');
    const std::string_view widthText = TakeBehind(placeholder, ',');
    const int index = SmallNumber(placeholder), width = widthText.empty() ? 0 : SmallNumber(widthText);
    if (index < 0 || index >= std::ssize(arguments)) throw FormatException("A placeholder has no argument");

    const FormatArgument& argument = arguments[index];
    const std::string text =
        argument.Number && !form.empty() ? InForm(*argument.Number, form) : argument.Value.Str();
    const std::string blanks(std::max(std::abs(width) - Utf16Length(text), 0), ' ');
    return width < 0 ? text + blanks : blanks + text;
}

}  // namespace

std::string FormatComposite(std::string_view pattern, FormatArguments arguments) {
    std::string text;
    for (;;) {
        const std::size_t brace = pattern.find_first_of("{}");
        text += pattern.substr(0, brace);
        if (brace == std::string_view::npos) return text;
        pattern.remove_prefix(brace);
        if (pattern.starts_with("{{") || pattern.starts_with("}}")) {
            text += pattern.front();
            pattern.remove_prefix(2);
            continue;
        }
        const std::size_t end = pattern.find('}');
        if (end == 0 || end == std::string_view::npos) ThrowMalformed();
        text += Filled(pattern.substr(1, end - 1), arguments);
        pattern.remove_prefix(end + 1);
    }
}

}  // namespace zarn
