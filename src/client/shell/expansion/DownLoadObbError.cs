namespace Trelm.Shell;

/// <summary>The errors after which the first scene waits until the player retries.</summary>
public enum DownLoadObbError
{
    None = 0,

    /// <summary>The device has no network connection.</summary>
    NetWorkError = 1,

    /// <summary>The remote configuration could not be loaded, or does not describe the expansion file.</summary>
    GetBackDoorFileError = 2,

    /// <summary>The server has not told the length of the expansion file.</summary>
    GetObbFileLengthError = 3,
}
