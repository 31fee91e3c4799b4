namespace Trelm.Battle;

/// <summary>Holds the renderer of the mark that scripts place on the target of a march.</summary>
[Exposed]
public sealed class MoveTargetHintCtrl : Component
{
    public Renderer? render;
}
