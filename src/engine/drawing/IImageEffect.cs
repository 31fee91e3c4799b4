namespace Trelm.Engine;

/// <summary>
/// A component that changes the finished picture of the camera on the same object. The effect applies while the component is enabled.
/// </summary>
public interface IImageEffect
{
    /// <summary>
    /// Draws the changed picture to the target. The implementation has to draw all of it, because nothing is copied automatically.
    /// </summary>
    /// <param name="target">The texture to draw to, or null for the screen.</param>
    void OnImage(RenderTexture picture, RenderTexture? target);
}
