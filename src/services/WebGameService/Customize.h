// The style shop and a character's appearance.
#pragma once

#include <optional>
#include <string_view>

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

namespace Models {

// Appearance category.
ENUM(CustomizeType, int32_t, Hair, Skin, Eyebrow, Voice, FaceTatoo);

}  // namespace Models

// Load the style shop (costumes and appearance options).
struct CustomizeShopList {
  struct Response {
    // One costume offer.
    struct Costume {
      int32_t ShopId{}, ClassId{};
      int32_t Tp{};                        // premium-currency price
      std::optional<DateTime> EndUtcTime;  // end of sale
      bool IsPurchaseCashTP{};
      FIELDS(ShopId, ClassId, Tp, EndUtcTime, IsPurchaseCashTP)
    };
    // One appearance option offer.
    struct Customize {
      Str Category;
      int32_t ClassId{}, CostTp{};
      bool IsPurchaseCashTP{};
      FIELDS(Category, ClassId, CostTp, IsPurchaseCashTP)
    };
    Seq<Costume> Costumes{empty};
    Seq<Customize> Customizes{empty};
    FIELDS(Costumes, Customizes)
  };
  Str Type;
  FIELDS(Type)
  WEB_ROUTE(GET, "/character/customize", Response)
};

// Change the character's appearance and costumes.
struct CustomizeChange {
  // One appearance change.
  struct Customize {
    Models::CustomizeType CustomType{};
    int32_t CustomizeShopId{}, CustomizeColorId{};
    FIELDS(CustomType, CustomizeShopId, CustomizeColorId)
  };
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok, NotEnoughTp, InvalidClassId, InvalidCostType, InvalidCustomType, InvalidData, Refresh, FailedDb);
    Dict<Models::CustomizeType, ErrorCode> CustomizeResponse{empty};
    Dict<int32_t, ErrorCode> CostumeItems{empty};  // outcome per costume class id
    Seq<Models::Persistency::DbItemObject> Items{empty};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    Seq<Str> Customizes{empty};                         // the new appearance entries
    Str CurrentCustomizeString;                         // in the form of Models::CustomizeInfo
    ErrorCode TotalError{};                             // overall outcome
    Ref<Models::Persistency::DbItemObject> CouponItem;  // after its use
    FIELDS(CustomizeResponse, CostumeItems, Items, CurrentCash, Customizes, CurrentCustomizeString, TotalError, CouponItem)
  };
  Seq<int32_t> Items;
  Seq<Customize> Customizes{empty};
  uint64_t CouponItem{};  // the coupon used, or 0
  FIELDS(Items, Customizes, CouponItem)
  ZONE_ROUTE(POST, "/character/customize", Response)
};

namespace Models {

// A character's appearance string: "version;hair;Skin:x y z;Eyebrow:a;Voice:b;FaceTatoo:c".
struct CustomizeInfo {
  // The keyed part.
  struct CustomizeTempInfo {
    Str SkinXYZ, Eyebrow, Voice, FaceTatoo;
  };

  int32_t Version{};
  Str CustomizeHairValue = "", TempVariable = "";

  CustomizeInfo() = default;
  // Throws FormatError when the version is no number. A string of three parts loses the keyed one.
  explicit CustomizeInfo(std::string_view rawString);

  Str RawString() const { return ToRawString(); }
  Str ToRawString() const;
  static Str ToRawString(int32_t version, std::string_view hairName, std::string_view skinX, std::string_view skinY, std::string_view skinZ,
                         std::string_view eyebrow, std::string_view voice, std::string_view faceTatoo);
  static Str ToRawString(const Persistency::CharacterStyleInfo& styleInfo);
  static CustomizeInfo ToCustomizeInfo(std::string_view text) { return CustomizeInfo(text); }
  static CustomizeTempInfo ToTempInfo(std::string_view temp);
  static Str ToTempString(const CustomizeTempInfo& temp);
  // The values that aren't empty, by "Hair", "Eyebrow", "Voice", "Skin" and "FaceTatoo".
  Dict<Str, Str> ToDictionary() const;
};

}  // namespace Models

}  // namespace WebGameService::Contracts
