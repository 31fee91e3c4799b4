namespace Trelm.UI;

/// <summary>Tells how much of the screen is covered by the notch of the device. The value is read once from the key-value store.</summary>
[Exposed]
public static class KivuFringe
{
    static bool bLoaded, bFringe;
    static int top, bottom;

    static KivuFringe() => App.RunEnded += static () => (bLoaded, bFringe, top, bottom) = (false, false, 0, 0);

    /// <summary>Returns true if the screen has a notch, and how many pixels it covers at the top and at the bottom.</summary>
    public static bool IsFringe(out int top, out int bottom)
    {
        if (!bLoaded) Load();
        (top, bottom) = (KivuFringe.top, KivuFringe.bottom);
        return bFringe;
    }

    /// <summary>Writes all stored notch records to the log.</summary>
    public static void DebugLog()
    {
        var stored = KeyValueStore.GetText("barRectList");
        if (stored.Length == 0) return;
        var rects = Json.Read<ListRect>($"{{\"listRects\":{stored}}}").listRects;
        for (var i = 0; i < rects.Length; i++)
            foreach (var side in (ReadOnlySpan<(string, int)>)[("left", rects[i].left), ("right", rects[i].right), ("top", rects[i].top), ("bottom", rects[i].bottom)])
                Log.Info($"{i} {side.Item1}: {side.Item2}");
    }

    static void Load()
    {
        bLoaded = true;
        var stored = KeyValueStore.GetText("barRect");
        if (stored.Length == 0) return;
        try
        {
            var rect = Json.Read<AdapatRect>(stored);
            if (rect is not ({ left: > 0 } or { top: > 0 } or { bottom: > 0 })) return;
            bFringe = true;
            (top, bottom) = (rect.top, rect.bottom);
        }
        catch (System.Text.Json.JsonException) { Log.Warning("The stored notch record is not readable and counts as none."); }
    }
}
