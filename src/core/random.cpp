/*
 * Turns the draws of one shared generator into fractions, whole numbers, yes-or-no answers and
 * lists, with frandom() underneath them all.
 */
#include "core/random.h"

#include <cstdio>

#include "base/clock.h"

namespace qd {

double frandom() { return base::Random::get().next() * 0x1p-31; }

double frandom_between(double from, double to) { return from + (to - from) * frandom(); }

int random_between(int from, int to) {
    // Widened to double first, as to - from + 1 can overflow an int. With 1 to 6, a draw of 0.99
    // gives 1 + 5 = 6.
    return from + static_cast<int>((static_cast<double>(to) - from + 1) * frandom());
}

bool dice(double probability) {
    if (probability >= 0 && probability < 1) return frandom() < probability;
    std::fprintf(stderr, "Warning: dice(p) p=%f\n", probability);
    return !(probability < 0);
}

std::vector<int> RandomIntN(int from, int to, unsigned count) {
    std::vector<int> numbers(count);
    for (int& number : numbers) number = random_between(from, to);
    return numbers;
}

std::unordered_map<int, int> RandomIntNWithoutRepeat(int from, int to, unsigned count) {
    std::unordered_map<int, int> numbers;
    if (static_cast<long long>(to) - from + 1 < static_cast<long long>(count)) return numbers;
    // Repeats are drawn again; the check above makes sure that enough numbers exist for this to
    // end.
    while (numbers.size() < count) {
        const int number = random_between(from, to);
        numbers.emplace(number, number);
    }
    return numbers;
}

}  // namespace qd
