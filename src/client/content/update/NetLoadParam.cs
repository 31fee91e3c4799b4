namespace Trelm.Content;

/// <summary>Describes a file to download. Its size and its MD5 hash are used to check whether the download is complete.</summary>
public struct NetLoadParam
{
    public string Url;

    /// <summary>Name under which the finished file is stored. The download itself does not use it.</summary>
    public string FileName;

    /// <summary>Maximum number of attempts, including the first.</summary>
    public int MaxTryCount;

    /// <summary>MD5 hash as 32 lower-case hexadecimal digits. If it is empty, only the size is checked.</summary>
    public string Md5;

    /// <summary>Size of the file in bytes.</summary>
    public ulong Size;
}
