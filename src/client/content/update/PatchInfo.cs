namespace Trelm.Content;

/// <summary>Entry of the patch list for one patch archive.</summary>
public sealed class PatchInfo
{
    /// <summary>File name of the archive, which is also the last part of its download address.</summary>
    public string PatchName = "";

    /// <summary>MD5 hash of the archive as 32 lower-case hexadecimal digits.</summary>
    public string Md5 = "";

    public ulong FileSize;

    /// <summary>Revision that the content has after this patch was unpacked.</summary>
    public int RevisionNum;

    /// <summary>
    /// Name under which the downloaded archive is stored until it is unpacked. It differs from <see cref="PatchName"/> if an archive of
    /// another version has the same name.
    /// </summary>
    internal string TmpName { get; set; } = "";
}
