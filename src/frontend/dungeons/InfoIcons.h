// Who lives in a dungeon, and what makes him strong, as icons that tell more when they are touched.
#pragma once

#include "data/IES/IESClass.h"
#include "frontend/kit/View.h"

// The icon of a row of `table`. If the table lacks the row, nothing changes.
struct InfoIcon : Slot {
  Use<engine::Texture> BuffIcon;
  FIELDS(BuffIcon)

  void Init(int32_t classId);
  void Init(const Str& className, int32_t level);
  void Init(const IES::IESClass& row);
  virtual void OnClick() = 0;
  ACTIONS(OnClick)

 protected:
  explicit InfoIcon(const char* table) : table_(table) {}
  Ptr<const IES::IESClass> row_;
  int32_t level_ = 0;

 private:
  const char* const table_;
};

struct Slot_BuffIcon final : InfoIcon {
  Slot_BuffIcon() : InfoIcon("Buff") {}
  void OnClick() override;
};
struct Slot_MonsterIcon final : InfoIcon {
  Slot_MonsterIcon() : InfoIcon("Npc") {}
  void OnClick() override;
};

// Beside an icon.
struct MonsterInfoMessage {
  Str Name, Title, Grade, Race, Attribute;
  int32_t Level = 0;
  engine::Vector3 Place;
};
void MonsterInfoPopup(const MonsterInfoMessage& info);
