#pragma once

#include "Classes/UI/MainScene/Payment/RechargeCell.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "proto/payment_messages.h"

// What the player's VIP level is and how far the next one. Below: what each level allows, or what can be bought.
class VipPanelUI : public Screen<VipPanelUI> {
 public:
    enum Mode { privileges = 1, recharge };

    void setMode(Mode wanted) { mode = wanted; }
    void setShownLevel(int level) { shownLevel = std::max(1, level); }
    void explainMSG(const qd::MessageGetPayGoodsList* reply);  // takes over what is on offer, and the purse
    void refreashData();

    static bool sortPayGoodsServerData(const qd::PayGoodsServerData& a, const qd::PayGoodsServerData& b) {
        return a.index < b.index;
    }

    void initFields() override;
    void refresh() override { refreashData(); }

 private:
    void setVipLevel(int level);
    void setVipExp(int64_t points, int64_t needed);
    void setDesc(int64_t missing);
    void showMode();
    void switchMode();

    void initPageView();
    void refreashPageView(int page);
    void turnPage(int by);

    void handleRechargePanel();
    void makeMonthCardInfo(RechargeCell&, const qd::PayGoodsServerData&);
    void makeNormalCardInfo(RechargeCell&, const qd::PayGoodsServerData&);
    int missingFor(const qd::PayGoodsServerData& offer) const { return int(offer.price) - crowns; }
    void buy(size_t index);

    Child<Widget> backdrop{this, "backdrop"};
    Popup body{this, "bg", 0.5f};
    Child<Button> closeButton{this, "bg/btnClose"};
    Child<Button> modeButton{this, "bg/btnRecharge"};
    Child<Node> saleCaption{modeButton, "txt_sale"};
    Child<Node> vipCaption{modeButton, "txt_vip"};

    // The head.
    Child<Node> levelHolder{this, "bg/vip"};
    Child<LoadingBar> pointsBar{this, "bg/loadingBarBg/loadingBar"};
    Child<Node> pointsHolder{this, "bg/loadingBarBg/points"};
    Child<Node> missingLine{this, "bg/missing"};
    Child<Text> missingText{missingLine, "desc2"};
    Child<Node> currency{missingLine, "img1"};
    Child<Node> nextText{missingLine, "desc3"};
    Child<Node> nextHolder{missingLine, "desc4"};
    NumericLabel* levelLabel = nullptr;
    NumericLabel* nextLabel = nullptr;
    NumericLabel* pointsLabel = nullptr;

    // What the levels allow.
    struct Neighbour {
        Neighbour(KLWidget* screen, Str side, Str buttonName)
            : holder(screen, "bg/panelVip/" + side), caption(holder, "vip"), button(holder, buttonName) {}
        Child<Node> holder;
        Child<Text> caption;
        Child<Button> button;
    };
    Child<Node> vipPanel{this, "bg/panelVip"};
    Neighbour left{this, "left", "btnLeft"};
    Neighbour right{this, "right", "btnRight"};
    Child<Text> shownCaption{vipPanel, "currVip"};
    Child<PageView> pages{vipPanel, "pageView"};

    // What can be bought.
    Child<Node> salePanel{this, "bg/vipSalePanel"};
    Child<Text> playMoneyNote{salePanel, "playMoney"};
    Rows<RechargeRow, std::vector<int>> offers{this, "bg/vipSalePanel/offers", {740, 110}};

    Mode mode = privileges;
    int shownLevel = 1;
    std::vector<qd::PayGoodsServerData> goods;
    int crowns = 0, crownsADay = 0;
};
