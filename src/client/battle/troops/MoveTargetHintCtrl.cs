namespace Trelm.Battle;

/// <summary>Holds the mark that the scripts put on a march's target.</summary>
[Exposed]
public sealed class MoveTargetHintCtrl : Component
{
    public Renderer? render;
}
