namespace Trelm.Map;

// Lines between the cities of the global map, and trenches.
public sealed partial class World2D
{
    /// <summary>Server time in seconds until which trenches show.</summary>
    public static float trenchEndTime = -1f;
    public static bool trenchVisible = true;

    /// <summary>Shows the global map; null until it is looked for.</summary>
    public Camera? globalMapCamera { get; private set; }

    [Exposed] public static void SetTrenchEndTime(int seconds) => (trenchVisible, trenchEndTime) = (true, seconds);

    [Exposed] public void UpdateTrenchLines() { }

    [Exposed] public void SetCityLineVisible(bool visible) => showCityLine = visible;

    /// <summary>Lets a route light up, given by pairs of cities.</summary>
    /// <param name="time">Seconds from its start to its end.</param>
    [Exposed] public void ShowCustomCityLines(List<Int2> pairs, float time) { }

    /// <summary>Lets the lines between these pairs of cities flow.</summary>
    [Exposed] public void UpdateGlobalMapHightlightCity(List<Int2> pairs) { }

    /// <summary>The row of the screen on which a row of the bent global map would stand if it were flat.</summary>
    [Exposed] public float CalculateOriginScreenY(float row) => row;

    void RefreshGlobalMapCamera() { }
    void UpdateGlobalMapCityLines(bool isGlobalMap) { }
    void DrawTrenchLines(int layer) { }
}
