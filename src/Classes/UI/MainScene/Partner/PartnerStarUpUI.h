#pragma once

#include "Classes/UI/Screen.h"

struct TeamMember;

// What the results of a fighter have in common: the head before and, in the light, after. A tap anywhere closes it.
class FighterResultUI : public KLWidget {
 public:
    void onEnter() override;

 protected:
    void closeOn(Widget* backdrop);
    static Node* showHead(Node* holder, const TeamMember&, int quality);

    Child<Node> root{this, "realRoot2"};
    Child<Node> before{root, "partnerbefore"};
    Child<Node> after{root, "partnerafter"};

 private:
    Child<Node> light{root, "lightSpineNode"};
    Child<Node> ribbon{root, "title"};
};

// Celebrates a new star, with what a level adds before and after.
class PartnerStarUpUI : public Screen<PartnerStarUpUI, FighterResultUI> {
 public:
    void setGameObject(uint64_t id);  // a hero or partner who has the new star already

    void initFields() override;

 private:
    struct Rate {
        Rate(const Child<Node>& root, Str before, Str after, Str gain, Str brace)
            : before(root, before), after(root, after), gain(root, gain), brace(root, brace) {}
        void show(float old, float now, float more) const;

        Child<Text> before;
        Child<Text> after;
        Child<Text> gain;
        Child<Node> brace;
    };

    Child<Widget> backdrop{this, "Panel_1"};
    Rate wits{root, "intellratebefore", "intellrateafter", "intelladd", "intbrace"};
    Rate agility{root, "agileratebefore", "agilerateafter", "agileadd", "agilebrace"};
    Rate strength{root, "powerratebefore", "powerrateafter", "poweradd", "powerbrace"};
    Rate health{root, "damageratebefore_Copy", "damagerateafter_Copy", "damageadd_Copy", "hpbrace"};
};
