namespace Trelm.Engine;

/// <summary>
/// The camera, light and time values that every shader can read. The fields must have the same order as the block <c>Frame</c> in
/// shaders/prelude.glsl.
/// </summary>
record struct FrameValues
{
    public Matrix View, Projection, ViewProjection;

    /// <summary>Position of the camera; w is 1 for an orthographic camera, else 0.</summary>
    public Vector4 CameraPosition;

    /// <summary>Width and height of the target in pixels, and one divided by each.</summary>
    public Vector4 Screen;

    /// <summary>Game time in seconds, its sine, the duration of this frame, and real time.</summary>
    public Vector4 Time;

    /// <summary>Direction from the scene towards the sun.</summary>
    public Vector4 SunDirection;
    public Vector4 SunColor, AmbientSky, AmbientEquator, AmbientGround, FogColor;

    /// <summary>The <see cref="FogMode"/> (0 is off), density, start distance and end distance.</summary>
    public Vector4 Fog;
}
