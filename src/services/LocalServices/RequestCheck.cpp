/*
 * Walks a request by reflection and throws UnfairRequest at the first field that breaks a rule.
 * Record hands its fields to Value, which goes down through nested records, lists and nullables
 * and keeps the field's name on the way, because the name decides which test an integer gets. One
 * Check serves one request, so the Guids it gathers are compared across the whole of it.
 */
#include "services/LocalServices/RequestCheck.h"

#include <set>

#include "base/Format.h"
#include "base/Reflect.h"
#include "base/Text.h"

namespace LocalServices {

namespace {

// "Count", "CraftCount", "GuildMoneyDonationAmount".
bool IsAmount(std::string_view name) { return name.ends_with("Count") || name.ends_with("Amount"); }
// "ItemGuid", "MaterialItemGuids". A character may well be named twice.
bool IsThing(std::string_view name) { return Contains(name, "Guid") && !Contains(name, "CharGuid"); }

class Check {
 public:
  void Record(const Type& type, const void* record) {
    if (type.Name.ends_with("Logging")) return;  // those only tell of something
    for (const Field& field : type.Record().Fields) Value(field.Name, *field.Of, static_cast<const char*>(record) + field.Offset);
  }

 private:
  void Value(std::string_view name, const Type& type, const void* value) {
    if (IsInteger(type.Kind)) {
      // The elements of a list are tested under the list's own name, so MaterialItemGuids is
      // checked Guid by Guid.
      if (IsAmount(name)) Amount(name, type, value);
      if (IsThing(name)) Thing(name, type, value);
    } else if (type.Kind == Kind::Record) {
      Record(type, value);
    } else if (type.Kind == Kind::Map) {
      bool isOfThings = false;  // and how many of each
      type.ForEach(
          value,
          [&](const Type& key, const void* thing) {
            // The key has to be visited before its amount: it settles whether the number that
            // follows is tested.
            if ((isOfThings = key.Kind == Kind::UInt64)) Thing(name, key, thing);
          },
          [&](const Type& item, const void* amount) {
            if (isOfThings && IsInteger(item.Kind)) Amount(name, item, amount);
          });
    } else if (type.Kind == Kind::List || type.Kind == Kind::Nullable) {
      const Type::Contents contents = type.Get(value);
      for (size_t i = 0; i < contents.Size; ++i) Value(name, *type.Item, static_cast<const char*>(contents.First) + i * type.ItemSize);
    }
  }
  static void Amount(std::string_view name, const Type& type, const void* value) {
    const Integer number = GetInteger(type.Kind, value);
    if (number.IsNegative || number.Bits == 0) throw UnfairRequest(Format("{0} is less than 1", name));
  }
  void Thing(std::string_view name, const Type& type, const void* value) {
    const uint64_t guid = GetInteger(type.Kind, value).Bits;
    // A Guid of 0 may repeat. With ItemGuid 7 and MaterialItemGuids 5 and 7, the second 7 throws.
    if (guid && !things_.insert(guid).second) throw UnfairRequest(Format("{0} names {1} a second time", name, guid));
  }

  std::set<uint64_t> things_;
};

}  // namespace

void CheckRequest(const Type& type, const void* request) { Check().Record(type, request); }

}  // namespace LocalServices
