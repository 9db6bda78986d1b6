#include "Classes/UI/MainScene/Login/AccountUI.h"

#include "core/text.h"
#include "net/NetHandler.h"
#include "net/ServerManager.h"

namespace {

constexpr const char* nameKey = "userName";
constexpr const char* passwordKey = "userPwd";
const Color4 textColour{50, 50, 50, 200};
const Color4 hintColour{191, 191, 191, 100};
constexpr int mostLetters = 64;

std::string trimmed(TextField* field) {
    std::string text = field->getString();
    field->setString(qd::trim(text));
    return text;
}

}  // namespace

void AccountUI::initFields() {
    for (TextField* field : {static_cast<TextField*>(name), static_cast<TextField*>(password)}) {
        field->setTextColor(textColour);
        field->setHint(field->getHint(), hintColour);
        field->setAlignment(Align::left, AlignV::centre);
        field->setMaxLength(mostLetters);
    }
    password->setPassword(true);
    name->setEditorListener([this](Widget*, int what) {
        if (what == TextField::entered || what == TextField::tabbed) password->setTyping(true);
    });
    password->setEditorListener([this](Widget*, int what) {
        if (what == TextField::entered) logIn();
        if (what == TextField::tabbed) name->setTyping(true);
    });
    tap(login, 0.85f, [this] { logIn(); });
    recall();
}

void AccountUI::recall() {
    Settings& settings = Settings::get();
    name->setString(settings.getString(nameKey));
    password->setString(Secrets::get().read(passwordKey));

    const std::string inTheClear = settings.getString(passwordKey);  // as older versions kept it
    if (inTheClear.empty()) return;
    password->setString(inTheClear);
    Secrets::get().store(passwordKey, inTheClear);
    settings.removeKey(passwordKey);
    settings.flush();
}

void AccountUI::forget() {
    name->setString("");
    password->setString("");
    Settings::get().set(nameKey, "");
    Settings::get().flush();
    Secrets::get().remove(passwordKey);
}

void AccountUI::open() {
    setVisible(true);
    typeIntoEmptyField();
}

void AccountUI::askAgain() {
    if (isVisible()) password->setTyping(true);
}

void AccountUI::typeIntoEmptyField() {
    if (name->getString().empty()) return name->setTyping(true);
    if (password->getString().empty()) password->setTyping(true);
}

void AccountUI::logIn() {
    const std::string user = trimmed(name);
    const std::string secret = trimmed(password);
    if (user.empty() || secret.empty()) return typeIntoEmptyField();
    Settings::get().set(nameKey, user);
    Settings::get().flush();
    Secrets::get().store(passwordKey, secret);
    send(user, secret);
}

void AccountUI::logInAsRemembered() {
    const std::string user = name->getString();
    const std::string secret = password->getString();
    if (user.empty() || secret.empty()) return;
    runAction(sequence(delay(0.1f), call([this, user, secret] { send(user, secret); })));
}

void AccountUI::send(Str user, Str secret) {
    name->setTyping(false);
    password->setTyping(false);
    ServerManager::destroyInstance();  // what a try that broke off has left
    net().platformLogin(user, secret);
    stopAllActions();  // a quick tap has overtaken the remembered login
}
