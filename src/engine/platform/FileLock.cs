namespace Trelm.Engine;

/// <summary>
/// A lock for files that several running copies of the game share. Only one process can hold the lock at a time. The system releases it
/// when this process ends, even if it crashes.
/// </summary>
public static class FileLock
{
    /// <summary>Milliseconds between two attempts to take the lock.</summary>
    const int RetryInterval = 10;

    /// <summary>
    /// The error codes for a file that another process has locked. Any other error means that the lock file cannot be written at all.
    /// </summary>
    const int LockedOnLinux = 11, LockedOnMac = 35, LockedOnWindows = unchecked((int)0x80070020);

    /// <summary>
    /// Takes the lock, or returns null if another process holds it. If the lock file cannot be written at all, every caller gets the lock.
    /// </summary>
    /// <param name="path">The lock file. It is only used for the lock, and is never deleted.</param>
    /// <param name="timeOut">Milliseconds to wait while another process holds the lock.</param>
    public static IDisposable? Take(string path, int timeOut = 0)
    {
        for (; ; timeOut -= RetryInterval)
        {
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException exception) when (exception.HResult is LockedOnLinux or LockedOnMac or LockedOnWindows)
            {
                if (timeOut <= 0) return null;
                Thread.Sleep(RetryInterval);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { return Stream.Null; }
        }
    }
}
