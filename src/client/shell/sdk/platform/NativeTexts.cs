using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>Copies of texts for one native call: whoever is called keeps copies of its own.</summary>
readonly struct NativeTexts() : IDisposable
{
    readonly List<nint> blocks = [];

    /// <summary>The text as UTF-8 with a closing zero; null stays null.</summary>
    public nint Copy(string? text) => text is null ? 0 : Keep(Marshal.StringToCoTaskMemUTF8(text));

    /// <summary>A block of pointers to the texts, closed by a null.</summary>
    public nint Copy(IReadOnlyList<string>? texts)
    {
        if (texts is null) return 0;
        var list = Keep(Marshal.AllocCoTaskMem((texts.Count + 1) * nint.Size));
        for (var i = 0; i < texts.Count; i++) Marshal.WriteIntPtr(list, i * nint.Size, Copy(texts[i]));
        Marshal.WriteIntPtr(list, texts.Count * nint.Size, 0);
        return list;
    }

    public void Dispose()
    {
        foreach (var block in blocks) Marshal.FreeCoTaskMem(block);
    }

    nint Keep(nint block)
    {
        blocks.Add(block);
        return block;
    }
}
