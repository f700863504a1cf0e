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
  bool IsPurchaseCashTP = false;  // only for paid TP
  Seq<Ref<PackageRewardInfoViewModel>> SubInfoList{empty};
};

// Those that the hero has a share in.
struct PackagePopupViewModel final : ViewModelBase {
  using Packages = Dict<int32_t, Ref<PackageInfoViewModel>>;  // by class id
  PROP(int32_t, SelectedPakcage, IfChanged)
  PROP(Packages, PackageList, Always)
  // Asks the service for them. They stay as they are if it doesn't answer.
  Promise<> InitBattlePassList();
};

// One that is for sale.
struct ShopPackagePopupViewModel final : ViewModelBase {
  using Cost = WebGameService::Contracts::CostType;
  PROP(Ref<PackageInfoViewModel>, Package, IfChanged)
  PROP(Cost, CostType, Always)
  // A package that there isn't leaves the one before.
  void RefreshShopPackageInfo(int32_t classId, Cost costType, bool isPurchaseCashTP);
};

}  // namespace ViewModel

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
