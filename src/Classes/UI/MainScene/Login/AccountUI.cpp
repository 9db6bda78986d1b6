#include "Classes/UI/MainScene/Login/AccountUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "base/names.h"
#include "core/text.h"
#include "net/NetHandler.h"
#include "net/ServerManager.h"

namespace {

constexpr const char* nameKey = "userName";
const Color4 textColour{50, 50, 50, 200};
const Color4 hintColour{191, 191, 191, 100};
constexpr int mostLetters = 64;

std::string secretOf(Str user) { return "password of " + user; }

std::string spellingOf(Str user) { return "spelling of " + foldName(user); }

// However the name is spelled this time.
std::string rememberedPassword(Str user) {
    const std::string own = Secrets::get().read(secretOf(user));
    return own.empty() ? Secrets::get().read(secretOf(Settings::get().getString(spellingOf(user)))) : own;
}

// False when it can't be written.
bool rememberPassword(Str user, Str secret) {
    return Secrets::get().read(secretOf(user)) == secret || Secrets::get().store(secretOf(user), secret);
}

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
        if (what == TextField::inserted || what == TextField::deleted) onNameTyped();
        if (what == TextField::tabbed) password->setTyping(true);
    });
    password->setEditorListener([this](Widget*, int what) {
        if (what == TextField::inserted || what == TextField::deleted) onPasswordTyped();
        if (what == TextField::tabbed) name->setTyping(true);
    });
    tap(login, 0.85f, [this] { logIn(); });
    recall();
}

void AccountUI::recall() {
    const std::string user = Settings::get().getString(nameKey);
    name->setString(user);
    fillIn(rememberedPassword(user));
}

void AccountUI::remember(Str user) {
    const std::string secret = password->getString();
    if (user.empty() || secret.empty()) return;  // of a platform that logs in by itself
    name->setString(user);
    Settings::get().set(nameKey, user);
    Settings::get().set(spellingOf(user), user);
    Settings::get().flush();
    rememberPassword(user, secret);
}

void AccountUI::forgetName() {
    name->setString("");
    fillIn("");
    Settings::get().set(nameKey, "");
    Settings::get().flush();
}

void AccountUI::forgetPlayer(Str user) {
    Secrets::get().remove(secretOf(user));
    Settings::get().removeKey(spellingOf(user));
    Settings::get().flush();
}

void AccountUI::fillIn(Str secret) {
    password->setString(secret);
    filledIn = secret;
}

void AccountUI::onNameTyped() {
    if (password->getString() == filledIn) fillIn(rememberedPassword(name->getString()));
}

// What was filled in gives way to the first letter as a whole: nobody sees what it would be added to.
void AccountUI::onPasswordTyped() {
    const std::string filled = std::exchange(filledIn, "");
    if (filled.empty()) return;
    const std::string typed = password->getString();
    password->setString(typed.starts_with(filled) ? typed.substr(filled.size()) : "");
}

void AccountUI::open() {
    setVisible(true);
    advice->setString(getUIString("UI_ACCOUNT_NEW"));
    typeIntoEmptyField();
}

void AccountUI::askAgain() {
    if (!isVisible()) return;
    advice->setString(getUIString("UI_ACCOUNT_REFUSED"));
    password->setTyping(true);
}

void AccountUI::typeIntoEmptyField() {
    if (name->getString().empty()) return name->setTyping(true);
    if (password->getString().empty()) password->setTyping(true);
}

void AccountUI::logIn() {
    const std::string user = trimmed(name);
    const std::string secret = trimmed(password);
    if (user.empty() || secret.empty()) {
        SystemMessageUI::showText(
            getUIString(user.empty() ? "UI_ACCOUNT_NAME_MISSING" : "UI_ACCOUNT_PASSWORD_MISSING"));
        return typeIntoEmptyField();
    }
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
