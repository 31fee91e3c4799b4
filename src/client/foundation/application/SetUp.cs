namespace Trelm.Foundation;

/// <summary>Settings for a viewer that turns a 3D card with the gyroscope: its sensitivity, and its highest speeds.</summary>
public sealed class SetUp
{
    public float sensitivity = 10f, maxXspeed = 0.2f, maxYspeed = 0.5f;
}
