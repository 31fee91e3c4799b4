namespace Trelm.Sample.Server;

/// <summary>The ways in which the server can fail a request.</summary>
public enum Fault
{
    /// <summary>A whole answer that lacks the file's last byte.</summary>
    ShortBody,
    /// <summary>The connection breaks in the middle of the body.</summary>
    CutBody,
    /// <summary>A body of the right length with a wrong byte.</summary>
    WrongDigest,
    NotFound,
    /// <summary>Somebody else answers: the login page of a public network.</summary>
    LoginPage,
    /// <summary>Half the body comes, then nothing more until the client gives up.</summary>
    Stall,
    /// <summary>The whole file comes although a part of it was asked for.</summary>
    IgnoredRange,
    /// <summary>A damaged archive for which the patch list names the right size and digest.</summary>
    BrokenArchive,
}
