#pragma once

#include "drawing.h"
#include "workshop.h"

// All pictures of the game by the names it asks for.
//
// A group "coin" with a data-size in content/ui/icon.svg is the picture ui/icon/coin.png.
// content/*.names give drawings further names, one a line. A "+" lays one on the other,
// "*" scales, "@" moves, "#a>#b" changes a colour with its shade:
//     ui/main/mail.png = kit/button-round-normal + kit/icon-mail*0.75
//     ui/fight/blue-{0..9}.png = digits/{0..9} #ffb703>#51679e
//     ui/hero/mara-card.png = quality/card + figure/mara*2@0,30
//     HelloWorld = parts/screen + words/title density=2
//     sheet ui/login/loading = ui/login/title ui/common/tixing    a sheet of chosen pictures
// figure/NAME is a figure as content/spine/NAME.svg has it; with data-face="head" on the drawing, faces/NAME is that
// part.
class Pictures {
 public:
    explicit Pictures(const std::filesystem::path& content);

    // One file for each picture. Those of the interface stand in sheets, too: ui/fight/fight.plist
    // holds those of ui/fight, large ones stand alone. template/tpl_allplistfiles.json lists the sheets.
    void addTo(Workshop& workshop) const;

    const std::map<std::string, Cutting>& all() const { return pictures; }

 private:
    void addSheet(Workshop& workshop, const std::string& sheet, const std::vector<std::string>& names) const;
    void readNames(const std::filesystem::path& file);
    void name(const std::string& line);
    Cutting compose(const std::string& recipe) const;

    std::map<std::string, Cutting> pictures;  // by name, without ".png"
    std::map<std::string, std::vector<std::string>> chosenSheets;
};
