using System.Buffers;

namespace Trelm.UI;

/// <summary>
/// The printed text of a label, without its markup codes, and for each character its style and its index in the original text.
/// The codes are [RRGGBB] and [RRGGBBAA] for a colour, [-] for the colour before it, [b] [/b] for bold and [u] [/u] for underlined text.
/// Anything else in brackets is printed as it is.
/// </summary>
sealed class LabelText
{
    /// <summary>The Arabic vowel marks, and the small letter alef that is written above other letters.</summary>
    static readonly SearchValues<char> tashkeel = SearchValues.Create(
        "\u064B\u064C\u064D\u064E\u064F\u0650\u0651\u0652\u0653\u0654\u0655"
        + "\u0656\u0657\u0658\u0659\u065A\u065B\u065C\u065D\u065E\u065F\u0670");

    /// <summary>Length of the longest code, [RRGGBBAA].</summary>
    const int LongestCode = 10;

    /// <summary>All colours that markup codes set in this text.</summary>
    readonly List<Color> colors = [];

    /// <summary>The colour indices to which the next [-] codes return.</summary>
    readonly Stack<int> colorStack = new();

    // The following arrays have one value for each printed character.
    char[] chars = new char[256];

    /// <summary>For each character its index in the original text.</summary>
    int[] sourceIndices = new int[256];

    /// <summary>For each character the index of its colour in <see cref="colors"/>, or -1 for the colour of the label.</summary>
    int[] colorIndices = new int[256];
    bool[] bold = new bool[256], underlined = new bool[256];

    /// <summary>Number of printed characters. The arrays can be longer, because they are reused for the next text.</summary>
    int length;
    bool hasBold;

    public ReadOnlySpan<char> Text => chars.AsSpan(0, length);

    /// <summary>Tells for each character whether it is bold. Empty if no character is.</summary>
    public ReadOnlySpan<bool> Bold => hasBold ? bold.AsSpan(0, length) : default;

    /// <summary>Returns the index that a printed character has in the original text.</summary>
    public int SourceOf(int character) => sourceIndices[character];
    public bool IsUnderlined(int character) => underlined[character];

    /// <summary>
    /// Returns the colour that a markup code gives to a character. The result is false if the character has the colour of the label.
    /// </summary>
    public bool TryGetColor(int character, out Color color)
    {
        var index = colorIndices[character];
        color = index >= 0 ? colors[index] : default;
        return index >= 0;
    }

    /// <summary>
    /// Reads a text. Without codes, brackets are printed like other text. If the labels are switched to Arabic, vowel marks are left out
    /// and digits are replaced as the settings of <see cref="UILabel"/> say.
    /// </summary>
    public void Read(string text, bool withCodes)
    {
        length = 0;
        hasBold = false;
        colors.Clear();
        colorStack.Clear();
        if (chars.Length < text.Length) Grow(text.Length * 2);
        var isBold = false;
        var isUnderlined = false;
        var colorIndex = -1;
        for (var i = 0; i < text.Length; i++)
        {
            var c = text[i];
            if (c == '[' && withCodes)
            {
                var codeLength = ReadCode(text, i, ref isBold, ref isUnderlined, ref colorIndex);
                if (codeLength > 0)
                {
                    i += codeLength - 1;
                    continue;
                }
            }
            if (UILabel.IsArabic)
            {
                if (!UILabel.UseTashkeel && tashkeel.Contains(c)) continue;
                // U+0660 is the Eastern Arabic digit zero.
                if (UILabel.UseHinduNumber && char.IsAsciiDigit(c)) c = (char)(c - '0' + '\u0660');
            }
            chars[length] = c;
            sourceIndices[length] = i;
            colorIndices[length] = colorIndex;
            bold[length] = isBold;
            underlined[length] = isUnderlined;
            hasBold |= isBold;
            length++;
        }
    }

    /// <summary>Replaces the arrays with larger ones. Their content is lost, because the next text overwrites it anyway.</summary>
    void Grow(int capacity)
    {
        chars = new char[capacity];
        sourceIndices = new int[capacity];
        colorIndices = new int[capacity];
        bold = new bool[capacity];
        underlined = new bool[capacity];
    }

    /// <summary>Applies the markup code that begins at a bracket and returns its length, or 0 if the bracket begins no code.</summary>
    int ReadCode(string text, int start, ref bool isBold, ref bool isUnderlined, ref int colorIndex)
    {
        // Position of the closing bracket, counted from the opening one.
        var end = text.AsSpan(start, Math.Min(LongestCode, text.Length - start)).IndexOf(']');
        if (end < 0) return 0;
        switch (text.AsSpan(start + 1, end - 1))
        {
            case "b": isBold = true; break;
            case "/b": isBold = false; break;
            case "u": isUnderlined = true; break;
            case "/u": isUnderlined = false; break;
            // This code ends the last colour, and the one before applies again. -1 stands for the colour of the label.
            case "-": colorIndex = colorStack.TryPop(out var previousIndex) ? previousIndex : -1; break;
            // Color.TryParse also accepts colours that begin with '#', but these are no markup codes.
            case var digits when digits.Length is 6 or 8 && digits[0] != '#' && Color.TryParse(digits, out var color):
                colorStack.Push(colorIndex);
                colorIndex = colors.Count;
                colors.Add(color);
                break;
            default: return 0;
        }
        return end + 1;
    }
}
