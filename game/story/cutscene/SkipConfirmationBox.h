#pragma once
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/widgets/AskedPlayer.h"

namespace engine {
class Button;
class Image;
}  // namespace engine

namespace gearlock {

struct SkipReturnValue : Record {
  bool isSkipped = false;
  bool isPending = false;
};

/// Asks whether to skip the cutscene, which is what somebody has just pressed for. It works while time stands still.
class SkipConfirmationBox : public Component {
  ENGINE_CLASS(SkipConfirmationBox, Component)

 public:
  /// To be run by the caller: the box's own object is hidden before the routine ends.
  Routine SkipConfirmation(Shared<SkipReturnValue> answer);
  void SetQuestion(const std::string& textId) { _question->SetText(textId); }
  /// Takes the question back without an answer.
  void Hide();

 private:
  void OnWake() override;
  void Skip();
  void Answer(bool isYes);
  void Animate(const Vector3& scale, float faderAlpha);

  Ref<GameTextLektReplacer> _question;
  Ref<Button> yesBtn, noBtn;
  Ref<Image> skipFader;

  Shared<SkipReturnValue> _answer;
  AskedPlayer _asked;
  bool _isUnfolded = false;  // a press before that was for the scene
};

}  // namespace gearlock
