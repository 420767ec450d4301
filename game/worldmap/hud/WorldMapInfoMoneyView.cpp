#include "game/worldmap/hud/WorldMapInfoMoneyView.h"

#include "engine/data/ForeignNumber.h"
#include "engine/object/Describe.h"
#include "engine/tween/Ease.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"

namespace gearlock {

DESCRIBE(WorldMapInfoMoneyView) {
  FIELDS(_textMoney, _floatingTextMoney, _coinImage, _hideYPos, _moneyTextChangeDuration, _showAnimationDuration,
         _floatinTextYPosStart, _floatinTextYPosFinal);
  REQUIRED(_textMoney, _floatingTextMoney, _coinImage);
  OPERATIONS(SetVisibility);
}

void WorldMapInfoMoneyView::OnEnabled() {
  IntVariable& money = *MoneyRegulator::GetMoneyVariable();
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->RPC_SetWorldMapCoin(money.Value());
  if (const auto relay = WorldMapTankBehaviorRPC::OnClient()) money.SetValue(CutForeignNumber(relay->worldMapCoin));
  _count.Kill();
  _shownMoney = _money = money.Value();
  Redraw();
  WhileEnabled(money.OnValueChange(), {this, &Self::OnMoneyValueChanged});
}

void WorldMapInfoMoneyView::OnMoneyValueChanged() {
  IntVariable& money = *MoneyRegulator::GetMoneyVariable();
  const auto relayed = WorldMapTankBehaviorRPC::OnClient();
  const int hosts = relayed ? CutForeignNumber(relayed->worldMapCoin) : money.Value();
  if (hosts != money.Value()) return money.SetValue(hosts);
  if (money.Value() == _money) return;
  ShowGain(money.Value() - _money);
  _money = money.Value();
  _count.Kill();
  _count = Tween::To(this, &Self::_shownMoney, _money, _moneyTextChangeDuration).OnStep({this, &Self::Redraw});
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->RPC_SetWorldMapCoin(_money);
}

void WorldMapInfoMoneyView::Redraw() { _textMoney->SetNumber(_shownMoney); }

void WorldMapInfoMoneyView::ShowGain(int gain) {
  Tween::CompleteAllOf(_coinImage);
  Tween::Scale(_coinImage, 1.3f, 0.1f).SetEase(Ease::OutSine).SetLoops(2, Loop::BackAndForth);
  Tween::ShakeRotation(_coinImage, 0.2f, {0, 0, 30}, 50);

  _float.Kill();
  _floatingTextMoney->SetText(fmt::format("{:+}", gain));
  _floatingTextMoney->SetActive(true);
  _float =
      Tween::AnchoredPositionY(&_floatingTextMoney->GetRectangle(), _floatinTextYPosFinal, _moneyTextChangeDuration)
          .SetFrom(_floatinTextYPosStart)
          .OnEnd({this, [this] { _floatingTextMoney->SetActive(false); }});
}

void WorldMapInfoMoneyView::SetVisibility(bool isVisible) {
  if (isVisible) SetActive(true);
  _slide.Kill();
  _slide = Tween::AnchoredPositionY(Find<Rectangle>(), isVisible ? 0 : _hideYPos, _showAnimationDuration)
               .OnEnd({this, [this, isVisible] { SetActive(isVisible); }});
}

}  // namespace gearlock
