#pragma once
#include "game/scenes/pause/PauseDetailModel.h"

namespace gearlock {

class PauseDetailItemView;
class PauseItemView;
enum class ModifierType : int;

/// The icons of the run's projectiles or relics. On a client it shows the icons that the host's list sends.
class PauseListItemController : public Component {
  ENGINE_CLASS(PauseListItemController, Component)

 public:
  using Entries = List<Shared<PauseDetailModel>>;

  EPauseItemCategory Category() const { return _category; }

  void ShowItems();
  void ShowMod(Ref<ModifierData>) { ShowItems(); }
  Entries GetItemByCategory() const;
  static Entries GetRelicItem(ModifierType type);
  void AddItem(Shared<PauseDetailModel> entry);
  /// The first of that name.
  void RemoveItem(const PauseDetailModel& entry);

  // On a client: what the host's list of a category has shown or lost.
  static void ReceiveItem(const std::string& categoryWord, const std::string& iconName, bool clear);
  static void ReceiveRemoval(const std::string& categoryWord, const std::string& iconName);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void ProjectileAdded(Ref<ItemResourceData> projectile);
  void ProjectileRemoved(Ref<ItemResourceData> projectile);
  void ProjectileUpgraded(Ref<ItemResourceData> result);
  void ModAdded(Ref<ModifierData> modifier);
  void ModRemoved(Ref<ModifierData> modifier);

  static List<Ref<PauseListItemController>> Receivers(const std::string& categoryWord);
  void SetGeneratedItemFromRPC(const std::string& iconName, bool clear);
  void SetRemoveItemFromRPC(const std::string& iconName);
  Ref<SceneObject> Container() const;
  Ref<PauseItemView> NewItemView() const;
  Ref<PauseItemView> ShowEntry(int index);
  void ClearNetworkItems();
  std::string CategoryWord() const { return _category == EPauseItemCategory::Projectile ? "projectile" : "mod"; }
  Routine SendToRPCItemData(std::string iconName, bool clear);
  Routine SendToRPCRemoveItemData(std::string iconName);

  Ref<PauseItemView> _template;  // its parent holds the list
  EPauseItemCategory _category = EPauseItemCategory::Projectile;
  bool _reverseDetailView = false;  // cards open to the left

  Entries shownItems;
  List<Ref<PauseItemView>> _instantatiatedItems;  // the view of each entry, then the spare ones
  List<Ref<PauseItemView>> NetworkItems;
  Ref<PauseDetailItemView> _detailView;
};

}  // namespace gearlock
