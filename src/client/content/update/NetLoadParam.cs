namespace Trelm.Content;

/// <summary>Describes a file to download, with the size and digest that prove that it is complete.</summary>
public struct NetLoadParam
{
    public string Url;

    /// <summary>Name under which the finished file is stored. The download itself does not use it.</summary>
    public string FileName;

    /// <summary>Maximum number of attempts, including the first.</summary>
    public int MaxTryCount;

    /// <summary>MD5 digest as 32 lower-case hexadecimal digits. If it is empty, the digest is not checked.</summary>
    public string Md5;

    /// <summary>Size in bytes.</summary>
    public ulong Size;
}
