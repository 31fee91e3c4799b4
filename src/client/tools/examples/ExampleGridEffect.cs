using Trelm.UI;

namespace Trelm.Tools;

/// <summary>Example of a grid's entrance animation. Laying out the grid at the start plays the animation once.</summary>
public sealed class ExampleGridEffect : Component
{
    public GridLayout? m_UIGrid;

    protected override void OnStarted() => m_UIGrid!.Reposition();
}
