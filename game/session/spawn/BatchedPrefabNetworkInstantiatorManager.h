#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/session/spawn/BatchedSyncFormat.h"

namespace gearlock {

class BatchedPrefabNetworkInstantiator;
class ParentNetworkedObject;
class PrefabDatabase;

/// Serves one database. The host sends all its registered objects in each frame in which the set has changed; a client
/// keeps the latest batch and rebuilds it when it is allowed to.
class BatchedPrefabNetworkInstantiatorManager : public NetworkBehaviour {
  ENGINE_CLASS(BatchedPrefabNetworkInstantiatorManager, NetworkBehaviour)

 public:
  static constexpr int BATCH_SIZE = 10;  // objects rebuilt in a frame

  static inline GameLocal<Map<Ref<PrefabDatabase>, Ref<BatchedPrefabNetworkInstantiatorManager>>> Instances;
  /// None when no live manager serves a database of that name.
  static Ref<BatchedPrefabNetworkInstantiatorManager> Serving(std::string_view databaseName);

  // Host.
  static void Register(const Ref<BatchedPrefabNetworkInstantiator>& instantiator);
  static void Unregister(const Ref<BatchedPrefabNetworkInstantiator>& instantiator);
  /// For batches of at most 500 bytes; larger ones travel as the matchmaker's messages.
  void RPC_SendBatchDataToClients(List<uint8_t> dataToSend);

  // Clients.
  /// Keeps the batch and tells the host that it has come.
  void SetClientsBatchedData(std::vector<uint8_t> data);
  bool IsClientDataAvailable() const { return _isClientDataAvailable; }
  /// Allowing rebuilds a batch that is still to be built. `onFinished` runs after that, else at once.
  void SetAllowClientInstantiation(bool isAllow, Callback<void()> onFinished = {});
  /// Over several frames; ignored while another rebuild runs.
  void InstantiateFromDataAsync(BatchedSyncFormat batch, Callback<void()> onFinished = {});
  void InstantiateFromData(const BatchedSyncFormat& batch, Callback<void()> onFinished = {});
  void InstantiateFromTemporaryData();
  bool IsDataValid(const std::optional<BatchedSyncFormatItem>& item) const;
  void RPC_NotifyClientKeepAlive(PlayerRef sourcePlayer);

  Ref<SceneObject> GetParentTransform();
  void SetActiveParent(bool active);

 private:
  void OnWake() override;
  void OnSpawned() override;
  void OnDespawned() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

  void Init();
  void SpawnParent();
  void Store(std::vector<uint8_t> data);
  Routine RebuildStored(Callback<void()> onFinished);
  Routine Rebuild(BatchedSyncFormat batch, Callback<void()> onFinished);
  void DestroyRebuilt();
  /// Destroys what the batch no longer has, and takes out of it what stands already.
  void KeepUnchanged(BatchedSyncFormat& batch);
  void Build(const std::optional<BatchedSyncFormatItem>& item);

  Ref<PrefabDatabase> _databaseUsed;
  bool _isClientAllowToInstantiateByDefault = false;
  Ref<ParentNetworkedObject> _parentTemplate;
  bool _parentPersistentOnLoad = false;
  bool _keepsUnchanged = false;  // a client that may build takes each batch at once, and builds only what is new in it

  Ref<ParentNetworkedObject> _currentParent;
  Replicated<NetworkId> _currentParentNetworkID;

  List<Ref<BatchedPrefabNetworkInstantiator>> _activeLists;
  bool isDirty = false;

  struct Built {
    BatchedSyncFormatItem item;
    Ref<SceneObject> object;
  };
  List<Built> _instantiatedObjects;
  std::vector<uint8_t> _clientReceivedData;
  bool _isClientDataAvailable = false, _isCurrentDataInstantiated = false, _isClientAllowInstantiate = false;
  bool _isRebuilding = false;
  float _currentKeepAliveTime = 0;
};

}  // namespace gearlock
