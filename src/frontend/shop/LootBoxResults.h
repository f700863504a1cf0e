// What a box held, as a panel of its screen: icons come one after the other, and the player looks at each. Since boxes are opened on stages
// of their own, nothing starts it.
#pragma once

#include "engine/Wait.h"
#include "frontend/shop/LootBoxSlots.h"

class LootBoxResults final : public kit::View {
 public:
  Func<void()> OnEnd;
  void PlayLootBoxEvent(const IES::RowList& items, float seconds);  // for each of them
  static engine::Vector3 PlaceOf(size_t index, size_t count);       // before it rises

  Use<GameObject> resultRoot, obj_Single, obj_Item, obj_Card;
  engine::Uses<GameObject, 3> resultTextures;
  Use<engine::Texture> texture_ResultIcon, texture_ResultCard;
  Use<Label> label_ResultName;
  FIELDS(resultRoot, obj_Single, obj_Item, obj_Card, resultTextures, texture_ResultIcon, texture_ResultCard, label_ResultName)

  void OnClick_Skip();
  void OnClick_CloseResult();
  void OnClick_ResultConfirm();
  ACTIONS(OnClick_Skip, OnClick_CloseResult, OnClick_ResultConfirm)

 private:
  static base::Routine<engine::Wait> Play(engine::Live<LootBoxResults> self, IES::RowList items, float seconds);
  void ShowAll();
  void UpdateResultItem(const IES::IESClass& item);

  std::vector<engine::Live<Slot_LootBox>> slots_;
  size_t count_ = 0, confirmed_ = 0;
  bool isComplete_ = false, isSkipped_ = false;
};
