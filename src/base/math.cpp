/*
 * Computes each function by bringing the argument into a small interval, summing a fixed power
 * series there and putting the result together again: by quarter turns for sine and cosine, a
 * table of angles for `atan2`, and powers of two for `exp` and `log`. `pow` chains the logarithm
 * and the exponential and passes a Twofold between them, since the exponential magnifies a
 * rounding error. The error terms hold only if the compiler evaluates the expressions as grouped
 * here. NaN and infinities are sorted out before steps that convert to an integer or take a
 * double's bits apart.
 */
#include "base/math.h"

#include <bit>

namespace math {
namespace {

constexpr double INFINITE = std::numeric_limits<double>::infinity();
constexpr double NOT_A_NUMBER = std::numeric_limits<double>::quiet_NaN();

/// A number in two parts, of which the second is the rounding error of the first: about 100 bits.
struct Twofold {
    double hi, lo;
};

// Works whichever argument is larger. For 1e16 and 1 the sum rounds to 1e16, `from_b` is 0, and
// the second part recovers the lost 1.
Twofold exact_sum(double a, double b) {
    double sum = a + b;
    double from_b = sum - a;
    return {sum, (a - (sum - from_b)) + (b - from_b)};
}

// Cuts both factors into halves, multiplies these without error and takes the rounded product
// away, largest part first. A factor times SPLITTER must not overflow.
Twofold exact_product(double a, double b) {
    constexpr double SPLITTER = 134217729.0;  // 2^27 + 1 cuts a factor into halves whose products are exact
    double a_cut = a * SPLITTER, b_cut = b * SPLITTER;
    double a_hi = a_cut - (a_cut - a), b_hi = b_cut - (b_cut - b);
    double a_lo = a - a_hi, b_lo = b - b_hi;
    double product = a * b;
    return {product, ((a_hi * b_hi - product) + a_hi * b_lo + a_lo * b_hi) + a_lo * b_lo};
}

/// c[0] + c[1] q + c[2] q^2 + ..., summed in two chains that the processor follows at the same time.
template <std::size_t N>
double series(const double (&c)[N], double q) {
    static_assert(N % 2 == 0);
    double even = 0, odd = 0, square = q * q;
    // With four coefficients `odd` becomes c[1] + c[3] q^2 and `even` c[0] + c[2] q^2. Each round
    // takes a pair, hence the even N.
    for (std::size_t i = N; i > 0; i -= 2) {
        odd = odd * square + c[i - 1];
        even = even * square + c[i - 2];
    }
    return even + q * odd;
}

/// An angle as a number of quarter turns and a rest of at most an eighth of a turn.
struct Quarters {
    unsigned count;
    double rest;
};

// For an angle of 3 the count is round(1.91) = 2 and the rest is 3 - PI, about -0.1416. The angle
// must have passed `in_range`.
Quarters quarters(double angle) {
    // A quarter turn in pieces of at most 22 bits, so that their products with a 31-bit count are exact.
    constexpr double P1 = 0x1.921fbp+0, P2 = 0x1.5110bp-22, P3 = 0x1.184698p-44, P4 = 0x1.3198a2e037073p-69;
    constexpr double PER_QUARTER = 0.6366197723675814;
    double count = round(angle * PER_QUARTER);
    double rest = ((angle - count * P1) - count * P2) - count * P3 - count * P4;
    // Going through a signed integer makes a negative count wrap: -1 ends in the bits 11, the same
    // as 3 quarter turns. Only the two lowest bits matter to the callers.
    return {static_cast<unsigned>(static_cast<std::int64_t>(count)), rest};
}

double sin_of_rest(double r) {
    static constexpr double C[] = {
        -1.0 / 6,        1.0 / 120,        -1.0 / 5040,          1.0 / 362880,
        -1.0 / 39916800, 1.0 / 6227020800, -1.0 / 1307674368000, 1.0 / 355687428096000};
    double q = r * r;
    // The leading r is added last, so the rounding of the small correction hardly touches the
    // result.
    return r + r * q * series(C, q);
}

double cos_of_rest(double r) {
    static constexpr double C[] = {
        1.0 / 24,        -1.0 / 720,         1.0 / 40320,          -1.0 / 3628800,
        1.0 / 479001600, -1.0 / 87178291200, 1.0 / 20922789888000, -1.0 / 6402373705728000};
    double q = r * r;
    return 1 - (q * 0.5 - q * q * series(C, q));
}

/// The angle, or one that means the same where it is too large for `quarters`; not a number stays what it is.
double in_range(double angle) {
    // 3e9 radians are about 1.91e9 quarter turns, which still fit the 31 bits that `quarters`
    // relies on.
    constexpr double FAR = 3e9;
    // Beyond, neighbouring doubles are so far apart that only staying in range matters.
    return angle > -FAR && angle < FAR ? angle : std::fmod(angle, TAU);
}

// The cosine is the sine one quarter turn later. An odd count swaps sine and cosine of the rest,
// and the bit of value 2 flips the sign. For sin(3), count 2 and rest -0.1416 give -0.1411, which
// is negated to 0.1411.
double sin_after(double angle, unsigned quarter_turns) {
    angle = in_range(angle);
    // An infinite angle has become NaN in `in_range`. NaN must not go on, as its conversion to an
    // integer in `quarters` is undefined.
    if (angle != angle) return angle;
    auto [count, rest] = quarters(angle);
    count += quarter_turns;
    double size = count & 1 ? cos_of_rest(rest) : sin_of_rest(rest);
    return count & 2 ? -size : size;
}

constexpr double LN2_HI = 0x1.62e42fefa38p-1;  // 42 bits: exact when multiplied by an exponent
constexpr double LN2_LO = 0x1.ef35793c7673p-45;

/// The natural logarithm of a positive finite number, good to about 60 bits.
Twofold precise_log(double v) {
    int exponent = 0;
    // A subnormal number has no implicit leading bit, so its exponent field would mislead. Times
    // 2^54 it is normal, and the exponent makes up for that.
    if (v < std::numeric_limits<double>::min()) {
        v *= 0x1p54;
        exponent = -54;
    }
    constexpr std::uint64_t MANTISSA = (std::uint64_t{1} << 52) - 1, ONE = std::uint64_t{1023} << 52;
    auto bits = std::bit_cast<std::uint64_t>(v);
    exponent += static_cast<int>(bits >> 52) - 1023;
    double m = std::bit_cast<double>((bits & MANTISSA) | ONE);
    // Keeps m between about 0.707 and 1.414, so that |s| stays below 0.172 and the series is
    // short. For 6, m = 1.5 with exponent 2 becomes 0.75 with exponent 3.
    if (m > 1.4142135623730951) {
        m *= 0.5;
        ++exponent;
    }

    // log(m) = 2 (s + s^3/3 + s^5/5 + ...) with s = (m - 1) / (m + 1)
    double above = m - 1;
    Twofold below = exact_sum(m, 1);
    double s = above / below.hi;
    Twofold back = exact_product(s, below.hi);
    // What the division lost: the remainder of `above` after s times the unrounded m + 1, divided
    // once more.
    double s_lo = ((above - back.hi) - back.lo - s * below.lo) / below.hi;
    double q = s * s;
    static constexpr double C[] = {1.0 / 3,  1.0 / 5,  1.0 / 7,  1.0 / 9,  1.0 / 11, 1.0 / 13,
                                   1.0 / 15, 1.0 / 17, 1.0 / 19, 1.0 / 21, 1.0 / 23, 1.0 / 25};

    Twofold sum = exact_sum(exponent * LN2_HI, 2 * s);
    double lo = sum.lo + (exponent * LN2_LO + 2 * (s_lo + s * q * series(C, q)));
    // Moves as much as fits into the first part again, so that `hi` alone is the rounded
    // logarithm.
    double hi = sum.hi + lo;
    return {hi, (sum.hi - hi) + lo};
}

// Builds the exponent field directly, which is right only from -1022 to 1023.
double power_of_two(int exponent) {
    return std::bit_cast<double>(static_cast<std::uint64_t>(exponent + 1023) << 52);
}

// Splits off whole powers of two, so that the series sees at most about half of ln 2. NaN must be
// kept out by the caller.
double exp_of(Twofold v) {
    constexpr double TOO_MUCH = 710, TOO_LITTLE = -746;
    if (v.hi > TOO_MUCH) return INFINITE;
    if (v.hi < TOO_LITTLE) return 0;
    double twos = round(v.hi * 1.4426950408889634);
    Twofold r = exact_sum(v.hi - twos * LN2_HI, v.lo - twos * LN2_LO);
    static constexpr double C[] = {
        1.0 / 2,         1.0 / 6,          1.0 / 24,          1.0 / 120,          1.0 / 720,
        1.0 / 5040,      1.0 / 40320,      1.0 / 362880,      1.0 / 3628800,      1.0 / 39916800,
        1.0 / 479001600, 1.0 / 6227020800, 1.0 / 87178291200, 1.0 / 1307674368000};
    Twofold sum = exact_sum(1, r.hi);
    double size = sum.hi + (sum.lo + (r.lo + r.hi * r.hi * series(C, r.hi)));
    // One factor could leave the range of `power_of_two`. For 709.5, `twos` is 1024 and `size`
    // about 0.75: 2^1024 is no double, but 0.75 times 2^512 twice is finite.
    int exponent = static_cast<int>(twos), half = exponent / 2;
    return size * power_of_two(half) * power_of_two(exponent - half);
}

}  // namespace

double sin(double angle) { return sin_after(angle, 0); }
double cos(double angle) { return sin_after(angle, 1); }

SinCos sin_cos(double angle) {
    angle = in_range(angle);
    if (angle != angle) return {angle, angle};
    const auto [count, rest] = quarters(angle);
    const double s = sin_of_rest(rest), c = cos_of_rest(rest);
    const double sin = count & 1 ? c : s, cos = count & 1 ? s : c;
    // The cosine's sign is that of a count one higher, just as `cos` gets it through `sin_after`.
    return {count & 2 ? -sin : sin, (count + 1) & 2 ? -cos : cos};
}

double atan2(double y, double x) {
    static constexpr double C[] = {-1.0 / 3,  1.0 / 5,  -1.0 / 7,  1.0 / 9,
                                   -1.0 / 11, 1.0 / 13, -1.0 / 15, 1.0 / 17};
    // atan(k / 8)
    static constexpr double STEPS[] = {0,
                                       0.12435499454676144,
                                       0.24497866312686414,
                                       0.35877067027057225,
                                       0.4636476090008061,
                                       0.5585993153435624,
                                       0.6435011087932844,
                                       0.7188299996216245,
                                       0.7853981633974483};
    if (x != x || y != y) return NOT_A_NUMBER;
    double width = std::abs(x), height = std::abs(y);
    bool steep = height > width;
    double longer = steep ? height : width, shorter = steep ? width : height;
    // Two zeros or two infinities would divide to NaN; they count as slope 0 and slope 1.
    double slope = longer == 0 ? 0 : shorter == longer ? 1 : shorter / longer;
    int step = static_cast<int>(round(slope * 8));
    double from = step / 8.0;
    // atan(slope) = atan(from) + atan(t), and |t| is at most about 1/16, which is why eight terms
    // do.
    double t = (slope - from) / (1 + slope * from);
    double q = t * t;
    double angle = STEPS[step] + (t + t * q * series(C, q));
    // Undoes the folding in this order: the swap of the sides, then the sign of x, then that of y.
    // For y = 2, x = -1 the slope 0.5 gives 0.4636, then 1.1071, then 2.0344. `signbit` also tells
    // a negative zero.
    if (steep) angle = PI / 2 - angle;
    if (std::signbit(x)) angle = PI - angle;
    return std::copysign(angle, y);
}

double exp(double v) { return v == v ? exp_of({v, 0}) : v; }

double log(double v) {
    if (v > 0 && v < INFINITE) return precise_log(v).hi;
    if (v == 0) return -INFINITE;
    return v > 0 ? v : NOT_A_NUMBER;
}

double pow(double base, double exponent) {
    // Comes before the test for NaN: these two cases give 1 whatever the other argument is.
    if (exponent == 0 || base == 1) return 1;
    if (base != base || exponent != exponent) return NOT_A_NUMBER;

    double size = std::abs(base);
    // Only an odd whole exponent keeps the minus of the base: fmod(-3, 2) is -1, while 2.5 leaves
    // 0.5.
    double sign = std::signbit(base) && std::abs(std::fmod(exponent, 2)) == 1 ? -1 : 1;
    if (size == 1 && std::floor(exponent) == exponent) return sign;
    // Zero to a positive power and infinity to a negative one give 0, the other two pairings
    // infinity.
    if (size == 0 || size == INFINITE) return (size == 0) == (exponent > 0) ? 0 : sign * INFINITE;
    if (base < 0 && std::floor(exponent) != exponent) return NOT_A_NUMBER;

    Twofold log = precise_log(size);
    double rough = exponent * log.hi;
    // Beyond 800 `exp_of` answers infinity or 0 from the first part alone. An infinite exponent
    // ends here too, before `exact_product` would make NaN of it.
    if (!(std::abs(rough) < 800)) return sign * exp_of({rough, 0});
    Twofold product = exact_product(exponent, log.hi);
    return sign * exp_of({product.hi, product.lo + exponent * log.lo});
}

}  // namespace math
