#include "Classes/UI/MainScene/Chat/BarrageUI.h"

#include <algorithm>
#include <numeric>

#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/chat/events.h"
#include "core/random.h"

namespace {

constexpr int outlineWidth = 2;

}  // namespace

void BarrageUI::initFields() {
    tap(closeButton, [this] { close(); });
    tap(sendButton, [this] { sendMessage(); });
    tap(refreshButton, [this] { reloadCells(); });
    input->setAlignment(Align::left, AlignV::centre);
    input->setMaxLength(static_cast<int>(qd::barrageConfig()->length));
    const auto& colors = qd::barrageConfig()->colors;
    for (int cell = 0; cell < cells; ++cell) {
        tap(phraseCells[cell], [this, cell] { callbackCells(cell); });
        tap(colorCells[cell], [this, cell] { callbackColorCells(cell); });
        const bool isThere = std::cmp_less(cell, colors.size());
        colorCells[cell]->setEnabled(isThere);
        colorDots[cell]->setVisible(isThere);
        if (isThere) colorDots[cell]->setColor(getColorFromInt(colors[cell].first));
    }
    reloadCells();
    callbackColorCells(0);
    on(qd::ev::sendBarrageError, [this](int& code) {
        if (code != 0) return;
        if (accepted) accepted();
        close();
    });
}

void BarrageUI::reloadCells() {
    const auto& phrases = qd::barrageConfig()->contents;
    std::vector<int> candidates(phrases.size());
    std::iota(candidates.begin(), candidates.end(), 0);
    std::erase_if(candidates, [this](int phrase) { return std::ranges::count(shown, phrase) != 0; });
    shown.clear();
    for (int cell = 0; cell < cells; ++cell) {
        phraseCells[cell]->setEnabled(!candidates.empty());
        phraseTexts[cell]->setString("");
        if (candidates.empty()) continue;
        const auto drawn = candidates.begin() + qd::random_between(0, static_cast<int>(candidates.size()) - 1);
        const qd::BarrageContent& phrase = phrases[shown.emplace_back(*drawn)];
        candidates.erase(drawn);
        phraseTexts[cell]->setString(phrase.content);
        phraseTexts[cell]->setTextColor(getColorFromInt(phrase.color));
        phraseTexts[cell]->setOutline(getColorFromInt(phrase.colorSide), outlineWidth);
    }
}

void BarrageUI::callbackCells(int cell) {
    if (std::cmp_greater_equal(cell, shown.size())) return;
    const qd::BarrageContent& phrase = qd::barrageConfig()->contents[shown[cell]];
    input->setString(phrase.content);
    input->setTextColor(getColorFromInt(phrase.color));
}

void BarrageUI::callbackColorCells(int cell) {
    const auto& colors = qd::barrageConfig()->colors;
    if (std::cmp_less(cell, colors.size())) input->setTextColor(getColorFromInt(colors[cell].first));
}

void BarrageUI::sendMessage() {
    const Color4 color = input->getTextColor();
    if (!input->getString().empty())
        net().barrageSend(input->getString(), getIntFromColor({color.r, color.g, color.b}));
}

Color3 BarrageUI::getColorFromInt(int rgb) { return ::getColorFromInt(rgb); }

int BarrageUI::getIntFromColor(Color3 color) { return color.r << 16 | color.g << 8 | color.b; }
