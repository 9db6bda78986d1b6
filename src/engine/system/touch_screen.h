#pragma once

namespace engine {

bool hasTouchScreen();  // known once there is a window

}  // namespace engine
