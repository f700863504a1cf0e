// What the player has to spend, as the bar above a screen counts it.
#pragma once

#include <vector>

#include "base/Func.h"
#include "base/Seq.h"
#include "data/IES/IESClass.h"
#include "frontend/kit/Contents.h"

namespace ViewModel {

struct Goods {
  Str AssetBundleName, AssetName;  // the icon; without one there is nothing to show
  int64_t Value = 0;
  Ptr<IES::IESClass> ItemIes;  // what a click tells about
  bool IsTp = false;
};
// How they stand now.
using GoodsCounter = Func<Goods()>;

// The event shop's coin is a family item.
std::vector<GoodsCounter> GoodsOf(TopBarType type, const Str& coin = "");
// Family items, then TP and money.
std::vector<GoodsCounter> GoodsOf(const Seq<Str>& costItemNames);

}  // namespace ViewModel
