#include <SDL.h>
#include <benchmark/benchmark.h>

#include "../rounds.h"
#include "engine/engine.h"
#include "engine/widgets/tree.h"

using namespace engine;

// What 10,000 sprites of one sheet cost the calling thread up to the draw call, beside what SDL's own geometry renderer
// needs for the same quads. Limit: a fifth of SDL's, sprites and single quads against its quads one by one, all in one
// against all in one.

namespace {

constexpr int count = 10000;

// Many small sprites, all over the window.
Scene* sceneOfSprites() {
    static Scene* const scene = [] {
        const std::vector<uint8_t> pixels(256 * 256 * 4, 255);
        Texture* const sheet = Textures::get().add("sheet", 256, 256, pixels.data());
        auto* const made = new Scene;
        for (int i = 0; i < count; ++i) {
            const float column = static_cast<float>(i % 8);
            const float row = static_cast<float>(i / 8 % 8);
            Sprite* const sprite = Sprite::create(sheet, {column * 32, row * 32, 32, 32});
            sprite->setPosition(static_cast<float>(i % 125) * 15, static_cast<float>(i / 125) * 13);
            made->addChild(sprite);
        }
        drainReleases();
        return made;
    }();
    return scene;
}

void drawScene(Batch& batch) { NodeTree::collect(*sceneOfSprites(), batch); }

void reportSprite(benchmark::State& state) {
    state.counters["a quad"] =
        benchmark::Counter(count, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void SpritesAtRest(benchmark::State& state) {
    Batch batch;
    for (auto _ : state) {
        drawScene(batch);
        state.counters["draw calls"] = batch.getCallCount();
        batch.clear();
    }
    reportSprite(state);
}
BENCHMARK(SpritesAtRest);

void SpritesAllMoving(benchmark::State& state) {
    const std::vector<Ref<Node>> sprites = sceneOfSprites()->getChildren();
    Batch batch;
    float step = 1;
    for (auto _ : state) {
        for (const Ref<Node>& sprite : sprites) sprite->setX(sprite->getX() + step);
        step = -step;
        drawScene(batch);
        batch.clear();
    }
    reportSprite(state);
}
BENCHMARK(SpritesAllMoving);

void QuadsOneByOne(benchmark::State& state) {
    Texture* const sheet = Textures::get().white();
    const Vertex corners[4] = {{{0, 0}, {0, 1}, {}}, {{0, 9}, {0, 0}, {}}, {{9, 9}, {1, 0}, {}}, {{9, 0}, {1, 1}, {}}};
    Batch batch;
    for (auto _ : state) {
        for (int i = 0; i < count; ++i) batch.addQuad(sheet, corners);
        batch.clear();
    }
    reportSprite(state);
}
BENCHMARK(QuadsOneByOne);

void QuadsAllInOne(benchmark::State& state) {
    std::vector<Vertex> vertices(count * 4);
    std::vector<uint16_t> triangles;
    for (int i = 0; i < count; ++i) {
        for (const int corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(static_cast<uint16_t>(i * 4 + corner));
    }
    Batch batch;
    for (auto _ : state) {
        batch.add(Textures::get().white(), vertices, triangles);
        batch.clear();
    }
    reportSprite(state);
}
BENCHMARK(QuadsAllInOne);

// The renderer's queue is emptied outside the measured time.
void SdlGeometry(benchmark::State& state) {
    const int quadsACall = static_cast<int>(state.range(0));
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_Window* const window = SDL_CreateWindow("", 0, 0, 960, 540, 0);
    SDL_Renderer* const renderer = SDL_CreateRenderer(window, -1, 0);
    SDL_Texture* const sheet = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, 256, 256);
    if (!sheet) return state.SkipWithError(SDL_GetError());

    std::vector<SDL_Vertex> vertices;
    std::vector<int> triangles;
    for (int i = 0; i < count; ++i) {
        const float x = static_cast<float>(i % 125) * 7;
        const float y = static_cast<float>(i / 125) * 6;
        const SDL_Color white{255, 255, 255, 255};
        for (const auto& [right, down] : {std::pair(0, 0), {0, 1}, {1, 1}, {1, 0}}) {
            vertices.push_back({{x + 16.0f * right, y + 16.0f * down}, white, {0.125f * right, 0.125f * down}});
        }
        for (const int corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(i % quadsACall * 4 + corner);
    }
    for (auto _ : state) {
        for (int i = 0; i < count; i += quadsACall) {
            SDL_RenderGeometry(renderer, sheet, &vertices[i * 4], quadsACall * 4, &triangles[i * 6], quadsACall * 6);
        }
        state.PauseTiming();
        uint32_t pixel = 0;  // reading waits until all is drawn
        const SDL_Rect corner{0, 0, 1, 1};
        SDL_RenderReadPixels(renderer, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
        state.ResumeTiming();
    }
    reportSprite(state);
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
}
BENCHMARK(SdlGeometry)->ArgName("quads a call")->Arg(1)->Arg(count)->Iterations(rounds(100));

void EventThatNobodyHears(benchmark::State& state) {
    static const EventName name = "nobody hears this";
    for (auto _ : state) Events::get().dispatch(name);
}
BENCHMARK(EventThatNobodyHears);

}  // namespace
