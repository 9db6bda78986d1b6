#pragma once
#include "base/object.h"

namespace qd {

using base::Ref;
using base::Weak;

// Everything in the core that is shared by count. A new object has one reference, its creator's:
// hold objects in a Ref and take over a plain `new` with Ref<T>::adopt().
class RefObject : public base::Object {
 public:
    void acquire() const;
    void release() const;

 protected:
    RefObject();
    ~RefObject() override;
};

}  // namespace qd
