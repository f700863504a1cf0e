// Packages: what the family has bought in the shop and gets step by step, or may buy there.
#pragma once

#include "client/Fwd.h"
#include "frontend/items/ItemView.h"
#include "services/WebGameService/Fwd.h"

namespace ViewModel {

// A step, and what it brings.
struct PackageRewardInfoViewModel final : ViewModelBase {
  PROP(Str, RewardTitle, IfChanged)
  PROP(Str, RewardDesc, IfChanged)
  PROP(bool, Completed, IfChanged)
  Seq<Ref<IconViewModel>> RewardItemList{empty};
};

struct PackageInfoViewModel {
  Ptr<IES::IESClass> PackageIES;
  int32_t ClassId = 0;
  Str Name, PackageDescription, ShopDesc;
  Seq<Ref<PackageRewardInfoViewModel>> SubInfoList{empty};
};

// The packages that the hero has a share in.
struct PackagePopupViewModel final : ViewModelBase {
  using Packages = Dict<int32_t, Ref<PackageInfoViewModel>>;  // by class id
  PROP(Packages, PackageList, Always)
  // Asks the service for the packages. PackageList stays as it is without an answer.
  Promise<> InitBattlePassList();
};

// Null if there is no such package.
Ref<PackageInfoViewModel> PackageOf(int32_t classId);
// The family or this hero.
bool HasPackage(int32_t classId);

class ShopSlot;

}  // namespace ViewModel

void ShowShopPackage(const Ref<ViewModel::ShopSlot>& slot, bool isForSale);

struct UISlot_PackageRewardItemView final : Follows<Slot, ViewModel::PackageRewardInfoViewModel> {
  Use<Label> UILabel_ItemTitle, UILabel_ItemDesc;
  Use<GameObject> CompletedObj;
  Rows<UISlot_ItemView> Grid;
  Use<engine::ScrollView> ScrollView;
  FIELDS(UILabel_ItemTitle, UILabel_ItemDesc, CompletedObj, Grid, ScrollView)

  CHANGES {
    TEXT(RewardTitle, UILabel_ItemTitle);
    TEXT(RewardDesc, UILabel_ItemDesc);
    SHOW(Completed, CompletedObj);
    if (!change.Draws("RewardItemList")) return;
    Grid.Fill(vm->RewardItemList);
    ScrollView->ToStart();
  }
};
