#pragma once
namespace ResourceName {
inline constexpr const char* fontWQYWMH = "fonts/wqywmh.ttc";
}
