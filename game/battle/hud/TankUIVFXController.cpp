#include "engine/audio/AudioTriggers.h"
#include "engine/render/ParticleSystem.h"
#include "game/battle/view/TankEffectView.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

/// Shows a tank gaining armour, and losing the last of it.
class TankUIVFXController : public Component {
  ENGINE_CLASS(TankUIVFXController, Component)

 public:
  void ArmorGain() { Play(_shieldGainParticle, "Prefab_VFX_ShieldApply"); }
  void ArmorBreak(bool active) {
    if (active) Play(_shieldBreakParticle, "Prefab_VFX_ShieldBreak");
  }
  void CheckArmor() {
    if (_tankCurrentArmor && _tankCurrentArmor->Value() > 0) ArmorGain();
  }

 private:
  // The variable reaches every peer, whoever wrote it.
  void OnEnabled() override {
    if (!_tankCurrentArmor) return;
    _armor = _tankCurrentArmor->Value();
    WhileEnabled(_tankCurrentArmor->OnValueChange(), {this, &Self::OnArmorChanged});
  }

  void OnArmorChanged() {
    const int before = std::exchange(_armor, _tankCurrentArmor->Value());
    if (_armor > before) ArmorGain();
    ArmorBreak(before > 0 && _armor <= 0);
  }

  void Play(Ref<ParticleSystem>& particles, const std::string& effect) {
    if (!particles)
      particles = Copy(TankEffectView::LoadEffect(effect), {.parent = &GetObject()})->Find<ParticleSystem>();
    particles->Play();
    if (const auto sound = particles->Find<PlayAudioTrigger>()) sound->Play();
  }

  Ref<IntVariable> _tankCurrentArmor;

  Ref<ParticleSystem> _shieldGainParticle, _shieldBreakParticle;
  int _armor = 0;
};

DESCRIBE(TankUIVFXController) {
  FIELDS(_tankCurrentArmor);
  OPERATIONS(ArmorGain, ArmorBreak, CheckArmor);
}

}  // namespace gearlock
