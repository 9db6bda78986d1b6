#pragma once

// Everything the screen side needs of the layer.

#include "base/clock.h"
#include "base/event.h"
#include "base/files.h"
#include "base/log.h"
#include "base/math.h"
#include "base/object.h"
#include "base/scheduler.h"
#include "base/text.h"
#include "base/value.h"
#include "engine/action.h"
#include "engine/director.h"
#include "engine/draw.h"
#include "engine/input.h"
#include "engine/node.h"
#include "engine/particle.h"
#include "engine/skeleton.h"
#include "engine/sprite.h"
#include "engine/texture.h"
