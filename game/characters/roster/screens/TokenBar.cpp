#include "game/characters/roster/screens/TokenBar.h"

#include "engine/data/Format.h"

namespace Gavelon {

using namespace Theme;

static constexpr float TokenSize = 96, BarHeight = 60;

void TokenBar::Show(const CharacterConfig& config, const CharacterResponse& status) {
  const CharacterLevelProgression* next = config.GetLevelProgression(status.level + 1);
  GetObject().SetActive(next != nullptr);
  if (!next) return;
  const bool isFull = HasTokensForNextLevel(config, status);
  token->Load(config.TokenPhoto);
  bar->SetValue(isFull ? 1 : static_cast<float>(status.tokens) / static_cast<float>(next->tokens));
  bar->Fill = Surface(isFull ? Leaf : Amber, BarHeight / 2);
  amount->SetText(Format(isFull ? "<COLOR=#86F97A>{0}</COLOR>/{1}" : "{0}/{1}", status.tokens, next->tokens));
}

TokenBar& AddTokenBar(WidgetParent parent, std::string name) {
  auto& tokens = AddWidget<TokenBar>(parent, std::move(name)).Across(Anchor::Top, TokenSize);
  tokens.bar = AddProgressBar(tokens, "Bar").Across(Anchor::Left, BarHeight);
  tokens.bar->Track = Inset({Night.Edge, Night.Edge, Amber.Edge}, BarHeight / 2, 3);
  tokens.bar->Size.x = -TokenSize / 2;
  tokens.bar->GetObject().Position.x = TokenSize / 4;
  tokens.amount = AddOutlinedText(*tokens.bar, "Amount", "", Body).Filling();
  tokens.token = AddImage(tokens, "Token").At(Anchor::Left).Sized(TokenSize, TokenSize);
  return tokens;
}

}  // namespace Gavelon
