namespace Trelm.UI;

/// <summary>
/// Tells how much of the screen is covered by the notch of the device, so that the UI can leave this area free. The size is read once from
/// the key-value store.
/// </summary>
[Exposed]
public static class KivuFringe
{
    static bool bLoaded, bFringe;
    static int top, bottom;

    static KivuFringe() => App.RunEnded += static () =>
    {
        bLoaded = bFringe = false;
        top = bottom = 0;
    };

    /// <summary>Returns true if a notch covers a part of the screen at the top, at the bottom or at the left.</summary>
    /// <param name="top">Receives the number of covered pixels at the top.</param>
    /// <param name="bottom">Receives the number of covered pixels at the bottom.</param>
    public static bool IsFringe(out int top, out int bottom)
    {
        if (!bLoaded) Load();
        top = KivuFringe.top;
        bottom = KivuFringe.bottom;
        return bFringe;
    }

    /// <summary>Writes the stored sizes of all screen notches to the log.</summary>
    public static void DebugLog()
    {
        var stored = KeyValueStore.GetText("barRectList");
        if (stored.Length == 0) return;
        // The stored text is only the list. Put it into an object with the field listRects, because that is what Json.Read fills.
        var rects = Json.Read<ListRect>($"{{\"listRects\":{stored}}}").listRects;
        for (var i = 0; i < rects.Length; i++)
        {
            Log.Info($"{i} left: {rects[i].left}");
            Log.Info($"{i} right: {rects[i].right}");
            Log.Info($"{i} top: {rects[i].top}");
            Log.Info($"{i} bottom: {rects[i].bottom}");
        }
    }

    /// <summary>Reads the stored size of the notch. A missing or unreadable record means that there is no notch.</summary>
    static void Load()
    {
        bLoaded = true;
        var stored = KeyValueStore.GetText("barRect");
        if (stored.Length == 0) return;
        try
        {
            var rect = Json.Read<AdapatRect>(stored);
            if (rect is null) return;
            // A notch at the left only sets bFringe. Its size is not stored, because IsFringe() returns only those at the top and bottom.
            bFringe = rect.left > 0 || rect.top > 0 || rect.bottom > 0;
            if (!bFringe) return;
            top = rect.top;
            bottom = rect.bottom;
        }
        catch (System.Text.Json.JsonException)
        {
            Log.Warning("The stored size of the notch (barRect) is unreadable. The UI ignores the notch.");
        }
    }
}
