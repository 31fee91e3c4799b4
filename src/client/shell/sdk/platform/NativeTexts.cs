using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>
/// Native copies of strings for the duration of one call. The called library makes its own copies of what it needs later.
/// </summary>
readonly struct NativeTexts() : IDisposable
{
    /// <summary>Addresses of the memory blocks to free afterwards.</summary>
    readonly List<nint> blocks = [];

    /// <summary>Copies a text as UTF-8 with a terminating zero. Null stays null.</summary>
    public nint Copy(string? text) => text is null ? 0 : Keep(Marshal.StringToCoTaskMemUTF8(text));

    /// <summary>Copies several texts and returns an array of pointers to them, which ends with a null pointer.</summary>
    public nint Copy(IReadOnlyList<string>? texts)
    {
        if (texts is null) return 0;
        var pointers = Keep(Marshal.AllocCoTaskMem((texts.Count + 1) * nint.Size));
        for (var i = 0; i < texts.Count; i++) Marshal.WriteIntPtr(pointers, i * nint.Size, Copy(texts[i]));
        Marshal.WriteIntPtr(pointers, texts.Count * nint.Size, 0);
        return pointers;
    }

    public void Dispose()
    {
        foreach (var block in blocks) Marshal.FreeCoTaskMem(block);
    }

    /// <summary>Remembers a block, so that <see cref="Dispose"/> frees it.</summary>
    nint Keep(nint block)
    {
        blocks.Add(block);
        return block;
    }
}
