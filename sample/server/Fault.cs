namespace Trelm.Sample.Server;

/// <summary>The ways in which the server can make a request fail.</summary>
public enum Fault
{
    /// <summary>The response is complete, but its body lacks the last byte of the file.</summary>
    ShortBody,
    /// <summary>The connection is closed in the middle of the body.</summary>
    CutBody,
    /// <summary>The body has the right length but one wrong byte, so its digest differs.</summary>
    WrongDigest,
    NotFound,
    /// <summary>Instead of the file comes an HTML page, like the login page of a public network.</summary>
    LoginPage,
    /// <summary>Half of the body is sent. Then nothing more comes until the client gives up.</summary>
    Stall,
    /// <summary>The whole file is sent although the client asked for a part of it.</summary>
    IgnoredRange,
    /// <summary>
    /// The archive is truncated, and the patch list names the size and digest of the truncated file. Only unpacking it fails.
    /// </summary>
    BrokenArchive,
}
