namespace Trelm.Map;

// Roads, and the targets that the territories' borders are drawn into.
public sealed partial class World2D
{
    /// <summary>The borders over the ground in view, and with level 1 how strong they are.</summary>
    public RenderTexture? borderRT { get; private set; }

    /// <inheritdoc cref="borderRT"/>
    public RenderTexture? borderRTAlpha { get; private set; }

    public int borderRenderLevel { get; private set; } = -1;

    /// <param name="level">1 draws colour and strength apart, 0 together.</param>
    [Exposed] public void InitBorderRender(int level, int downScale) { }

    /// <param name="height">The camera's.</param>
    void DrawAreaPath(bool isThumbnail, bool isCameraOn, float height) { }

    /// <inheritdoc cref="DrawAreaPath"/>
    void PreRenderAreaBorder(bool isCameraOn, float height) { }
}
