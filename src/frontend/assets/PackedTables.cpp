#include "frontend/assets/PackedTables.h"

#include "base/Format.h"
#include "base/OrderedMap.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/Serialization/MessagePackSerializer.h"
#include "frontend/assets/AssetBundleManager.h"

Ref<IES::IESTable> FindTable(const Str& id, const char* bundle) {
  if (IES::IESTableManager::Contains(id)) return IES::IESTableManager::GetTable(id).get();
  static OrderedMap<Str, Ref<engine::Bundle>> bundles;  // null for those that aren't there
  const Str path = Format("{0}/{1}", AssetBundleManager::BaseDownloadingURL(), bundle);
  if (!bundles.contains(path)) bundles[path] = engine::Bundle::Open(path, bundle);
  const auto text = bundles[path] ? bundles[path]->Get(id, engine::AssetKind::Text) : Ref<engine::Asset>();
  return text ? IES::Serialization::MessagePackSerializer::DeserializeTable(text->Bytes) : Ref<IES::IESTable>();
}
