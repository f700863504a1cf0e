// A row of "ActorPresetList" while it is changed: all that it says, with what it has from its parents. Only what differs from them is
// saved.
//
//   EditorActorInfo info;
//   info.Load(row);
//   info.Set("Scale", 1.2);
//   info.Save();
#pragma once

#include "data/IES/IESTable.h"

class EditorActorInfo {
 public:
  EditorActorInfo() { Reset(); }

  // Null forgets it.
  void Load(Ptr<IES::IESClass> row);
  void Revert() { Load(row_.get()); }
  Ptr<IES::IESClass> Row() const { return row_.get(); }
  // As it would be built now. It stands in no table.
  const IES::IESClass& Fields() const { return *fields_; }
  void Set(const Str& column, const IES::IESProperty& value) { fields_->ReplaceProperty(column, value); }

  // Its parent; empty: none. The row's own values stay above those of a new one, unless that is to overwrite them.
  const Str& Extends() const { return extends_; }
  void SetExtends(const IES::IESClass& parent, bool overwrite);
  // Without a parent: what it had from it becomes its own, or is gone.
  void ResetExtends(bool keep);

  // Into the table's file.
  bool Save();

 private:
  void Reset();
  void Apply(const IES::IESClass& row, bool withParents);

  Ref<IES::IESClass> row_, fields_;
  Str extends_ = "";
};
