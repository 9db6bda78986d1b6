#pragma once

#include "Classes/UI/Screen.h"

// Name and password of the game's own accounts. The last name is remembered with the settings, the password of each
// name with the secrets: it comes back when the name is typed.
class AccountUI : public Screen<AccountUI> {
 public:
    void open();                  // shown, and ready for typing when something is missing
    void logInAsRemembered();     // in a moment; nothing while a field is empty
    void askAgain();              // after a refusal: the password is open for typing, and who has lost it is advised
    void remember(Str user);      // who was let in, as the platform spells it
    void forgetName();            // empties the fields, and the next start logs nobody in
    void forgetPlayer(Str user);  // name and password
    std::string getUserName() const { return name->getString(); }

    void initFields() override;

 private:
    void recall();
    void fillIn(Str secret);
    void onNameTyped();
    void onPasswordTyped();
    void logIn();
    void send(Str user, Str secret);
    void typeIntoEmptyField();

    Child<TextField> name{this, "imgBg/imgName/txtName"};
    Child<TextField> password{this, "imgBg/imgPwd/txtPwd"};
    Child<Text> advice{this, "imgBg/txtAdvice"};
    Child<Button> login{this, "imgBg/btnLogin"};
    std::string filledIn;  // the password that nobody has typed
};
