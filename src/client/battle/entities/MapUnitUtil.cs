namespace Trelm.Battle;

/// <summary>Adds units of the map to the registries and takes them out. No unit is registered yet.</summary>
public static class MapUnitUtil
{
    /// <summary>Releases every unit and empties the registries.</summary>
    public static void OnRestartGame() { }

    /// <inheritdoc cref="OnRestartGame"/>
    public static void OnChangeMap() { }
}
