#include "frontend/dots/BarrackDots.h"

#include "frontend/dots/Rows.h"
#include "frontend/dots/Rules.h"
#include "frontend/session/Events.h"

namespace {

SEEN(BarrackShopPackageNode, "", Dots::kSeenShopPackages)

BarrackNewDotTree* current = nullptr;

}  // namespace

Ptr<BarrackNewDotTree> BarrackDots() { return current; }

BarrackNewDotTree::BarrackNewDotTree() : invalidate_(BarrackNewDotTreeInvalidateEventHandler.Subscribe([this] { Invalidate(); })) {
  current = this;
}
BarrackNewDotTree::~BarrackNewDotTree() {
  if (current == this) current = nullptr;
}

void BarrackNewDotTree::Init() {
  Clear();
  Dots::Node& packages = Add(Add(Add(*Root, "Menu"), "shop"), "Package");
  for (const auto& package : Dots::RowsOf("Furniture_Shop", "Packages"))
    if (package->GetBoolOrDefault("Activated")) Add<BarrackShopPackageNode>(packages, package->ClassName(), package->ClassId());
  Invalidate();
}
