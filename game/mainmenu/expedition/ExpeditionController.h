#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ExpeditionClaimView;
class ExpeditionProgressView;
class ExpeditionTransferView;

/// Sends an expedition off, shows how far it is, and collects what it brings; always as the saved game has it.
class ExpeditionController : public Component {
  ENGINE_CLASS(ExpeditionController, Component)

 public:
  void Activate(Callback<void()> onBack);
  void Claim();
  /// Not while a find waits to be collected.
  void ButtonBack();
  /// For tutorials.
  void SetControlActive(bool isActive);

 private:
  void OnUpdate() override;
  void ShowState();
  void DeactivateAll();

  Ref<ExpeditionTransferView> _transferView;
  Ref<ExpeditionProgressView> _progressView;
  Ref<ExpeditionClaimView> _claimView;

  Callback<void()> _onBack;
};

}  // namespace gearlock
