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
        // The shader expects a size that is smaller by 0.01, and twice the position.
        return new((float)(widthRate - 0.01), (float)(heightRate - 0.01), (float)(2.0 * xOffsetRate), (float)(2.0 * yOffsetRate));
    }

    protected override void OnCreated()
    {
        var place = SpriteLocation(widthRate, xOffsetRate, heightRate, yOffsetRate);
        Log.Info("Vector4 " + place);
        if (Get<ParticleSystem>() is { } particles) particles.CustomData = place;
    }
}
