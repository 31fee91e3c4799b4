using System.Globalization;
using Trelm.Scripts;

namespace Trelm.UI;

/// <summary>Functions for rich texts: for splitting text into words, for reading colours, and for links and buttons.</summary>
public static class RichTextUtil
{
    /// <summary>
    /// Most characters from <see cref="FirstUnparted"/> on belong to scripts that write words without spaces, such as Thai and Chinese. The
    /// forms of Hebrew and Arabic letters, from <see cref="FirstForm"/> to <see cref="LastForm"/>, do not.
    /// </summary>
    const char FirstUnparted = '\u0E00', FirstForm = '\uFB00', LastForm = '\uFEFF';

    public static void SetRichText(RichText? richText, string text, int defaultFontSize, string defaultFontColor)
    {
        if (richText == null) return;
        if (RichTextManager.ParseRichSyntax(text, richText, defaultFontSize, defaultFontColor)) richText.Format();
        else richText.ClearRichElements();
    }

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
        return new(Share(0), Share(2), Share(4), text.Length == 8 ? Share(6) : 1f);

        float Share(int at) => byte.Parse(text.AsSpan(at, 2), NumberStyles.AllowHexSpecifier) / 255f;
    }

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

    internal static bool IsWord(char c) => char.IsAsciiLetterOrDigit(c) || c is '\n' or '[' or ']'
        || c > '\x7F' && (c < FirstUnparted || c is >= FirstForm and <= LastForm) && (char.IsLetterOrDigit(c) || LineBreaks.IsAttached(c));

    internal static void Split(string text, List<string> pieces)
    {
        text = text.Replace("\\n", "\n");
        for (var start = 0; start < text.Length;)
        {
            var end = start + 1;
            if (text[start] != ' ')
                while (end < text.Length && text[end] != ' ' && IsWord(text[end]) == IsWord(text[start])) end++;
            pieces.Add(text[start] == ' ' ? " " : text[start..end]);
            start = end;
        }
    }
}
