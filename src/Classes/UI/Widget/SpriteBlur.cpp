#include "Classes/UI/Widget/SpriteBlur.h"

SpriteBlur* SpriteBlur::create(Str file) {
    Texture* texture = Textures::get().load(file);
    if (!texture) return nullptr;
    SpriteBlur* sprite = make<SpriteBlur>();
    return sprite->initWithTexture(texture, {0, 0, texture->pixels.width, texture->pixels.height}) ? sprite : nullptr;
}

bool SpriteBlur::initWithTexture(Texture* texture, const Rect& part) {
    blurRadius = 0;
    if (!Sprite::initWithTexture(texture, part)) return false;
    listeners.clear();
    listeners.add("event_renderer_recreated", [this](Event&) { initGLProgram(); });
    initGLProgram();
    return true;
}

void SpriteBlur::initGLProgram() {
    setProgram(Program::create("", "shader/blur.fsh"));
    const Size size = getTexture()->pixels;
    setUniform("resolution", Vec2{size.width, size.height});
    setUniform("blurRadius", blurRadius);
    setUniform("sampleNum", 7);
}

void SpriteBlur::setBlurRadius(float radius) {
    blurRadius = radius;
    setUniform("blurRadius", radius);
}

void SpriteBlur::setBlurSampleNum(float count) { setUniform("sampleNum", count); }
