namespace Trelm.Content;

/// <summary>Entry of the patch list for one patch archive.</summary>
public sealed class PatchInfo
{
    /// <summary>File name of the archive, which is also the last part of its download address.</summary>
    public string PatchName = "";

    /// <summary>MD5 digest of the archive as 32 lower-case hexadecimal digits.</summary>
    public string Md5 = "";

    public ulong FileSize;

    /// <summary>Revision of the content after this patch has been applied.</summary>
    public int RevisionNum;

    /// <summary>
    /// File name of the downloaded archive until it is unpacked. It differs from <see cref="PatchName"/> if
    /// another version has an archive of that name.
    /// </summary>
    internal string TmpName { get; set; } = "";
}
