// What the house's shop sells: pieces of furniture, and packages of them.
#pragma once

#include <vector>

#include "data/IES/IESClass.h"
#include "frontend/kit/ViewModelBase.h"

namespace ViewModel {

struct FurniturePackage;

// A piece or a package, as the list shows it.
struct FurnitureOffer : ViewModelBase {
  explicit FurnitureOffer(Ptr<IES::IESClass> row) : Row(row) {}
  virtual ~FurnitureOffer() = default;

  const Ptr<IES::IESClass> Row;
  bool IsPaidTpOnly() const { return Row->GetBoolOrDefault("IsPurchaseCashTP"); }

  virtual int32_t Price() const = 0;  // of one
  virtual int32_t Owned() const = 0;  // by the family; packages are counted by its purchases
  virtual int32_t Limit() const = 0;  // of these; 0 or less: none
  virtual bool IsLocked() const = 0;  // it can't be bought now
  virtual Ptr<FurniturePackage> AsPackage() { return nullptr; }
};

struct FurnitureGood final : FurnitureOffer {
  FurnitureGood(Ptr<IES::IESClass> row, bool isInStock) : FurnitureOffer(row), isInStock_(isInStock) {}

  int32_t Price() const override { return Row->GetIntOrDefault("CostTP"); }
  int32_t Owned() const override;
  int32_t Limit() const override;
  bool IsLocked() const override { return !isInStock_ || (Limit() > 0 && Owned() >= Limit()); }

 private:
  const bool isInStock_;
};

struct FurniturePackage final : FurnitureOffer {
  using FurnitureOffer::FurnitureOffer;
  struct Piece {
    Ref<FurnitureGood> Good;
    int32_t Count;  // that the family has room for
  };
  std::vector<Piece> Pieces() const;

  int32_t FullPrice() const;
  int32_t DiscountRate() const { return Row->GetIntOrDefault("DiscountRate"); }  // in percent
  int32_t Price() const override;
  int32_t Owned() const override;
  int32_t Limit() const override { return Row->GetIntOrDefault("PurchaseLimitCount"); }  // without one, none can be bought
  bool IsSoldOut() const { return Owned() >= Limit(); }
  bool IsLocked() const override { return IsSoldOut() || Price() < 1; }
  Ptr<FurniturePackage> AsPackage() override { return this; }
};

class FurnitureShopViewModel final : public ViewModelBase {
 public:
  // The service is asked once.
  Promise<> Load();

  // Most tabs show nothing until one of their filters is chosen.
  void ChooseTab(const Str& tab);
  void ChooseFilter(const Str& filter);
  PROP(IES::RowList, Filters, Always)
  PROP(Seq<Ref<FurnitureOffer>>, Offers, Always)

  void Refresh();  // what the family has

 private:
  bool IsShown(const IES::IESClass& furniture) const;
  void Show();

  Seq<Ref<FurnitureOffer>> goods_{empty}, packages_{empty};
  bool isLoaded_ = false, isLoading_ = false;
  Str tab_, filter_;
};

}  // namespace ViewModel
