namespace Trelm.Map;

/// <summary>A village in play. So far what others tell it.</summary>
public sealed class AreaInstance(Area area)
{
    public Area area { get; } = area;

    /// <summary>The territory that it belongs to.</summary>
    public int unionId;
    public bool isBlinking;
}
