/*
 * Declares the draft of modifiers and the model that presents one of them on a card. The
 * controller overrides the steps that draw, show and add, while the base class keeps the course of
 * the draft.
 */
#pragma once
#include "game/rewards/drafting/DraftingController.h"
#include "game/rewards/drafting/DraftingView.h"

namespace gearlock {

class ModifierData;

class ModifierDraftingModel : public DraftingItemModel {
 public:
  explicit ModifierDraftingModel(const std::string& modifierId);

  std::string ID() const override;
  std::string Name() const override;
  std::string Description() const override;
  std::string ImageID() const override;
  Color DraftColor() const override;
  int Tier() const override;

  // Looked up once from the id and fixed from then on. The getters use it unchecked, so the id has
  // to belong to a modifier.
  const Ref<gearlock::ModifierData> ModifierData;
};

/// Offers relics or machines, each at most once. A tier's chance is shared among its modifiers.
class ModifierDraftingController : public DraftingController {
  ENGINE_CLASS(ModifierDraftingController, DraftingController)

 public:
  List<std::string> PickCandidates(int count, const List<std::string>& options, int section) const override;
  void ShowResultPopup(GainInfoController& gains, Callback<void()> onFinished) const override;

 private:
  void InitView(DraftingView& card, const std::string& id) override;
  void AddSelected() override;
};

}  // namespace gearlock
