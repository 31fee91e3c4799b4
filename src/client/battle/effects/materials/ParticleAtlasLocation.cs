namespace Trelm.Battle;

/// <summary>Tells the shader of a particle system which picture to show from an atlas, a texture that contains several pictures.</summary>
public sealed class ParticleAtlasLocation : Component
{
    double widthRate = 2.0, xOffsetRate = 2.0, heightRate = 2.0, yOffsetRate = 2.0;

    /// <summary>Stores the size and position of the picture, and converts them to the values that are passed to the shader.</summary>
    /// <returns>The size in X and Y, and the position in Z and W.</returns>
    public Vector4 SpriteLocation(double widthRate, double xOffsetRate, double heightRate, double yOffsetRate)
    {
        this.widthRate = widthRate;
        this.xOffsetRate = xOffsetRate;
        this.heightRate = heightRate;
        this.yOffsetRate = yOffsetRate;
        const double SizeReduction = 0.01, PositionFactor = 2.0;
        return new(
            (float)(widthRate - SizeReduction), (float)(heightRate - SizeReduction),
            (float)(PositionFactor * xOffsetRate), (float)(PositionFactor * yOffsetRate));
    }

    protected override void OnCreated()
    {
        var place = SpriteLocation(widthRate, xOffsetRate, heightRate, yOffsetRate);
        Log.Info("Vector4 " + place);
        if (Get<ParticleSystem>() is { } particles) particles.CustomData = place;
    }
}
