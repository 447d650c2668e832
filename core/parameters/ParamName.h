#pragma once
#include <boost/preprocessor/seq/for_each.hpp>
#include <boost/preprocessor/stringize.hpp>
#include <boost/preprocessor/variadic/to_seq.hpp>
#include <string>
#include <string_view>

namespace zarn {

/// What the value of a parameter is.
enum class ParamKind { Flag, Date, Fraction, Number, Text };

/// The name of a parameter: the key of its pair in logs, error reports and client events, letter for letter.
template <ParamKind kind>
struct ParamName {
    std::string_view Key;
    std::string ToString() const { return std::string(Key); }
};

// The names of each kind have a namespace. Each area of the code adds its own to it, in a ParamNames.h beside
// its code, so that a new name compiles only who may use it.

/// True or false.
namespace CEParamNameB {
using Name = ParamName<ParamKind::Flag>;
}
/// Dates.
namespace CEParamNameD {
using Name = ParamName<ParamKind::Date>;
}
/// Fractions.
namespace CEParamNameF {
using Name = ParamName<ParamKind::Fraction>;
}
/// Whole numbers.
namespace CEParamNameI {
using Name = ParamName<ParamKind::Number>;
}
/// Texts, and anything that has a text.
namespace CEParamNameS {
using Name = ParamName<ParamKind::Text>;
}

#define ZARN_PARAM_NAME(_, __, Member) inline constexpr Name Member{BOOST_PP_STRINGIZE(Member)};

/// PARAM_NAMES(CEParamNameI, Tick, SideId) declares CEParamNameI::Tick and CEParamNameI::SideId. It takes up
/// to 60.
#define PARAM_NAMES(Kind, ...)                                                       \
    namespace Kind {                                                                 \
    BOOST_PP_SEQ_FOR_EACH(ZARN_PARAM_NAME, _, BOOST_PP_VARIADIC_TO_SEQ(__VA_ARGS__)) \
    }

}  // namespace zarn
