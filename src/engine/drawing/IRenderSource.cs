namespace Trelm.Engine;

/// <summary>Whoever brings draws of its own to every picture, such as renderers and the panels of the UI.</summary>
public interface IRenderSource
{
    /// <summary>Adds what this camera is to draw now. The material's render queue decides the place among all other draws.</summary>
    void Collect(Camera camera, DrawList draws);
}
