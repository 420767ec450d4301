/*
 * Declares the common face of everything the research station can offer, and its three kinds.
 * Callers get a model from Create and use only the base class; the subclasses supply data and the
 * protected hooks that Buy, Buyer and Unlocked call. A model shares its saved entry with the shop
 * list rather than copying it, so changes to the entry show through at once.
 */
#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/data/definitions/EngineDatabase.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankVariable.h"

namespace gearlock {

class ItemResourceData;
class ModifierData;
class SaveGameStringsVariable;
class ShopItem;

// Offers are drawn separately for each of these. None of the models below reports TankPart.
ENGINE_ENUM(ResearchCategory, Projectile, Machine, Mod, TankPart, EnginePart);

/// One entry of the saved shop list.
class ResearchItemModel : public IBaseModel {
 public:
  /// None for an entry that names nothing that can be researched.
  static Shared<ResearchItemModel> Create(const Shared<ShopItem>& savedItem);

  bool Seen() const;
  /// The runs for which it stays on display.
  int Timer() const;
  // Looked up in the unlock list at each call, so it turns true on this same object right after
  // Buy.
  bool Unlocked() const;

  virtual ResearchCategory Category() const = 0;
  virtual int Price() const = 0;
  // The defaults for tier, chance and duration serve kinds without such data; engines use all
  // three.
  virtual int GetTier() const { return 0; }
  virtual float GetDisplayChance() const { return 0; }
  virtual int GetDisplayDuration() const { return 0; }
  virtual std::string GetName() const = 0;
  virtual std::string GetDescription() const = 0;
  virtual std::string GetIconID() const = 0;
  /// The merchant who will sell it, if the players have met one.
  Ref<NPCData> Buyer() const;
  // Empty when no buyer is known. Engines override it, because they have no buyer among the
  // merchants.
  virtual std::string GetBuyerImageID() const;
  virtual std::string AfterBuyText() const = 0;
  /// Its card.
  virtual Ref<SceneObject> GetPrefab() const = 0;

  // Starts the display time if none is running, and clears it once the item is unlocked.
  void SetTimer();
  // Only the first call has an effect; later ones raise nothing.
  void SetSeen();
  /// Nothing happens when it is unlocked already or costs more than is stocked.
  void Buy();

  // Each runs after the save has been changed and before the matching game-wide event.
  Chain<void()> OnSeen, OnUnlocked;

 protected:
  // The entry must not be null, since ID, Seen and Timer read through it unchecked.
  explicit ResearchItemModel(Shared<ShopItem> savedItem) : _savedItem(std::move(savedItem)) {}
  const std::string& ID() const;
  // Decides where Buy records the purchase and where Unlocked looks, so both always use the same
  // list.
  virtual Ref<SaveGameStringsVariable> UnlockList() const = 0;
  // Stays false for a kind that no merchant sells, which makes Buyer() return nothing.
  virtual bool IsSoldBy(const NPCData& merchant) const { return false; }
  // The last step of Buy; money, unlock and count are settled by then.
  virtual void TriggerBuyEvent() = 0;

 private:
  Shared<ShopItem> _savedItem;
};

class ResearchProjectileModel : public ResearchItemModel {
 public:
  ResearchProjectileModel(Shared<ShopItem> savedItem, Ref<ItemResourceData> data)
      : ResearchItemModel(savedItem), Data(data) {}

  ResearchCategory Category() const override { return ResearchCategory::Projectile; }
  int Price() const override;
  int GetTier() const override;
  float GetDisplayChance() const override;
  int GetDisplayDuration() const override;
  std::string GetName() const override;
  std::string GetDescription() const override;
  std::string GetIconID() const override;
  std::string AfterBuyText() const override;
  Ref<SceneObject> GetPrefab() const override;

  const Ref<ItemResourceData> Data;

 private:
  Ref<SaveGameStringsVariable> UnlockList() const override;
  bool IsSoldBy(const NPCData& merchant) const override;
  void TriggerBuyEvent() override;
};

/// A mod or a machine.
class ResearchRelicModel : public ResearchItemModel {
 public:
  ResearchRelicModel(Shared<ShopItem> savedItem, Ref<ModifierData> modifier)
      : ResearchItemModel(savedItem), _modifier(modifier) {}

  ResearchCategory Category() const override;
  int Price() const override;
  int GetTier() const override;
  float GetDisplayChance() const override;
  int GetDisplayDuration() const override;
  std::string GetName() const override;
  std::string GetDescription() const override;
  std::string GetIconID() const override;
  std::string AfterBuyText() const override;
  Ref<SceneObject> GetPrefab() const override;

 private:
  Ref<SaveGameStringsVariable> UnlockList() const override;
  bool IsSoldBy(const NPCData& merchant) const override;
  void TriggerBuyEvent() override;

  // Create passes only a machine or a mod that was found, and the methods rely on it not being
  // null.
  Ref<ModifierData> _modifier;
};

class ResearchEngineModel : public ResearchItemModel {
 public:
  // Takes the engine data by value, so the model keeps its own copy and doesn't depend on the
  // database entry.
  ResearchEngineModel(Shared<ShopItem> savedItem, EngineData data)
      : ResearchItemModel(savedItem), _data(std::move(data)) {}

  ResearchCategory Category() const override { return ResearchCategory::EnginePart; }
  // The plain price: unlike the other kinds, engines don't get dearer with each purchase.
  int Price() const override { return _data.Price(); }
  std::string GetName() const override;
  std::string GetDescription() const override;
  std::string GetIconID() const override { return _data.ImageID(); }
  std::string GetBuyerImageID() const override;
  std::string AfterBuyText() const override;
  Ref<SceneObject> GetPrefab() const override;

 private:
  Ref<SaveGameStringsVariable> UnlockList() const override;
  void TriggerBuyEvent() override;

  EngineData _data;
};

}  // namespace gearlock
