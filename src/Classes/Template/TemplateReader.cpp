#include "Classes/Template/TemplateReader.h"

#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/SceneTemplate.h"

TemplateReader::TemplateReader() {
    const auto on = [this](const char* event, void (*act)(unsigned)) {
        listeners.on<unsigned>(event, [act](unsigned* tmplId) {
            if (tmplId) act(*tmplId);
        });
    };
    on("loadingInstanceTemplate", LoadInstanceTemplates);
    on("clearInstanceTemplate", ClearInstanceTemplates);
    on("loadingSceneTemplate", LoadSceneTemplates);
    on("clearSceneTemplate", ClearSceneTemplates);
}
