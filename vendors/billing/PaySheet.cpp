#include "vendors/billing/PaySheet.h"

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "vendors/PhoneSheet.h"

namespace Vendors {

using namespace Engine;

namespace {

struct SheetTexts {
  std::string_view Language, Heading, Note, Pay, Cancel;
};
constexpr SheetTexts Translations[] = {
    {"en", "Confirm your purchase", "No money is taken", "Pay", "Cancel"},
    {"ja", "購入の確認", "実際の請求は発生しません", "支払う", "キャンセル"},
    {"ru", "Подтвердите покупку", "Деньги не списываются", "Оплатить", "Отмена"},
};

constexpr Color Paper = Theme::Hex(0xF3F4F6), Line = Theme::Hex(0xD9DBDF), Muted = Theme::Hex(0x6B6F76),
                Dark = Theme::Hex(0x25272B), Shadow = Theme::Hex(0x000000, 0.55f);
constexpr float Radius = 48, SheetHeight = 800, Margin = 64;

class PaySheet final : public Component {
 public:
  Ref<Widget> dim, sheet;
  Completion<bool> IsPaid;

  void Started() override { Slide(-Radius, 1, Ease::OutCubic); }
  void Update() override {
    if (System<Input>().WentDown(Key::Back)) Answer(false);
  }

  void Answer(bool isPaid) {
    sheet->Interactable = false;
    IsPaid.Complete(isPaid);
  }
  Tween SlideOut() { return Slide(-SheetHeight, 0, Ease::InCubic); }

 private:
  Tween Slide(float y, float dimming, Ease ease) {
    KillTweens(*dim);
    KillTweens(sheet->GetObject());
    TweenTo(*this, *dim, &Widget::Alpha, dimming, Theme::Smooth);
    return TweenTo(*this, sheet->GetObject(), &Object::Position, &Vector3::y, y, Theme::Smooth).SetEase(ease);
  }
};

Label& AddLine(Widget& parent, std::string name, std::string_view text, float size, Color color, Align align) {
  Label& label = AddText(parent, std::move(name), text, size, color);
  label.Style.horizontal = align;
  return label;
}

Button& AddFlatButton(Stack& sheet, std::string name, std::string_view caption, Color face, Color ink) {
  Button& button = AddWidget<Button>(sheet, std::move(name)).Across(Anchor::Center, 124);
  button.Face = Flat(face, 62);
  AddText(button, "Caption", caption, 44, ink).Filling(Theme::Tight).Style.weight = FontWeight::Bold;
  return button;
}

void AddProduct(Stack& sheet, const StoreProduct& product, std::string_view note) {
  Widget& row = AddWidget<Widget>(sheet, "Item").Across(Anchor::Center, 150);
  AddLine(row, "Product", product.Title, 52, Dark, Align::Start).At(Anchor::UpperLeft).Sized(680, 84).Style.weight =
      FontWeight::Bold;
  AddLine(row, "Price", product.PriceText, 52, Dark, Align::End).At(Anchor::UpperRight).Sized(250, 84).Style.weight =
      FontWeight::Bold;
  AddLine(row, "Note", note, 36, Muted, Align::Start).Across(Anchor::Bottom, 60);
}

// The sheet reaches below the screen, which hides its lower corners.
Stack& AddSheet(Widget& screen) {
  Stack& sheet = AddWidget<Stack>(screen, "Sheet").Across(Anchor::Bottom, SheetHeight, 0, -SheetHeight);
  sheet.Surface = Flat(Paper, Radius);
  sheet.Padding = Margin;
  sheet.Spacing = Theme::Gap;
  sheet.AlignLine = Align::Start;
  return sheet;
}

PaySheet& BuildPaySheet(Object& root, const StoreProduct& product) {
  const SheetTexts& texts = InDeviceLanguage(Translations);
  auto& paySheet = root.Add<PaySheet>();
  Widget& screen = AddWidget<Widget>(root, "PaySheet").Filling();
  screen.CatchesTaps = true;
  Box& dim = AddWidget<Box>(screen, "Dim").Filling();
  dim.Style = Flat(Shadow);
  dim.Alpha = 0;
  Stack& sheet = AddSheet(screen);
  AddLine(sheet, "Heading", texts.Heading, 40, Muted, Align::Start);
  AddWidget<Box>(sheet, "Rule").Across(Anchor::Center, 3).Style = Flat(Line);
  AddProduct(sheet, product, texts.Note);
  Button& pay = AddFlatButton(sheet, "Pay", texts.Pay, Dark, Paper);
  pay.IsCostly = true;
  pay.Clicked.Listen(paySheet, [&] { paySheet.Answer(true); });
  AddFlatButton(sheet, "Cancel", texts.Cancel, Line, Dark).Clicked.Listen(paySheet, [&] { paySheet.Answer(false); });
  paySheet.dim = dim;
  paySheet.sheet = sheet;
  return paySheet;
}

}  // namespace

Task<bool> ShowPaySheet(Ref<Owner> owner, StoreProduct product, std::function<void()> onPay) {
  co_await Until([] { return !System<Clock>().IsHeld(); });  // it would cover the button that closes an ad
  const Ref<Object> root = co_await OpenSheetScene(PaySheetScene);
  const Ref<PaySheet> sheet = BuildPaySheet(*root, product);
  const Task<bool> answer = sheet->IsPaid.Task();
  answer.Then([owner, onPay](const Task<bool>& isPaid) {
    if (owner && isPaid.HasSucceeded() && isPaid.Result()) onPay();
  });
  const bool isPaid = co_await answer;
  co_await sheet->SlideOut();
  co_await System<Scenes>().UnloadSceneOf(*root);
  co_return isPaid;
}

}  // namespace Vendors
