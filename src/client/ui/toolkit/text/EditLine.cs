using System.Globalization;
using System.Text;

namespace Trelm.UI;

/// <summary>A line of text while it is edited. What is selected gives way to what is typed, and no character is ever torn apart.</summary>
sealed class EditLine
{
    public string Text { get; private set; } = "";

    /// <summary>Where the next letter goes.</summary>
    public int Caret { get; private set; }

    /// <summary>The other end of the selection; the caret itself where nothing is selected.</summary>
    public int Anchor { get; private set; }

    public int Start => Math.Min(Caret, Anchor);
    public int End => Math.Max(Caret, Anchor);
    public string Selected => Text[Start..End];

    /// <summary>Takes another text; the caret goes to its end.</summary>
    public void Set(string text)
    {
        Text = text;
        Caret = Anchor = text.Length;
    }

    public void MoveTo(int place, bool select = false)
    {
        Caret = Math.Clamp(place, 0, Text.Length);
        if (!select) Anchor = Caret;
    }

    /// <summary>The place one character further, or one back.</summary>
    public int Beside(int place, bool forward)
    {
        if (forward) return place < Text.Length ? place + StringInfo.GetNextTextElementLength(Text, place) : place;
        var before = 0;
        for (var at = 0; at < place; at += StringInfo.GetNextTextElementLength(Text, at)) before = at;
        return before;
    }

    /// <param name="limit">The most characters the line may have; 0 for any number.</param>
    public void Insert(string typed, int limit)
    {
        var kept = new StringBuilder();
        var room = limit > 0 ? limit - Count(Text) + Count(Selected) : int.MaxValue;
        for (int at = 0, length; at < typed.Length && room > 0; at += length)
        {
            length = StringInfo.GetNextTextElementLength(typed, at);
            if (typed[at] is '\n' or '\t') kept.Append(' ');
            else if (!char.IsControl(typed[at])) kept.Append(typed, at, length);
            else continue;
            room--;
        }
        Replace(kept.ToString());
    }

    /// <summary>Takes out the selection, or else the character before or behind the caret.</summary>
    public void Erase(bool forward)
    {
        if (Caret == Anchor) Caret = Beside(Caret, forward);
        Replace("");
    }

    void Replace(string with)
    {
        var start = Start;
        Text = string.Concat(Text.AsSpan(0, start), with, Text.AsSpan(End));
        Caret = Anchor = start + with.Length;
    }

    static int Count(string text) => new StringInfo(text).LengthInTextElements;
}
