#pragma once

#include <span>
#include <string>
#include <vector>

#include "base/value.h"

namespace base {

// Fills a text that comes from data: %d %02d %i %u %lld %llu %s %f %.Nf %%. A wrong or missing
// argument leaves its mark standing.
std::string format(Str text, const std::vector<Value>& arguments);

// Two digits a byte, in lower case.
std::string inHex(std::span<const unsigned char> bytes);

// a / b, and 0 for a b of 0 or less.
double ratio(double a, double b);

// The same in percent, within 0 … 100.
double percentOf(double a, double b);

}  // namespace base
