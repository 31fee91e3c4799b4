namespace Trelm.Content;

/// <summary>One patch archive.</summary>
public sealed class PatchInfo
{
    /// <summary>File name, also the last part of the address.</summary>
    public string PatchName = "";

    /// <summary>32 lower-case hexadecimal digits.</summary>
    public string Md5 = "";

    public ulong FileSize;

    /// <summary>The revision that the archive brings its version to.</summary>
    public int RevisionNum;

    /// <summary>Where the archive waits for its unpacking: two versions of one run may have archives of the same name.</summary>
    internal string TmpName { get; set; } = "";
}
