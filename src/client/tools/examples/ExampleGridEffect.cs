using Trelm.UI;

namespace Trelm.Tools;

/// <summary>Places the children of a grid once, which plays the grid's entrance.</summary>
public sealed class ExampleGridEffect : Component
{
    public GridLayout? m_UIGrid;

    protected override void OnStarted() => m_UIGrid!.Reposition();
}
