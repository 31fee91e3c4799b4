using System.Globalization;
using Trelm.Scripts;

namespace Trelm.UI;

/// <summary>Functions for rich texts: for splitting text into words, for reading colours, and for links and buttons.</summary>
public static class RichTextUtil
{
    /// <summary>Most characters from here on belong to scripts that write words without spaces, such as Thai and Chinese.</summary>
    const char FirstThaiCharacter = '\u0E00';

    /// <summary>The range of additional Hebrew and Arabic letters. Words of these scripts are separated by spaces.</summary>
    const char FirstHebrewOrArabicForm = '\uFB00', LastHebrewOrArabicForm = '\uFEFF';

    /// <summary>Shows a markup in a rich text. If the markup has a syntax error, the previous text stays visible.</summary>
    public static void SetRichText(RichText? richText, string text, int defaultFontSize, string defaultFontColor)
    {
        if (richText == null) return;
        if (RichTextManager.ParseRichSyntax(text, richText, defaultFontSize, defaultFontColor)) richText.Format();
        else richText.ClearRichElements();
    }

    /// <summary>Does the same as <see cref="SetRichText"/>.</summary>
    public static void SetSyntaxText(RichText? richText, string text, int defaultFontSize, string defaultFontColor) =>
        SetRichText(richText, text, defaultFontSize, defaultFontColor);

    /// <summary>Returns true when a character is part of a word. A word stays in one line if there is room for it.</summary>
    [Exposed] public static bool isSpecialChar(int c) => IsWord((char)c);

    /// <summary>Splits a text into words, single spaces, and runs of other characters.</summary>
    [Exposed]
    public static List<string> splitText(string text)
    {
        var pieces = new List<string>();
        Split(text, pieces);
        return pieces;
    }

    /// <summary>Reads a colour that is written as RRGGBB or RRGGBBAA. Returns white for a text of any other length.</summary>
    /// <exception cref="FormatException">The text has characters that are not hexadecimal digits.</exception>
    [Exposed]
    public static Color GetColorByString(string? text)
    {
        if (text is not { Length: 6 or 8 }) return Color.White;
        var alpha = text.Length == 8 ? ReadChannel(6) : 1f;
        return new(ReadChannel(0), ReadChannel(2), ReadChannel(4), alpha);

        float ReadChannel(int start) => byte.Parse(text.AsSpan(start, 2), NumberStyles.AllowHexSpecifier) / 255f;
    }

    /// <summary>Opens a web address in the browser.</summary>
    [Exposed] public static void OpenURL(string? url) => App.OpenUrl(url ?? "");

    /// <summary>
    /// Calls a function of the script table RichTextCallbackUtil, which contains all functions that the buttons of rich texts may call.
    /// </summary>
    [Exposed]
    public static void CallFunc(string? func)
    {
        if (func is null) return;
        using var function = LuaMgr.Running?.RichTextCallbackUtil?.GetFunction(func);
        LuaFunctionCallUtil.Call(function);
    }

    public static T? GetOrAddComponent<T>(GameObject? target) where T : Component, new() => target == null ? null : target.GetOrAdd<T>();

    public static void DestroyComponent<T>(GameObject? target) where T : Component
    {
        if (target != null) EngineObject.Destroy(target.Get<T>());
    }

    /// <summary>
    /// Returns true when a character is part of a word. Scripts without spaces between words, such as Chinese, have no words in this sense,
    /// so that their texts can break after any character.
    /// </summary>
    internal static bool IsWord(char c)
    {
        // A square bracket is part of the word beside it, so that both stay in the same line.
        // A line break is part of the words around it, too. The layout (RichText.HandleWord) divides them there.
        if (char.IsAscii(c)) return char.IsAsciiLetterOrDigit(c) || c is '\n' or '[' or ']';
        // Thai and most scripts after it in the character set, such as Chinese, have no spaces between words.
        var isHebrewOrArabic = c is >= FirstHebrewOrArabicForm and <= LastHebrewOrArabicForm;
        var hasSpacesBetweenWords = c < FirstThaiCharacter || isHebrewOrArabic;
        return hasSpacesBetweenWords && (char.IsLetterOrDigit(c) || LineBreaks.IsAttached(c));
    }

    /// <summary>Adds the words, single spaces and runs of other characters of a text to a list.</summary>
    internal static void Split(string text, List<string> pieces)
    {
        // A backslash followed by an n also stands for a line break.
        text = text.Replace("\\n", "\n");
        var start = 0;
        while (start < text.Length)
        {
            var end = start + 1;
            if (text[start] == ' ') pieces.Add(" ");
            else
            {
                var isWord = IsWord(text[start]);
                while (end < text.Length && text[end] != ' ' && IsWord(text[end]) == isWord) end++;
                pieces.Add(text[start..end]);
            }
            start = end;
        }
    }
}
