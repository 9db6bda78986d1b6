#pragma once

#include "Classes/UI/Screen.h"

// Name and password of the game's own accounts. Both are remembered for the next start: the name with the settings,
// the password with the secrets.
class AccountUI : public Screen<AccountUI> {
 public:
    void open();               // shown, and ready for typing when something is missing
    void logInAsRemembered();  // in a moment; nothing while a field is empty
    void askAgain();           // after a refusal: the password is open for typing
    void forget();             // empties the fields and what was stored
    std::string getUserName() const { return name->getString(); }

    void initFields() override;

 private:
    void recall();
    void logIn();
    void send(Str user, Str secret);
    void typeIntoEmptyField();

    Child<TextField> name{this, "imgBg/imgName/txtName"};
    Child<TextField> password{this, "imgBg/imgPwd/txtPwd"};
    Child<Button> login{this, "imgBg/btnLogin"};
};
