#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/data/definitions/NPCData.h"

namespace gearlock {

class ItemResourceData;
class ModifierData;

/// What a shelf shows of an offer; all that guests know of it.
struct MerchantOfferLook {
  std::string ID;
  std::string IconName;
  int Price = 0;
  int FinalPrice = 0;      // what it costs
  int DiscountStatus = 0;  // 1 when it is discounted
  bool Hidden = false;     // not unlocked yet: shown as a riddle, and not for sale
  bool Sold = false;
  ENGINE_STRUCT(MerchantOfferLook, ID, IconName, Price, FinalPrice, DiscountStatus, Hidden, Sold)
};

class MerchantOffer : public Record, public MerchantOfferLook {
 public:
  bool IsOnSale() const { return !Hidden && !Sold; }
  virtual std::string GetName() const = 0;
  /// Gives it to the crew.
  virtual void Deliver() const = 0;

  Callback<void()> OnSold;
};

class MerchantItemData : public MerchantOffer {
 public:
  MerchantItemData(Ref<ItemResourceData> projectile, bool isOwnStock);
  std::string GetName() const override;
  void Deliver() const override;

  Ref<ItemResourceData> ProjectileData;
  bool MerchantSpecialization;  // from the merchant's own stock, not drawn
};

class MerchantRelicData : public MerchantOffer {
 public:
  explicit MerchantRelicData(Ref<ModifierData> relic);
  std::string GetName() const override;
  void Deliver() const override;

  Ref<ModifierData> Relic;
};

/// The offers of one visit: the merchant's own stock, filled up with what the players have unlocked.
class MerchantShelfModel : public ChangeableBaseModel {
 public:
  static constexpr int MAX_MERCHANT_DISPLAY = 8;

  /// Nothing happens when it isn't on sale or costs more than the crew has.
  void Buy(const Shared<MerchantOffer>& boughtItem);

  List<Shared<MerchantOffer>> ItemOnSell;

 protected:
  void PutHiddenLast();
  int FreePlaces() const { return MAX_MERCHANT_DISPLAY - ItemOnSell.Count(); }
};

class UIMerchantBuyModel : public MerchantShelfModel {
 public:
  /// Sections count from 0.
  UIMerchantBuyModel(const NPCData& npcData, int currentSection);

  /// Again when the shelf is opened again: the relic that discounts all is sold at stalls, too.
  void SetDiscount();
};

class UIMerchantRelicModel : public MerchantShelfModel {
 public:
  UIMerchantRelicModel(const NPCData& npcData, int currentSection);

 private:
  void DrawFrom(const List<std::string>& ids, int currentSection);
};

}  // namespace gearlock
