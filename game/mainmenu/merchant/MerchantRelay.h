#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/mainmenu/merchant/MerchantOffers.h"

namespace gearlock {

/// The host's calls by which guests watch it shop. One for each session; a call does nothing without its screen.
class MerchantRelay : public NetworkBehaviour {
  ENGINE_CLASS(MerchantRelay, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<MerchantRelay>> Instance;

  void RPC_SpawnMerchant(std::string merchantName);
  void RPC_OpenNowShopping(bool open_panel);
  void RPC_HideMerchant();
  void RPC_SetMerchantScroll(bool isScroll);

  // An offer is known by its place on the shelf: two may look alike.
  void RPC_MerchantActivateBuyMenu();
  void RPC_SendGeneratedItemBuyData(MerchantOfferLook offer);
  void RPC_MerchantBuyItemTotalView(int index, int count);
  void RPC_MerchantBuySold(int index);

  void RPC_MerchantActivateRelicMenu();
  void RPC_SendGeneratedItemData(MerchantOfferLook offer);
  void RPC_MerchantRelicSold(int index);

  void RPC_MerchantActivateUpgradeMenu();
  void RPC_SendMerchantUpgradeData(std::string projectileID, int price, int slide);

  void RPC_MerchantActivateDiscardMenu();
  void RPC_SendDiscardItemData(std::string spriteName, Color color, bool emptyText, bool isClear);

 private:
  void OnSpawned() override { Instance = this; }
};

}  // namespace gearlock
