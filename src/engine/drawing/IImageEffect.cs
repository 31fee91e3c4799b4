namespace Trelm.Engine;

/// <summary>A component on a camera's object that works on the camera's finished picture, as long as it is live.</summary>
public interface IImageEffect
{
    /// <summary>Draws the picture anew; what is not drawn is missing.</summary>
    /// <param name="target">Null is the screen.</param>
    void OnImage(RenderTexture picture, RenderTexture? target);
}
