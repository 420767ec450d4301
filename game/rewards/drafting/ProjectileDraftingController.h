#pragma once
#include "game/rewards/drafting/DraftingController.h"
#include "game/rewards/drafting/DraftingView.h"

namespace gearlock {

class ItemResourceData;

class ProjectileDraftingModel : public DraftingItemModel {
 public:
  explicit ProjectileDraftingModel(const std::string& projectileId);

  std::string ID() const override;
  std::string Name() const override;
  std::string Description() const override;
  std::string ImageID() const override;
  Color DraftColor() const override;
  int Tier() const override;

  const Ref<ItemResourceData> ProjectileData;
};

/// A card with a projectile's numbers.
class ProjectileDraftingView : public DraftingView {
  ENGINE_CLASS(ProjectileDraftingView, DraftingView)

 public:
  Ref<ItemResourceData> Projectile() const;
  void Invalidate() override;

 private:
  Ref<Image> _backgroundBanner;  // in the colour of its element
  Ref<Label> _textSTR, _textDUR, _textSPD;
};

/// Offers projectiles, one form of each. When there are too few, one is offered twice.
class ProjectileDraftingController : public DraftingController {
  ENGINE_CLASS(ProjectileDraftingController, DraftingController)

 public:
  ProjectileDraftingController() { _deadZone = 0.7f; }
  void ShowResultPopup(GainInfoController& gains, Callback<void()> onFinished) const override;

 private:
  void CleanOptions(List<std::string>& options) const override;
  List<std::string> PickCandidates(int count, const List<std::string>& options, int section) const override;
  void InitView(DraftingView& card, const std::string& id) override;
  void AddSelected() override;
};

/// For development, beside a projectile draft: picks two of the drafted-projectile list.
class DraftingTester : public Component {
  ENGINE_CLASS(DraftingTester, Component)

 public:
  void TestOpen();
};

}  // namespace gearlock
