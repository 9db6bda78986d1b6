#pragma once
#include "base/event.h"

// Loads and drops the files of single instances and scenes when the world asks for it by event: the record is there
// when the event returns.
class TemplateReader {
 public:
    TemplateReader();

 private:
    base::Listeners listeners;
};
