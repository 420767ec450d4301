#pragma once
#include "game/core/AssetPath.h"
#include "game/rewards/drafting/DraftingController.h"
#include "game/rewards/drafting/DraftingView.h"

namespace gearlock {

class ModifierData;
class StringsVariable;

class ModifierDraftingModel : public DraftingItemModel {
 public:
  explicit ModifierDraftingModel(const std::string& modifierId);

  std::string ID() const override;
  std::string Name() const override;
  std::string Description() const override;
  std::string ImageID() const override;
  Color DraftColor() const override;
  int Tier() const override;

  const Ref<gearlock::ModifierData> ModifierData;
};

/// Offers relics or machines, each at most once. A tier's chance is shared among its modifiers. What was on offer
/// lately comes again only when nothing else is left.
class ModifierDraftingController : public DraftingController {
  ENGINE_CLASS(ModifierDraftingController, DraftingController)

 public:
  List<std::string> PickCandidates(int count, const List<std::string>& options, int section) const override;
  void ShowResultPopup(GainInfoController& gains, Callback<void()> onFinished) const override;

 private:
  void InitView(DraftingView& card, const std::string& id) override;
  void AddSelected() override;
  void OnTaken(const DraftingView& card) override;
  static List<std::string> Draw(int count, const List<std::string>& options, int section);
  ASSET(StringsVariable, OfferedModifiers, "Variable/Gamestate/Variable_State_PlaytroughOfferedModifiers");
};

}  // namespace gearlock
