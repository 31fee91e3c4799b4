using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>Tells a card when it is touched, as the scripts of a screen would.</summary>
sealed class CardTouch : Component
{
    void OnPress(bool pressed) => Get<Card3DCameraMove>()?.SetPressState(pressed);
}
