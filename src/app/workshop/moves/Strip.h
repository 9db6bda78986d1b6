#pragma once

#include <memory>
#include <string>

struct SDL_Surface;

// Pictures of the window at half their size, in rows of four, in one file.
class Strip {
 public:
    static constexpr int pictures = 8;

    explicit Strip(std::string file);
    void takePicture();  // none after the last
    bool save() const;

 private:
    using Picture = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

    std::string file;
    Picture sheet;
    int taken = 0;
};
