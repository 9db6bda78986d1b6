#pragma once

#include <type_traits>

namespace base {

// The map's entry, or null. Of a map that owns its things by pointer, the thing itself.
template <class Map>
auto* seek(Map& map, const typename std::remove_const_t<Map>::key_type& key) {
    const auto found = map.find(key);
    if constexpr (requires { found->second.operator->(); })
        return found == map.end() ? nullptr : found->second.get();
    else
        return found == map.end() ? nullptr : &found->second;
}

}  // namespace base
