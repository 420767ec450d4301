#pragma once
#include "game/mainmenu/research/ResearchItemModel.h"

namespace gearlock {

class ResearchFrontView;
class ResearchMainView;
class ResearchModel;

/// The research station, where stocked money unlocks things for good.
class ResearchController : public Component {
  ENGINE_CLASS(ResearchController, Component)

 public:
  void Open(Callback<void()> onClose);
  void UpdateFrontShopCount();

  void OpenBullet() { OpenList(ResearchCategory::Projectile, "research-header-Projectiles"); }
  void OpenGadget() { OpenList(ResearchCategory::Machine, ""); }
  void OpenMod() { OpenList(ResearchCategory::Mod, "research-header-Mod"); }
  void OpenEngineShop() { OpenList(ResearchCategory::EnginePart, ""); }
  void OpenExpedition();

  // For tutorials; they do nothing before the station has been open.
  void SetActiveBack(bool isActive);
  void SetActiveListBack(bool isActive);
  void SetActiveListControl(bool isActive);
  void SelectFirstButton();
  void SelectListFirstButton();

 private:
  void OnStart() override;
  void StartTimers();
  void OpenList(ResearchCategory category, const std::string& headerId);

  Ref<ResearchMainView> _template;
  Ref<ResearchFrontView> _frontView;

  Ref<ResearchMainView> _mainView;
  Shared<ResearchModel> _model;
};

}  // namespace gearlock
