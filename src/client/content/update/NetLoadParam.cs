namespace Trelm.Content;

/// <summary>A file to download and what proves that it has arrived whole.</summary>
public struct NetLoadParam
{
    public string Url;

    /// <summary>Name under which the owner of the queue stores the file.</summary>
    public string FileName;

    /// <summary>Attempts in all.</summary>
    public int MaxTryCount;

    /// <summary>32 lower-case hexadecimal digits; empty skips the check.</summary>
    public string Md5;

    public ulong Size;
}
