/*
 * Shows the dialogs and small widgets that other screens share, such as notices, prompts, stars
 * and talk. Most texts are written out here, so little else has to be prepared. The remarks are
 * the exception: they are read from the guide template, and each one becomes a sheet on a grid.
 */
#include <rapidjson/document.h>

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/DisconnectUI.h"
#include "Classes/UI/Dialog/NoticeUI.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/Widget/AccountInfoUI.h"
#include "Classes/UI/Widget/StarUI.h"
#include "Classes/UI/Widget/TalkConversation.h"
#include "Classes/Utils/UITools.h"
#include "app/workshop/samples/samples.h"
#include "guide/pieces/boxes.h"

namespace {

void showNotice() {
    NoticeUI::show(
        {{"Fog over the harbour",
          "Good evening, lamplighter!\n\nThe long quay stays closed until the fog lifts. Whoever brings three "
          "flasks of oil to the workshop gets a new wick for nothing.\n\nThe market opens an hour earlier."}});
}

void showPrompt() {
    // The callback is empty, so an answer to the prompt sets off nothing further.
    PromptUI::showWithCallback(
        "The lamp on the long quay has gone out. Wick can light it again, but the oil costs 200 gold.", [] {});
}

void showTalk() {
    auto* first = newWidget<TalkConversation>();
    // A long text and, below it, a very short one, so both lengths can be seen together. They are
    // also given different sides.
    first->setData("Wick",
                   "The lamp on the long quay has gone out, and the fog is coming in faster than I have ever seen it. "
                   "Will you walk with me? I know a short way over the roofs.",
                   "ui/partner/wick-head.png", TalkConversation::ownSide);
    placeAt(first, -480, 0);
    auto* second = newWidget<TalkConversation>();
    second->setData("Mara", "Lead on.", "ui/hero/mara-head.png", 1);
    placeAt(second, -480, -200);
}

// All that Bolt says beside his hand.
void showRemarks() {
    rapidjson::Document lessons;
    lessons.Parse(Files::get().readText("template/tpl_guide.json").c_str());
    int place = 0;
    // The converted value gets a name of its own because the loops go through references into it,
    // and it has to outlive them.
    const Value file = jsonValueToValue(lessons);
    for (const Value& subject : file.asList())
        for (const Value& block : subject["contents"].asList())
            for (const Value& step : block["contents"].asList()) {
                const Value& words = step["contentLogicParam"]["remindContent"];
                // Steps without a remark are skipped before the counter goes up, so they leave no
                // gaps in the grid.
                if (words.isNull()) continue;
                Node* sheet = GuideRemindUI::create(0, words.asText());
                sheet->setScale(0.45f);
                // Five sheets to a row, 190 apart, with the rows 54 apart going down. The sheet
                // with place 7 lands in column 2 of row 1, at x 10 and y 181. The division by 5 is
                // done on integers, and that gives the row.
                placeAt(sheet, -370.0f + 190.0f * static_cast<float>(place % 5),
                        235.0f - 54.0f * static_cast<float>(place / 5));
                ++place;
            }
}

}  // namespace

Samples widgetSamples() {
    return {
        {"AccountInfoUI", [] { place<AccountInfoUI>([](auto& card) { card.refreashData(2, "Brisk Wren", 32); }); }},
        {"DisconnectUI", [] { DisconnectUI::showUI(DisConnectType::noNetwork); }},
        {"DisconnectUI.noServer",
         [] {
             // A made-up long path that is put into the text, to show the dialog with a lengthy
             // message.
             const std::string home = "/home/somebody-with-a-long-name/.local/share/lanternport/";
             DisconnectUI::showUI(DisConnectType::noServer, format(getUIString("UI_HOME_FORBIDDEN"), {home}));
         }},
        {"GuideRemindUI", showRemarks},
        {"NoticeUI", showNotice},
        {"PromptUI", showPrompt},
        {"StarUI", [] { place<StarUI>([](StarUI& stars) { stars.setStar(3); }); }},
        {"SwitchUI", [] { place<SwitchUI>(); }},
        {"SystemMessageUI", [] { SystemMessageUI::showText("Not enough gold"); }, 0.5f},
        {"TalkConversation", showTalk},
    };
}
