#pragma once

#include <string>
#include <unordered_map>

#include "engine/drawing/draw.h"
#include "engine/node.h"

// The game's shader programs, each built once from its two files.
class KLCreateGLProgram {
 public:
    static KLCreateGLProgram* getInstance();

    engine::Program* getProgram(const std::string& vertexFile, const std::string& fragmentFile);

 private:
    std::unordered_map<std::string, engine::Ref<engine::Program>> programs;
};

// Draws the sprites, image views and buttons of a tree with a program, as when an icon turns grey.
void setShader(engine::Node* node, engine::Program* program);

// The same with the program of two files. Pictures in the ETC format get the variant whose fragment file has "Etc"
// before its first dot.
void setShader(engine::Node* node, const std::string& vertexFile, const std::string& fragmentFile);
void setGrey(engine::Node* node, bool grey);
