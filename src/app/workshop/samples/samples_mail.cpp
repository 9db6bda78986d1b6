#include "Classes/UI/MainScene/Mail/MailInfoUI.h"
#include "Classes/UI/MainScene/Mail/MailItemUI.h"
#include "Classes/UI/MainScene/Mail/WarningOverflowUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/mail/AccountMail.h"
#include "app/workshop/samples/samples.h"

namespace {

// The sample account's, from the newest.
uint64_t sampleMail(size_t index) { return account().mail().getGameMailList(qd::GameMail::systemMail).at(index); }

template <class S, size_t index>
void showWithMail() {
    showFilled<S>([](S& screen) { screen.setData(sampleMail(index)); });
}

}  // namespace

Samples mailSamples() {
    return {
        {"MailInfoUI", showWithMail<MailInfoUI, 0>},
        {"MailInfoUI.plain", showWithMail<MailInfoUI, 1>},
        {"MailItemUI",
         [] { place<MailItemUI>([](auto& row) { row.setData(account().mail().getGameMail(sampleMail(0))); }); }},
        {"WarningOverflowUI", showWithMail<WarningOverflowUI, 0>},
    };
}
