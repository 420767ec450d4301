#pragma once
#include "game/core/Core.h"

namespace engine {
class InputModule;
}

namespace gearlock {

class InputController;
class PlayerDataVariable;
enum class InputButtons : int;

/// The players who have joined on this device.
class PlayerDataSet : public DataAsset {
  ENGINE_CLASS(PlayerDataSet, DataAsset)

 public:
  List<Ref<PlayerDataVariable>> items;
  // After every Add and Remove, also one that changed nothing.
  Chain<void(Ref<PlayerDataVariable>)> OnPlayerJoin, OnPlayerQuit;
  Chain<void(const std::string& eventID, const List<Ref<PlayerDataVariable>>& players)> VibrateRequest;

  void Add(Ref<PlayerDataVariable> player);
  void Remove(Ref<PlayerDataVariable> player);
  /// Everybody quits, the last to join first.
  void Clean();

  int ActivePlayerCount() const { return items.Count(); }
  bool IsExist(int id) const;
  /// The one who plays on this device in a session: the lowest number. A room adds the other peers' players too, in
  /// the order of their cards.
  Ref<PlayerDataVariable> FirstLocalPlayer() const;

  // Only the first player counts where the screens listen to one player alone, and nobody while a controller is
  // missing or a cutscene has the controls.
  bool IsAnyButtonDown(InputButtons button);
  bool IsAnyButtonDown(int actionID);
  /// The same for whoever acts on it: nobody else gets the press.
  bool TakePress(InputButtons button);
  bool IsAnyButtonPressed(InputButtons button);
  /// Whether somebody's axis lies between range.x and range.y, both included.
  bool GetAxisValue(InputButtons button, const Vector2& range);
  bool GetAxisValue(int actionID, const Vector2& range);
  /// Whether the answer is yes for somebody.
  bool AskPlayers(const std::function<bool(const InputController&)>& question);

  void Vibrate(const std::string& eventID) { VibrateRequest(eventID, items); }

 private:
  Ref<InputModule> _inputModule;
};

}  // namespace gearlock
