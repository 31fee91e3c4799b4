using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>Tells the card on the same object when it is pressed and released. In the game, scripts do this.</summary>
sealed class CardTouch : Component
{
    void OnPress(bool pressed) => Get<Card3DCameraMove>()?.SetPressState(pressed);
}
