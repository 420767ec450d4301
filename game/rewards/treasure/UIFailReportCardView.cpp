/*
 * Writes the bill for a lost run and swings its card in and out. Init only fills in the texts;
 * Show and ApplyCost do the moving.
 */
#include "game/rewards/treasure/UIFailReportCardView.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

constexpr float kMoveSeconds = 0.3f;

DESCRIBE(UIFailReportCardView) {
  FIELDS(textItems, textCosts, textTotalCost, tankRepairCost);
  REQUIRED(textItems, textCosts, textTotalCost);
  OPERATIONS(Init, Show, ApplyCost);
}

// With a repair cost of 500 and a total of 300 the balance is 200: a bonus, and the total reads
// -300. A balance of 0 is still titled as a fee, but coloured like a bonus.
void UIFailReportCardView::Init(int totalCost) {
  const int balance = tankRepairCost - totalCost;
  textItems->SetText(GameTextManager::GetText(balance < 1 ? "bill-fee" : "bill-bonus"));
  textCosts->SetText(
      FormatPattern(balance < 0 ? "-{0}\n{1}" : "-{0}\n<color=#050505>{1}</color>", tankRepairCost, balance));
  textTotalCost->SetNumber(-totalCost);
}

void UIFailReportCardView::Show(bool isVisible) {
  const Vector3 tilted{0, 0, -30};
  SceneObject& card = GetObject();
  Tween::KillAllOf(&card);
  // Each direction starts from the other's end pose, wherever the card was. Hiding switches the
  // object off only after shrinking, or the movement wouldn't be seen.
  card.SetLocalScale(isVisible ? Vector3() : Vector3::One());
  card.SetLocalEulerAngles(isVisible ? tilted : Vector3());
  if (isVisible) SetActive(true);
  Tween::LocalRotation(this, isVisible ? Vector3() : tilted, kMoveSeconds);
  Tween::Scale(this, isVisible ? 1.0f : 0.0f, kMoveSeconds).OnEnd({this, [this, isVisible] { SetActive(isVisible); }});
}

void UIFailReportCardView::ApplyCost() { Tween::Scale(textTotalCost, 1, kMoveSeconds).SetFrom(Vector3(1.2f, 1.2f, 1)); }

}  // namespace gearlock
