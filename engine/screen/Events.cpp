/*
 * Translates SDL's events into calls on the game's systems, with pointer positions converted by
 * the caller's toCanvas. Two further functions work the other way and carry the game's state to
 * SDL: whether a text is being entered, and what was copied. Nothing is stored here; the state
 * lives in the systems and in SDL.
 */
#include "engine/screen/Events.h"

#include "engine/core/AppEvents.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/ui/Input.h"
#include "engine/ui/TextInput.h"

namespace Engine {
namespace {

// Escape and Android's back button are the same key to the game. Unlisted keys aren't dropped but
// arrive as Other.
Key KeyOf(SDL_Keycode code) {
  switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
      return Key::Back;
    case SDLK_SPACE:
      return Key::Space;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return Key::Enter;
    case SDLK_BACKSPACE:
      return Key::Backspace;
    case SDLK_LEFT:
      return Key::Left;
    case SDLK_RIGHT:
      return Key::Right;
    case SDLK_UP:
      return Key::Up;
    case SDLK_DOWN:
      return Key::Down;
    default:
      return Key::Other;
  }
}

void PassWindowEvent(Uint8 what) {
  AppEvents& app = System<AppEvents>();
  if (what == SDL_WINDOWEVENT_FOCUS_GAINED) app.GotFocus();
  if (what == SDL_WINDOWEVENT_FOCUS_LOST) app.LostFocus();
  if (what == SDL_WINDOWEVENT_MINIMIZED) app.Paused();
  if (what == SDL_WINDOWEVENT_RESTORED) app.Resumed();
}

}  // namespace

void PassEvent(const SDL_Event& event, const std::function<Vector2(Vector2)>& toCanvas) {
  Input& input = System<Input>();
  const auto mouse = [&] {
    int x = 0, y = 0;
    SDL_GetMouseState(&x, &y);
    return toCanvas({float(x), float(y)});
  };
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT)
        input.PointerDown(toCanvas({float(event.button.x), float(event.button.y)}));
      else
        input.KeyDown(Key::Other);
      break;
    case SDL_MOUSEMOTION:
      input.PointerMove(toCanvas({float(event.motion.x), float(event.motion.y)}));
      break;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT)
        input.PointerUp(toCanvas({float(event.button.x), float(event.button.y)}));
      else
        input.KeyUp(Key::Other);
      break;
    case SDL_MOUSEWHEEL:
      // The position comes from SDL's mouse state, as the wheel event is used for its amount
      // alone.
      input.Wheel(mouse(), event.wheel.preciseY);
      break;
    case SDL_KEYDOWN:
      input.KeyDown(KeyOf(event.key.keysym.sym));
      break;
    case SDL_KEYUP:
      input.KeyUp(KeyOf(event.key.keysym.sym));
      break;
    case SDL_TEXTINPUT:
      input.EnterText(event.text.text);
      break;
    case SDL_WINDOWEVENT:
      PassWindowEvent(event.window.event);
      break;
    // Phones announce the background this way; on a desktop, minimizing the window leads to the
    // same Paused().
    case SDL_APP_WILLENTERBACKGROUND:
      System<AppEvents>().Paused();
      break;
    case SDL_APP_DIDENTERFOREGROUND:
      System<AppEvents>().Resumed();
      break;
    case SDL_APP_LOWMEMORY:
      System<AppEvents>().LowMemory();
      break;
    case SDL_QUIT:
      System<PlatformInfo>().WantsToQuit = true;
      break;
    default:
      break;
  }
}

void FollowTextFocus() {
  const bool isWanted = bool(System<Input>().Focus());
  // Comparing with SDL's own state makes repeated calls harmless: text input is started or stopped
  // only when the focus has changed it.
  if (isWanted == bool(SDL_IsTextInputActive())) return;
  isWanted ? SDL_StartTextInput() : SDL_StopTextInput();
}

void PassClipboard() {
  std::string& copied = System<PlatformInfo>().Clipboard;
  // The exchange empties the game's copy, so a text is passed on once. Otherwise the next call
  // would overwrite what another program has copied since.
  if (!copied.empty()) SDL_SetClipboardText(std::exchange(copied, {}).c_str());
}

}  // namespace Engine
