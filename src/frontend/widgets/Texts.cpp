/*
 * Writes fixed texts into labels and inputs, and counts or cuts what is typed. UILabelString tries
 * in each frame until its table is there and then switches itself off, while UILabelBuildInString
 * writes once from the built-in dictionary. The two classes for inputs subscribe in Awake and do
 * their work at each change, both measuring by GetStringByteCount, so that the shown count and the
 * cut agree.
 */
#include "frontend/widgets/Texts.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/Log.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Names.h"
#include "frontend/shell/TextDictionary.h"

namespace {

// Calls it with each change of the object's input, as long as the view is there.
template <class V>
void ListenToInput(V& view, void (V::*check)()) {
  // The subscription is never taken back, so it holds the view as Live and does nothing once that
  // is gone.
  if (const auto input = view.Object().template GetComponent<Input>())
    input->OnChange.SubscribeForever([self = engine::Live<V>(&view), check] {
      if (self) ((*self).*check)();
    });
}

}  // namespace

void UILabelString::ApplyText() {
  if (!Enabled()) return;
  const auto label = Object().GetComponent<Label>();
  const auto input = Object().GetComponent<Input>();
  // Without a label or an input there is nothing to write to, so it stops trying.
  if (!label && !input) return Enabled(false);
  const auto write = [&](const Str& text) {
    if (input)
      input->Hint = text;
    else
      label->Text = text;
  };
  // Shows nothing rather than the layout's sample text, and stays enabled, so that Update tries
  // again.
  if (!IES::IESTableManager::Contains("PrefabText")) return write("");
  int32_t id = 0;
  // A stringType such as "12" is looked up as a number, anything that doesn't parse as a name.
  const auto row = TryParse(stringType, id) ? IES::IESTableManager::GetClass("PrefabText", id)
                                            : IES::IESTableManager::GetClass("PrefabText", stringType);
  const Str text = row ? Str(Replace(row->GetStringOrDefault("Text"), "<nl>", "\n")) : Str("No string");
  // The error is logged once for each view, since it is switched off below even without a row.
  if (!row) {
    const auto parent = Object().Parent();
    engine::Log::Error(
        Format("[UILabelString - {0}] StringType is null - {1} ({2})", parent ? parent->Name : Str("none"), stringType, Object().Name));
  }
  write(text);
  Enabled(false);
}

void UILabelBuildInString::Awake() {
  const auto error = [&](const char* what) { engine::Log::Error(Format("{0} _ {1}", what, BuiltInTextClassId)); };
  if (BuiltInTextClassId < 1) return error("BuiltInTextClassId property is empty");
  const Str text = BuiltinTextDictionary::Get(BuiltInTextClassId);
  if (text.IsNull()) return error("Not Found builtInText class");
  const auto label = Object().GetComponent<Label>();
  if (!label) return error("Not Found label component");
  label->Text = text;
}

// A disabled UILabelString returns at once from ApplyText, so it can't write over the screen's
// text later.
void UILabelExtensions::DisablePrefabText(Label& label) {
  if (const auto text = label.Object().GetComponent<UILabelString>()) text->Enabled(false);
}

void UILabel_InputCount::Awake() { ListenToInput(*this, &UILabel_InputCount::OnRefreshInputCount); }
// With "abc" and a MaxCount of 20 it writes "3/20". It only shows the numbers and doesn't cut the
// text.
void UILabel_InputCount::OnRefreshInputCount() {
  const auto input = Object().GetComponent<Input>();
  const auto label = Label_TagetText ? Ptr<Label>(Label_TagetText) : Object().GetComponent<Label>();
  if (!input && !label) return;
  // An input's label only shows its value in the next frame.
  const Str& text = input && !Label_TagetText ? input->Value : label->Text;
  SetLabelText(Label_InputCount, Format("{0}/{1}", GetStringByteCount(text), MaxCount));
}

void UIInputLengthChecker::Awake() {
  // Read once, so a Limit that is changed later has no effect here. 0 means that there is none,
  // and nothing is cut.
  if (const auto input = Object().GetComponent<Input>()) maxLength_ = input->Limit;
  ListenToInput(*this, &UIInputLengthChecker::OnCheckInputValueLength);
}
void UIInputLengthChecker::OnCheckInputValueLength() {
  const auto input = Object().GetComponent<Input>();
  if (!input) return Logger::Log::Warn("UIInputLengthChecker", Format("There is no input on {0}", Object().Name));
  // Removes real line breaks and also a typed backslash with an "n". It comes before the cut, so
  // that they don't use up the limit.
  if (EraseInputLineDownText) input->Change(Replace(Replace(input->Value, "\n", ""), "\\n", ""));
  if (!EraseInputTextOverLength) return;
  if (maxLength_ == 0) return Logger::Log::Warn("UIInputLengthChecker", "You need to Set Input Limit Length!");
  input->Change(MaxTextLength(input->Value, maxLength_, GetStringByteCount));
}

// Layouts name them.
LAYOUT_CLASS(UILabelString);
LAYOUT_CLASS(UILabelBuildInString);
LAYOUT_CLASS(UILabel_InputCount);
LAYOUT_CLASS(UIInputLengthChecker);
