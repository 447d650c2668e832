/*
 * An ease is a function from the share of time passed to the share of the way gone, picked from a
 * table by its number, or a curve. Most families are written once, as their beginning, and
 * templates mirror that for the end or for both halves. Shares of the way may leave 0 to 1, as
 * with Elastic and Back.
 */
#include "platform/motion/Ease.h"

#include <array>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

using Function = double (*)(double);

// Each family is given by how it begins; the other two follow from that.
template <Function In>
double Out(double t) {
    // Time and way are both turned round: the square at 0.25 gives 1 - 0.75 * 0.75 = 0.4375.
    return 1 - In(1 - t);
}
template <Function In>
double InOut(double t) {
    // Each half runs the beginning at double speed over half the way, and both meet at 0.5.
    return t < 0.5 ? In(2 * t) / 2 : 1 - In(2 - 2 * t) / 2;
}

double Linear(double t) { return t; }
double Sine(double t) { return 1 - std::cos(t * std::numbers::pi / 2); }
template <int Exponent>
double Power(double t) {
    double result = t;
    for (int i = 1; i < Exponent; ++i) result *= t;
    return result;
}
// The power alone would begin at 2^-10, about 0.001, so the ends are set by hand.
double Expo(double t) { return t <= 0 ? 0 : t >= 1 ? 1 : std::exp2(10 * (t - 1)); }
// The lower limit keeps the root real when t goes beyond 1.
double Circ(double t) { return 1 - std::sqrt(std::max(0.0, 1 - t * t)); }
double Elastic(double t) {
    constexpr double kPeriod = 0.3;
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - kPeriod / 4) * 2 * std::numbers::pi / kPeriod);
}
/// Draws back by a tenth of the way before it goes.
double Back(double t) {
    constexpr double kOvershoot = 1.70158;
    return t * t * ((kOvershoot + 1) * t - kOvershoot);
}
// Reckoned from the time left, so the hops grow towards the end. As 7.5625 is 2.75 squared, a hop
// reaches 1 at its borders and the result touches 0 there: with 1 / 2.75 left it is 1 - 1 = 0.
double Bounce(double t) {
    const double left = 1 - t;
    const auto hop = [left](double middle, double height) {
        return 7.5625 * (left - middle) * (left - middle) + height;
    };
    if (left < 1 / 2.75) return 1 - hop(0, 0);
    if (left < 2 / 2.75) return 1 - hop(1.5 / 2.75, 0.75);
    if (left < 2.5 / 2.75) return 1 - hop(2.25 / 2.75, 0.9375);
    return 1 - hop(2.625 / 2.75, 0.984375);
}

/// To the end, back to the start and to the end.
double Flash(double t) {
    const double leg = t * 3;
    // Three legs of equal time: t = 0.5 is leg 1.5, halfway back, and gives 0.5.
    return leg <= 1 ? leg : leg <= 2 ? 2 - leg : leg - 2;
}
double InFlash(double t) { return Flash(t) * t; }
double OutFlash(double t) { return 1 - (1 - Flash(t)) * (1 - t); }
double InOutFlash(double t) { return t < 0.5 ? Flash(t) * 2 * t : 1 - (1 - Flash(t)) * (2 - 2 * t); }

// The order must be that of Ease, whose number is the index. The first entry is null for Default,
// so callers must ask IsDefault before they call the function.
constexpr std::array<Function, 36> kFunctions{
    nullptr,       Linear,          Sine,     Out<Sine>,     InOut<Sine>,     Power<2>,
    Out<Power<2>>, InOut<Power<2>>, Power<3>, Out<Power<3>>, InOut<Power<3>>, Power<4>,
    Out<Power<4>>, InOut<Power<4>>, Power<5>, Out<Power<5>>, InOut<Power<5>>, Expo,
    Out<Expo>,     InOut<Expo>,     Circ,     Out<Circ>,     InOut<Circ>,     Elastic,
    Out<Elastic>,  InOut<Elastic>,  Back,     Out<Back>,     InOut<Back>,     Bounce,
    Out<Bounce>,   InOut<Bounce>,   Flash,    InFlash,       OutFlash,        InOutFlash,
};

}  // namespace

EaseFunction::EaseFunction(Ease ease) {
    const auto number = static_cast<std::size_t>(ease);
    if (number >= kFunctions.size()) throw ArgumentOutOfRangeException("There is no such ease");
    m_named = kFunctions[number];
}

// Copies of the ease share this one curve, which cannot change. m_named stays null, and the call
// prefers the curve.
EaseFunction::EaseFunction(AnimationCurve curve)
    : m_curve(std::make_shared<const AnimationCurve>(std::move(curve))) {}

}  // namespace zarn
