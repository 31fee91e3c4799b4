namespace Trelm.UI;

/// <summary>The text above a truck that has arrived.</summary>
public sealed class TruckEndAnimComp : Component
{
    [Exposed] public TextMesh? textMesh;

    [Exposed]
    public void SetText(string text)
    {
        if (textMesh.IsAlive()) textMesh.Text = text;
    }
}
