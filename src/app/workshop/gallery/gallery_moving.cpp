// Pages on which pictures move: actions, clipping, particles, figures.
#include <cmath>
#include <numbers>

#include "app/workshop/gallery/gallery.h"
#include "app/workshop/gallery/gallery_parts.h"

using namespace engine;
using namespace gallery;

namespace {

std::vector<Vec2> roundShape(float radius, int corners) {
    std::vector<Vec2> shape;
    for (int i = 0; i < corners; ++i) {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(corners);
        shape.emplace_back(radius * std::sin(angle), radius * std::cos(angle));
    }
    return shape;
}

DrawNode* shape(const std::vector<Vec2>& corners, Vec2 at) {
    DrawNode* node = make<DrawNode>();
    node->addPolygon(corners, {255, 255, 255});
    node->setPosition(at);
    return node;
}

Vec2 cell(int index, int columns, Size size) {
    return {30 + (static_cast<float>(index % columns) + 0.5f) * size.width,
            420 - (static_cast<float>(index / columns) + 0.5f) * size.height};
}

// A well with a name under it.
void frame(Node* paper, Vec2 middle, Size size, const std::string& name) {
    plate(paper, "kit/well.png", {middle.x - size.width / 2, middle.y - size.height / 2 + 12, size.width, size.height},
          {8, 12, 8, 8});
    label(paper, name, {middle.x, middle.y - size.height / 2}, 14, hint);
}

// The quay at night around (0, 0), 250 wide or, to look around in, more.
Node* harbour(float width) {
    Node* view = make<Node>();
    for (const char* part : {"sky", "far", "houses"}) {
        Sprite* sprite = picture(view, "place/quay/" + std::string(part) + ".png", {0, 0});
        const Size size = sprite->getContentSize();
        sprite->setScale(width / size.width);
        sprite->setY(std::string(part) == "sky" ? 0 : -0.05f * width);
    }
    return view;
}

}  // namespace

void fillActions(Node* paper) {
    struct Example {
        const char* name;
        const char* thing;
        Action action;
    };
    const Action flight = backOut(moveBy(0.8f, {90, 0}));
    const Example examples[] = {
        {"turning", "gear", rotateBy(3, 360)},
        {"jumping", "coin", jumpBy(0.7f, {0, 0}, 50, 1)},
        {"a little too far and back", "kite", sequence(flight, delay(0.4f), moveBy(0.8f, {-90, 0}), delay(0.4f))},
        {"beating", "heart", sequence(scaleTo(0.12f, 0.9f), easeOut(scaleTo(0.5f, 0.7f), 2), delay(0.2f))},
        {"swinging", "lantern", sequence(sineIn(rotateTo(0.7f, 25)), sineIn(rotateTo(0.7f, -25)))},
        {"fading", "moon", sequence(fadeTo(1, 40), fadeTo(1, 255))},
        {"colouring", "shell", sequence(tintTo(0.8f, {120, 220, 255}), tintTo(0.8f, {255, 160, 160}))},
        {"blinking", "star", sequence(blink(1, 3), delay(0.6f))},
    };
    for (int i = 0; i < 8; ++i) {
        const Vec2 middle = cell(i, 4, {215, 200});
        frame(paper, middle, {200, 160}, examples[i].name);
        const bool flies = i == 2;
        Sprite* thing = picture(paper, std::string("things/") + examples[i].thing + ".png",
                                middle + Vec2{flies ? -45.0f : 0.0f, i == 1 ? -10.0f : 12.0f});
        thing->setScale(0.7f);
        thing->runAction(repeatForever(examples[i].action));
    }
}

void fillClipping(Node* paper) {
    const std::vector<Vec2> forms[] = {roundShape(82, 40), roundShape(88, 4), roundShape(34, 6)};
    const char* const names[] = {"a porthole", "a turning window", "a hole"};
    for (int i = 0; i < 3; ++i) {
        const Vec2 middle = cell(i, 3, {286, 200}) + Vec2{0, 12};
        DrawNode* stencil = shape(forms[i], middle);
        if (i == 1) stencil->runAction(repeatForever(rotateBy(6, 360)));
        ClipNode* clip = ClipNode::create(stencil);
        clip->setInverted(i == 2);
        paper->addChild(clip);
        Node* view = harbour(i == 2 ? 260.0f : 480.0f);
        view->setPosition(middle);
        if (i < 2) view->runAction(repeatForever(sequence(moveBy(4, {60, 0}), moveBy(4, {-60, 0}))));
        clip->addChild(view);
        label(paper, names[i], middle - Vec2{0, 100}, 14, hint);
    }

    struct Dial {
        const char* name;
        ProgressTimer::Kind kind;
        Vec2 midpoint;
        Vec2 rate;
    };
    const Dial dials[] = {{"clockwise", ProgressTimer::radial, {0.5f, 0.5f}, {1, 1}},
                          {"upwards", ProgressTimer::bar, {0.5f, 0}, {0, 1}},
                          {"from the middle", ProgressTimer::bar, {0.5f, 0.5f}, {1, 0}}};
    for (int i = 0; i < 3; ++i) {
        const Vec2 middle = cell(3 + i, 3, {286, 200});
        Sprite* behind = picture(paper, "things/gauge.png", middle + Vec2{0, 12});
        behind->setScale(0.8f);
        behind->setOpacity(60);
        ProgressTimer* dial = ProgressTimer::create(Sprite::create("things/gauge.png"));
        dial->setKind(dials[i].kind);
        dial->setMidpoint(dials[i].midpoint);
        dial->setBarRate(dials[i].rate);
        dial->setScale(0.8f);
        dial->setPosition(middle + Vec2{0, 12});
        dial->runAction(repeatForever(progressFromTo(2.5f, 0, 100)));
        paper->addChild(dial);
        label(paper, dials[i].name, middle - Vec2{0, 52}, 14, hint);
    }
}

void fillParticles(Node* paper) {
    const char* const names[] = {"bubbles", "sparks", "snow"};
    for (int i = 0; i < 3; ++i) {
        const Vec2 middle{30 + 286 * (static_cast<float>(i) + 0.5f), 220};
        Panel* night = make<Panel>();
        night->setContentSize({270, 360});
        night->setBackground({43, 58, 103}, 255);
        night->setClipping(true);
        night->setPosition(middle.x - 135, middle.y - 160);
        paper->addChild(night);
        ParticleSystem* particles = ParticleSystem::create("gallery/" + std::string(names[i]) + ".plist");
        particles->setPosition(135, i == 0 ? 60.0f : i == 1 ? 120.0f : 370.0f);
        if (i == 1) particles->setBlend(Blend::additive);
        night->addChild(particles);
        label(paper, names[i], {middle.x, middle.y - 178}, 14, hint);
    }
}

void fillFigures(Node* paper) {
    Panel* window = make<Panel>();
    window->setContentSize({880, 400});
    window->setClipping(true);
    window->setPosition(20, 20);
    paper->addChild(window);

    Node* street = make<Node>();  // in the points of a battle
    street->setScale(0.6f);
    window->addChild(street);
    struct Strip {
        const char* name;
        float y;
        float seconds;  // for its own width
    };
    for (const Strip& strip :
         {Strip{"sky", 400, 60}, Strip{"far", 370, 30}, Strip{"houses", 440, 12}, Strip{"ground", 60, 5}}) {
        Node* row = make<Node>();
        for (int i = 0; i < 3; ++i) {
            Sprite* part = Sprite::create("place/quay/" + std::string(strip.name) + ".png");
            part->setAnchorPoint({0, 0.5f});
            part->setPosition(1919.0f * static_cast<float>(i), strip.y);
            row->addChild(part);
        }
        row->runAction(repeatForever(sequence(moveBy(strip.seconds, {-1919, 0}), moveBy(0, {1919, 0}))));
        street->addChild(row);
    }

    struct Figure {
        const char* name;
        const char* animation;
        Vec2 at;
        bool mirrored;
    };
    for (const Figure& figure : {Figure{"nipper", "run", {180, 130}, false}, Figure{"stoker", "run", {430, 160}, false},
                                 Figure{"bolt", "run", {690, 110}, false}, Figure{"mara", "run", {980, 80}, false},
                                 Figure{"drifter", "walk", {1260, 220}, true}}) {
        const std::string file = "spine/" + std::string(figure.name);
        SkeletonNode* node = SkeletonNode::createWithFiles(file + ".json", file + ".atlas", 0);
        node->setPosition(figure.at);
        if (figure.mirrored) node->setScaleX(-1);
        node->setAnimation(0, figure.animation, true);
        street->addChild(node);
    }
}
