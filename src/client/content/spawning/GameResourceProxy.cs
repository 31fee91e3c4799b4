namespace Trelm.Content;

/// <summary>Describes the resource that a resource id stands for. The scripts provide the values.</summary>
[Exposed]
public sealed class GameResourceProxy
{
    /// <summary>Asset path of the template.</summary>
    public string resPath = "";

    /// <summary>Pool for the instances: a value of <see cref="EPoolType"/>.</summary>
    public int poolType;

    /// <summary>Number of unused instances that are kept. Only used for <see cref="EPoolType.GameObjPool"/>.</summary>
    public int maxPoolSize;

    /// <summary>Seconds after which an instance is released automatically. Below 0.01, this never happens.</summary>
    public float resLifeTime;

    /// <summary>Effect category that limits the number of instances. 0 or less means none.</summary>
    public int category;
}
