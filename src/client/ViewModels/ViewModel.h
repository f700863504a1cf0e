// The root of the client's view models.
#pragma once

namespace ClientLib::ViewModels {

class ViewModel {
 public:
  void InitLocalRewards() {}
};

}  // namespace ClientLib::ViewModels
