#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
class Image;
}  // namespace engine

namespace gearlock {

struct SkipReturnValue : Record {
  bool isSkipped = false;
  bool isPending = false;
};

/// Asks whether to skip the cutscene. It works while time stands still.
class SkipConfirmationBox : public Component {
  ENGINE_CLASS(SkipConfirmationBox, Component)

 public:
  /// To be run by the caller: the box's own object is hidden before the routine ends.
  Routine SkipConfirmation(Shared<SkipReturnValue> answer);
  /// Takes the question back without an answer.
  void Hide();

 private:
  void OnWake() override;
  void Answer(bool isYes);
  void Animate(const Vector3& scale, float faderAlpha);

  Ref<Button> yesBtn, noBtn;
  Ref<Image> skipFader;

  Shared<SkipReturnValue> _answer;
};

}  // namespace gearlock
