namespace Trelm.Engine;

/// <summary>What every shader knows of the camera, the light and the time; laid out as in the shader prelude.</summary>
record struct FrameValues
{
    public Matrix View, Projection, ViewProjection;

    /// <summary>w is 1 for an orthographic camera.</summary>
    public Vector4 CameraPosition;

    /// <summary>Width and height of the target in pixels, and one divided by each.</summary>
    public Vector4 Screen;

    /// <summary>Game time, its sine, the frame's delta, real time.</summary>
    public Vector4 Time;

    /// <summary>Towards the light.</summary>
    public Vector4 SunDirection;
    public Vector4 SunColor, AmbientSky, AmbientEquator, AmbientGround, FogColor;

    /// <summary>Kind (0 is none), density, start, end.</summary>
    public Vector4 Fog;
}
