// Labels with fixed texts, and texts that are written only so long. ASCII letters and digits count 1, all others 2.
#pragma once

#include "frontend/kit/View.h"

// A text of "PrefabText", by its number or name, in the label or as the input's hint. It waits for the table.
struct UILabelString final : View {
  Str stringType;
  FIELDS(stringType)
  void ApplyText();

 private:
  void Awake() override { ApplyText(); }
  void Update() override { ApplyText(); }
};

// A text that the program has built in, for screens that come before the tables.
struct UILabelBuildInString final : View {
  int32_t BuiltInTextClassId = 0;
  FIELDS(BuiltInTextClassId)

 private:
  void Awake() override;
};

namespace UILabelExtensions {
// The screen writes it itself.
void DisablePrefabText(Label& label);
}  // namespace UILabelExtensions

// "5/20"
struct UILabel_InputCount final : View {
  int32_t MaxCount = 0;
  Use<Label> Label_InputCount, Label_TagetText;  // the latter is counted, or else the object's own
  FIELDS(MaxCount, Label_InputCount, Label_TagetText)
  void OnRefreshInputCount();

 private:
  void Awake() override;
};

// Keeps an input free of line breaks, and within its limit.
struct UIInputLengthChecker final : View {
  bool EraseInputTextOverLength = true, EraseInputLineDownText = true;
  FIELDS(EraseInputTextOverLength, EraseInputLineDownText)
  void OnCheckInputValueLength();

 private:
  void Awake() override;
  int32_t maxLength_ = 0;
};
