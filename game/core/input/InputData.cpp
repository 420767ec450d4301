#include "game/core/input/InputData.h"

namespace gearlock {

DESCRIBE(InputData) {
  FIELDS(Horizontal, Vertical, Attack, Grab, Throw, RotateLeft, ShowProjectileInfo, Ping, PreviousTutorial,
         NextTutorial, Pause, UIHorizontal, UIVertical, UISubmit, UICancel, UIJumpPrevious, UIJumpNext, ZoomInOut,
         BuyMod);
}

int InputData::GetInputIntByEnum(InputButtons button) const {
  // clang-format off
  switch (button) {
    case InputButtons::Horizontal:         return Horizontal;
    case InputButtons::Vertical:           return Vertical;
    case InputButtons::Attack:             return Attack;
    case InputButtons::Action:             return Grab;
    case InputButtons::Throw:              return Throw;
    case InputButtons::RotateLeft:         return RotateLeft;
    case InputButtons::ShowProjectileInfo: return ShowProjectileInfo;
    case InputButtons::PreviousTutorial:   return PreviousTutorial;
    case InputButtons::NextTutorial:       return NextTutorial;
    case InputButtons::Ping:               return Ping;
    case InputButtons::UIHorizontal:       return UIHorizontal;
    case InputButtons::UIVertical:         return UIVertical;
    case InputButtons::UISubmit:           return UISubmit;
    case InputButtons::UICancel:           return UICancel;
    case InputButtons::Pause:              return Pause;
    case InputButtons::UIJumpPrevious:     return UIJumpPrevious;
    case InputButtons::UIJumpNext:         return UIJumpNext;
    case InputButtons::ZoomInOut:          return ZoomInOut;
    case InputButtons::BuyMod:             return BuyMod;
    default:                               return -1;
  }
  // clang-format on
}

std::string InputData::GetMixerButtonName(InputButtons button) {
  switch (button) {
    case InputButtons::Horizontal:
    case InputButtons::Vertical:
    case InputButtons::Attack:
    case InputButtons::Action:
    case InputButtons::Throw:
      return std::string(NameOf(button));
    case InputButtons::RotateRight:
      return "RotateCounterClockwise";
    case InputButtons::RotateLeft:
      return "RotateClockwise";
    default:
      return "";
  }
}

}  // namespace gearlock
