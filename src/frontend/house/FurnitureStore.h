// Furniture that the family has, but that doesn't stand in its house.
#pragma once

#include <vector>

#include "client/Account/Furniture.h"
#include "frontend/kit/Filter.h"

namespace ViewModel {

// All pieces of a kind.
struct StoredFurniture {
  Ptr<IES::IESClass> Row;
  std::vector<Ref<ClientLib::Family::Furniture>> Pieces;
};

class FurnitureStoreViewModel final : public ViewModelBase {
 public:
  using Filters = Seq<Ref<Filter>>;

  // For which side of the house. Its filters begin anew; all three decide.
  void SetSide(bool isIndoor);
  PROP(Filters, Categories, Always)
  PROP(Filters, Groups, Always)
  PROP(Filters, Themes, Always)

  PROP(std::vector<StoredFurniture>, Shown, Always)
  void Show();

 private:
  Filters MakeFilters(std::string_view kind);
  void Choose(const Filter& clicked);
  bool IsShown(const IES::IESClass& furniture) const;

  bool isIndoor_ = true;
};

// What goes back there from a room: no floors and walls, nothing that works or is being improved, and no fields or workplaces that are to
// stay.
Seq<uint64_t> PiecesToWithdraw(int32_t room, bool keepsProducts, bool keepsFacilities);

}  // namespace ViewModel

// What screens of the house are opened for: the room that the player sees.
struct RoomToFurnish {
  int32_t Room = 0;
  bool IsIndoor = true;
};
