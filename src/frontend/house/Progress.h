// What the house makes, and whether there is something to take.
#pragma once

#include <vector>

#include "client/Account/Furniture.h"
#include "frontend/kit/Asking.h"

namespace ViewModel {

// There is nothing of the kind, or a free place; all are at work; there is something to take.
ENUM(ProgressionState, int32_t, Empty, Progress, AbleToReceive);

class HouseProgress final : public Asking<Counted> {
 public:
  virtual ~HouseProgress() = default;

  // Looks up the products and facilities that stand in the house now.
  void Init();

  // "Grain", "Fruit" or "Meat".
  ProgressionState StateOf(std::string_view product) const;
  void Take(std::string_view product);
  // "Cook" or "Task".
  ProgressionState StateOfTasks(std::string_view facilityType) const;
  // How many wait to be taken, and how many can at most.
  struct Stock {
    int32_t Ready = 0, Most = 0;
  };
  Stock StockOf(std::string_view product) const;
  Stock StockOfTasks(std::string_view facilityType) const;
  Ref<ClientLib::Family::Facility> FacilityOf(std::string_view type) const;  // null if there is none

 private:
  std::vector<Ref<ClientLib::Family::Product>> products_;
  std::vector<Ref<ClientLib::Family::Facility>> facilities_;
};

// Some furniture is as good as it was to become, and waits for the player to see it.
bool IsLevelUpComplete();

}  // namespace ViewModel
