namespace Trelm.Battle;

/// <summary>Tells the shader of a particle system which picture to show from an atlas, a texture that contains several pictures.</summary>
public sealed class ParticleAtlasLocation : Component
{
    double widthRate = 2.0, xOffsetRate = 2.0, heightRate = 2.0, yOffsetRate = 2.0;

    /// <summary>Stores the size and position of the picture, and returns them for the shader: size (XY) and position (ZW).</summary>
    public Vector4 SpriteLocation(double widthRate, double xOffsetRate, double heightRate, double yOffsetRate)
    {
        this.widthRate = widthRate;
        this.xOffsetRate = xOffsetRate;
        this.heightRate = heightRate;
        this.yOffsetRate = yOffsetRate;
        // The values for the shader have a format of their own: the size without a margin, and the position in half units.
        const double Margin = 0.01, HalfUnitsPerUnit = 2.0;
        return new(
            (float)(widthRate - Margin), (float)(heightRate - Margin),
            (float)(HalfUnitsPerUnit * xOffsetRate), (float)(HalfUnitsPerUnit * yOffsetRate));
    }

    protected override void OnCreated()
    {
        var place = SpriteLocation(widthRate, xOffsetRate, heightRate, yOffsetRate);
        Log.Info("Vector4 " + place);
        if (Get<ParticleSystem>() is { } particles) particles.CustomData = place;
    }
}
