using System.Globalization;
using System.Text;

namespace Trelm.UI;

/// <summary>
/// A line of text that is being edited, with a caret and a selection.
/// Typed text replaces the selection, and characters that consist of several code units are never split.
/// </summary>
sealed class EditLine
{
    public string Text { get; private set; } = "";

    /// <summary>Index in the text at which typed text is inserted.</summary>
    public int Caret { get; private set; }

    /// <summary>Index of the other end of the selection. It equals the caret when nothing is selected.</summary>
    public int Anchor { get; private set; }

    /// <summary>Index of the first selected code unit.</summary>
    public int Start => Math.Min(Caret, Anchor);

    /// <summary>Index after the last selected code unit. It equals <see cref="Start"/> when nothing is selected.</summary>
    public int End => Math.Max(Caret, Anchor);
    public string Selected => Text[Start..End];

    /// <summary>Replaces the whole text and moves the caret to its end.</summary>
    public void Set(string text)
    {
        Text = text;
        Caret = Anchor = text.Length;
    }

    /// <summary>Moves the caret. With select, the text between the old and the new position becomes selected.</summary>
    public void MoveTo(int index, bool select = false)
    {
        Caret = Math.Clamp(index, 0, Text.Length);
        if (!select) Anchor = Caret;
    }

    /// <summary>
    /// Returns the index of the next character, or of the previous one. At the end of the text, the index stays the same.
    /// </summary>
    public int IndexBeside(int index, bool forward)
    {
        if (forward) return index < Text.Length ? index + StringInfo.GetNextTextElementLength(Text, index) : index;
        // Only the length of a character that begins at an index can be read, so go through all characters from the start.
        var previous = 0;
        for (var i = 0; i < index; i += StringInfo.GetNextTextElementLength(Text, i)) previous = i;
        return previous;
    }

    /// <summary>
    /// Replaces the selection with typed text. Line breaks and tabs become spaces, and other control characters are left out.
    /// </summary>
    /// <param name="limit">Maximum number of characters in the line, or 0 for no limit. Text beyond it is left out.</param>
    public void Insert(string typed, int limit)
    {
        var accepted = new StringBuilder();
        // The typed text replaces the selection, so the selected characters do not count.
        var freeCount = limit > 0 ? limit - CountCharacters(Text) + CountCharacters(Selected) : int.MaxValue;
        for (int i = 0, length; i < typed.Length && freeCount > 0; i += length)
        {
            length = StringInfo.GetNextTextElementLength(typed, i);
            var isBreakOrTab = typed[i] is '\n' or '\t';
            if (char.IsControl(typed[i]) && !isBreakOrTab) continue;
            if (isBreakOrTab) accepted.Append(' ');
            else accepted.Append(typed, i, length);
            freeCount--;
        }
        Replace(accepted.ToString());
    }

    /// <summary>Deletes the selection. If nothing is selected, deletes the character after the caret or the one before it.</summary>
    public void Erase(bool forward)
    {
        if (Caret == Anchor) Caret = IndexBeside(Caret, forward);
        Replace("");
    }

    /// <summary>Replaces the selection, and moves the caret behind the new text.</summary>
    void Replace(string replacement)
    {
        var start = Start;
        Text = string.Concat(Text.AsSpan(0, start), replacement, Text.AsSpan(End));
        Caret = Anchor = start + replacement.Length;
    }

    /// <summary>Counts characters as the player sees them. Each of them can have several code units.</summary>
    static int CountCharacters(string text) => new StringInfo(text).LengthInTextElements;
}
