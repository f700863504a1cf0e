// Rules about a value alone or beside the other properties of its row.
#pragma once

#include "data/IES/IESValidator.h"

namespace IES::Validators {

class NumberValidator final : public IESValidator {
 public:
  NumberValidator(double min, double max, const StringPair& conditionProp);
  Str ToString() const override;
  bool IsValid(std::string_view text) override;
  bool IsValid(const IESProperty& value) override;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;

  const StringPair ConditionProp;
  const double Min, Max;  // in order
};

// A text, or a list of them, of which each ("Fire", "Fire:3") begins with an allowed word.
class SymbolValidator final : public IESValidator {
 public:
  explicit SymbolValidator(const Seq<Str>& symbols) : IESValidator(ValidatorType::Symbol), symbols_(symbols) {}
  Str ToString() const override;
  bool IsValid(std::string_view text) override;
  bool IsValid(const IESProperty& value) override;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;
  const Seq<Str>& ValidSet() const { return symbols_; }

 private:
  // Each entry that isn't allowed goes to the error.
  bool Check(const IESProperty& value, std::string& error) const;

  const Seq<Str> symbols_;
};

// Whether a text can be read as a type of the value syntax: "int", "vec2", "list_string"...
struct ValueCheck {
  const char* Name;
  bool (*Accepts)(std::string_view text);
};

class TypeValidator final : public IESValidator {
 public:
  TypeValidator(const ValueCheck& check, const StringPair& conditionProp);
  Str ToString() const override;
  bool IsValid(std::string_view text) override;
  bool IsValid(const IESProperty& value) override;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;

  const ValueCheck& Check;
  const StringPair ConditionProp;

  static const Seq<ValueCheck>& GetSupportedTypes();
  // Null if there is no such type.
  static const ValueCheck* Find(std::string_view typeName);
  // InvalidOperationError if there is no such type.
  static const ValueCheck& TypeValidatorTypeNameToSystemType(std::string_view typeName);
};

// A list whose elements have parts, each of its own type: "1:a;2:b" as int and string.
class TupleTypeValidator final : public IESValidator {
 public:
  // The text form shows all names, also those without a check.
  TupleTypeValidator(const Seq<Str>& typeNames, const Seq<const ValueCheck*>& checks, const StringPair& conditionProp);
  Str ToString() const override;
  bool IsValid(std::string_view text) override;
  bool IsValid(const IESProperty& value) override;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;

  const Seq<Str> TypeNames;
  const Seq<const ValueCheck*> Checks;
  const StringPair ConditionProp;
};

// How many elements a list has.
class CountValidator final : public IESValidator {
 public:
  CountValidator(int32_t min, int32_t max) : IESValidator(ValidatorType::Count), Min(min), Max(max) {}
  bool IsValid(std::string_view text) override;
  bool IsValid(const IESProperty& value) override;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;

  const int32_t Min, Max;
};

// ASCII characters count half.
class CharacterLimitValidator final : public IESValidator {
 public:
  CharacterLimitValidator(const Str& name, int32_t characterLimit)
      : IESValidator(ValidatorType::Reference), Name(name), CharacterLimit(characterLimit) {}
  bool IsValid(std::string_view text) override;
  bool IsValid(const IESProperty& value) override;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;
  Str DeclaredType() const override { return "CharacterLimit"; }

  const Str Name;
  const int32_t CharacterLimit;
};

// As many elements as another property of the row has.
class LengthMatchValidator final : public IESValidator {
 public:
  explicit LengthMatchValidator(const Str& targetProp) : IESValidator(ValidatorType::LengthMatch), TargetProp(targetProp) {}
  Str ToString() const override;
  using IESValidator::IsValid;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;

  const Str TargetProp;

 private:
  Str error_;  // the other property's text at the last refusal
};

// The same, for values that belong to the elements of a reference.
class RefValueCountValidator final : public IESValidator {
 public:
  explicit RefValueCountValidator(const Str& referencePropertyName)
      : IESValidator(ValidatorType::RefValueCount), ReferenceProperty(referencePropertyName) {}
  Str ToString() const override;
  using IESValidator::IsValid;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;

  const Str ReferenceProperty;
};

// Marks a text that is translated, and its speaker.
class TextTranslateValidator final : public IESValidator {
 public:
  explicit TextTranslateValidator(const Str& teller) : IESValidator(ValidatorType::Translate), Teller(teller) {}
  Attributes Declaration() const override { return {{"Teller", Teller}}; }
  Str Teller;
};

// `target` names the categories whose rows need a value, "!A,B" all others, none all.
class RequiredValidator final : public IESValidator {
 public:
  explicit RequiredValidator(const Str& target);
  using IESValidator::IsValid;
  bool IsValid(const IESProperty& value) override;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;

  Str TargetCategory;

 private:
  bool isFalse_ = false;  // the list names the exceptions
  Seq<Str> checklist_;
};

}  // namespace IES::Validators
