#include "Classes/Template/TemplateReader.h"

#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/events.h"

TemplateReader::TemplateReader() {
    const auto on = [this](qd::Ev<unsigned> event, void (*act)(unsigned)) {
        listeners.on<unsigned>(event.name, [act](unsigned* tmplId) {
            if (tmplId) act(*tmplId);
        });
    };
    on(qd::ev::loadingInstanceTemplate, LoadInstanceTemplates);
    on(qd::ev::clearInstanceTemplate, ClearInstanceTemplates);
    on(qd::ev::loadingSceneTemplate, LoadSceneTemplates);
    on(qd::ev::clearSceneTemplate, ClearSceneTemplates);
}
