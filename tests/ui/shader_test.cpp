#include <gtest/gtest.h>

#include "Classes/Utils/KLCreateGLProgram.h"
#include "base/files.h"
#include "engine/drawing/sprite.h"
#include "engine/widgets/widget.h"

using namespace engine;

namespace {

constexpr const char* vertexFile = "shader/gray.vsh";

struct Shader : testing::Test {
    KLCreateGLProgram* programs = KLCreateGLProgram::getInstance();

    void SetUp() override { Files::get().setSearchPaths({SOURCE_DIR "/content"}); }
    void TearDown() override {
        drainReleases();
        Files::get().setSearchPaths({});
    }
};

struct Picture : Sprite {
    explicit Picture(int format) {
        const uint8_t pixel[4] = {255, 0, 0, 255};
        Texture* texture = Textures::get().add("shader test " + std::to_string(format), 1, 1, pixel);
        texture->format = format;
        setTexture(texture);
    }
    Program* program() const { return getProgram(); }
};

TEST_F(Shader, AProgramIsBuiltOnceForItsFiles) {
    Program* grey = programs->getProgram(vertexFile, "shader/greyScale.fsh");
    EXPECT_EQ(grey, programs->getProgram(vertexFile, "shader/greyScale.fsh"));
    EXPECT_NE(grey, programs->getProgram(vertexFile, "shader/normal.fsh"));
}

TEST_F(Shader, TurnsATreeGrey) {
    auto* tree = make<Node>();
    auto* plain = make<Picture>(0);
    auto* etc = make<Picture>(14);
    tree->addChild(plain);
    plain->addChild(etc);
    setShader(tree, vertexFile, "shader/greyScale.fsh");
    EXPECT_EQ(plain->program(), programs->getProgram(vertexFile, "shader/greyScale.fsh"));
    EXPECT_EQ(etc->program(), programs->getProgram(vertexFile, "shader/greyScaleEtc.fsh"));
    setShader(tree, nullptr);
    EXPECT_FALSE(plain->program() || etc->program());
    setShader(nullptr, vertexFile, "shader/greyScale.fsh");
}

}  // namespace
