#include "Classes/Utils/KLCreateGLProgram.h"

#include <functional>

#include "engine/drawing/sprite.h"
#include "engine/widgets/widget.h"

using namespace engine;

namespace {

constexpr int etcFormat = 14;

using Visit = std::function<void(Node&, const Texture*)>;

// Calls for each node of the tree whose own picture takes shaders.
void forEachPicture(Node* node, const Visit& visit) {
    if (!node) return;
    const auto* view = dynamic_cast<ImageView*>(node);
    if (const auto* sprite = view ? view->getSprite() : dynamic_cast<Sprite*>(node)) visit(*node, sprite->getTexture());
    if (dynamic_cast<Button*>(node)) visit(*node, nullptr);
    for (const auto& child : node->getChildren()) forEachPicture(child, visit);
}

std::string etcVariant(std::string fragmentFile) {
    const size_t dot = fragmentFile.find('.');
    return fragmentFile.insert(dot == std::string::npos ? fragmentFile.size() : dot, "Etc");
}

}  // namespace

KLCreateGLProgram* KLCreateGLProgram::getInstance() {
    static auto* only = new KLCreateGLProgram;
    return only;
}

Program* KLCreateGLProgram::getProgram(const std::string& vertexFile, const std::string& fragmentFile) {
    Ref<Program>& program = programs[vertexFile + fragmentFile];
    if (!program) program = Program::create(vertexFile, fragmentFile);
    return program;
}

void setShader(Node* node, Program* program) {
    forEachPicture(node, [&](Node& picture, const Texture*) { picture.setProgram(program); });
}

void setShader(Node* node, const std::string& vertexFile, const std::string& fragmentFile) {
    forEachPicture(node, [&](Node& picture, const Texture* texture) {
        const bool isEtc = texture && texture->format == etcFormat;
        const std::string file = isEtc ? etcVariant(fragmentFile) : fragmentFile;
        picture.setProgram(KLCreateGLProgram::getInstance()->getProgram(vertexFile, file));
    });
}

void setGrey(Node* node, bool grey) {
    setShader(node, "shader/gray.vsh", grey ? "shader/greyScale.fsh" : "shader/normal.fsh");
}
