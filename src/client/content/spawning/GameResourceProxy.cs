namespace Trelm.Content;

/// <summary>What a resource id stands for; the scripts fill it.</summary>
[Exposed]
public sealed class GameResourceProxy
{
    /// <summary>Path of the template.</summary>
    public string resPath = "";

    /// <summary>An <see cref="Trelm.Foundation.EPoolType"/>.</summary>
    public int poolType;

    /// <summary>Free instances that a pool of one template keeps.</summary>
    public int maxPoolSize;

    /// <summary>Seconds until an instance goes back by itself; below 0.01 it does not.</summary>
    public float resLifeTime;

    /// <summary>The effect category whose limit counts; 0 or less for none.</summary>
    public int category;
}
