namespace Trelm.Engine;

/// <summary>Adds draws to the pictures of all cameras, for example the panels of the user interface.</summary>
public interface IRenderSource
{
    /// <summary>
    /// Adds everything that the camera has to draw now. The render queue of the materials determines the order among all draws.
    /// </summary>
    void Collect(Camera camera, DrawList draws);
}
