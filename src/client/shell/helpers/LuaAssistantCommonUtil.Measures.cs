using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Where the letters of a label lie, so that scripts can put pictures beside them.</summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>Shows a text and measures it, from the label's pivot.</summary>
    /// <param name="verts">Two points for each printed character: its left and its right edge.</param>
    /// <param name="indices">Where the printed characters stand in the text.</param>
    public static void UpdateCharacterPosition(UILabel label, string? str, out List<Vector3> verts, out List<int> indices)
    {
        (verts, indices) = ([], []);
        label.text = str ?? "";
        label.GetCharacterPositions(verts, indices);
        var pivot = label.pivotOffset;
        Vector3 offset = new(-label.width * pivot.X, label.height * (1f - pivot.Y), 0f);
        for (var i = 0; i < verts.Count; i++) verts[i] += offset;
    }

    /// <summary>The middle of a character, or of the last printed one for a character that is not printed.</summary>
    public static Vector2 CalculateSinglePosition(UILabel label, string? text, int index)
    {
        UpdateCharacterPosition(label, text, out var verts, out var indices);
        if (verts.Count == 0) throw new ArgumentException("The text prints no character, so that there is no position.", nameof(text));
        var place = indices.IndexOf(index);
        if (place < 0) place = indices.Count - 1;
        var middle = (verts[place * 2] + verts[place * 2 + 1]) / 2f;
        return new(middle.X, middle.Y);
    }

    /// <summary>The size of a box that holds the text and the label's pivot.</summary>
    public static Vector2 CalculatePrintedSize(UILabel label, string? text)
    {
        UpdateCharacterPosition(label, text, out var verts, out _);
        Vector3 min = default, max = default;
        foreach (var corner in verts) (min, max) = (Vector3.Min(min, corner), Vector3.Max(max, corner));
        return new(max.X - min.X, max.Y - min.Y);
    }
}
