using Trelm.UI;

namespace Trelm.Shell;

/// <summary>This part of the class measures the characters of a label, so that scripts can place images beside them.</summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>Sets the label's text and returns the positions of its characters, relative to the label's pivot.</summary>
    /// <param name="verts">Two points for each printed character: its bottom left and its top right corner.</param>
    /// <param name="indices">For each printed character, its index in the text.</param>
    public static void UpdateCharacterPosition(UILabel label, string? str, out List<Vector3> verts, out List<int> indices)
    {
        verts = [];
        indices = [];
        label.text = str ?? "";
        label.GetCharacterPositions(verts, indices);
        // The label measures its characters from its top left corner. Shift them, so that the pivot becomes the origin.
        var pivot = label.pivotOffset;
        Vector3 offset = new(-label.width * pivot.X, label.height * (1f - pivot.Y), 0f);
        for (var i = 0; i < verts.Count; i++) verts[i] += offset;
    }

    /// <summary>
    /// Returns the centre of a character, relative to the label's pivot. If the character is not printed, returns the centre of the last
    /// printed one.
    /// </summary>
    /// <param name="index">Index of the character in the text.</param>
    public static Vector2 CalculateSinglePosition(UILabel label, string? text, int index)
    {
        UpdateCharacterPosition(label, text, out var verts, out var indices);
        if (verts.Count == 0) throw new ArgumentException("The text has no visible character, so there is no position.", nameof(text));
        var printedIndex = indices.IndexOf(index);
        if (printedIndex < 0) printedIndex = indices.Count - 1;
        var bottomLeft = verts[printedIndex * 2];
        var topRight = verts[printedIndex * 2 + 1];
        var centre = (bottomLeft + topRight) / 2f;
        return new(centre.X, centre.Y);
    }

    /// <summary>
    /// Returns the size of a box that contains the printed text and the label's pivot. If the pivot is at the left side of the label, the
    /// width is the distance from there to the end of the longest line.
    /// </summary>
    public static Vector2 CalculatePrintedSize(UILabel label, string? text)
    {
        UpdateCharacterPosition(label, text, out var verts, out _);
        // The positions are relative to the pivot. So the box begins as a point at the pivot, and grows until it contains all characters.
        Vector3 min = default, max = default;
        foreach (var corner in verts)
        {
            min = Vector3.Min(min, corner);
            max = Vector3.Max(max, corner);
        }
        return new(max.X - min.X, max.Y - min.Y);
    }
}
