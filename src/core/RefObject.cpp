/*
 * Adds trace lines to the reference counting of base::Object; acquire and release show the count
 * before they change it.
 */
#include "core/RefObject.h"

#include "core/log.h"

namespace qd {

RefObject::RefObject() {
    if (isTracing()) TraceLog("RefObject::RefObject(): this=%p, _ref_count=%d", this, refCount());
}

RefObject::~RefObject() {
    if (isTracing()) TraceLog("RefObject::~RefObject(): this=%p, _ref_count=%d", this, refCount());
}

void RefObject::acquire() const {
    if (isTracing()) TraceLog("RefObject::acquire(): this=%p, _ref_count=%d", this, refCount());
    retain();
}

void RefObject::release() const {
    if (isTracing()) {
        TraceLog("RefObject::release(): this=%p, _ref_count=%d", this, refCount());
        // Traced first, since with a count of 1 the base release ends the object's life.
        if (refCount() == 1) TraceLog("RefObject::release(): delete this=%p", this);
    }
    base::Object::release();
}

}  // namespace qd
