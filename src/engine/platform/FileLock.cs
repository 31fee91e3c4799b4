namespace Trelm.Engine;

/// <summary>
/// A lock on files that several windows of the game share. Only one window can hold it at a time. The system releases it when a window ends
/// in any way, even by a crash.
/// </summary>
public static class FileLock
{
    /// <summary>Milliseconds between two attempts to take the lock.</summary>
    const int RetryInterval = 10;

    /// <summary>
    /// The error codes of Linux, macOS and Windows for a file that somebody else has locked. Any other error means that nobody can write
    /// the file, for example because the disk has failed.
    /// </summary>
    const int LockedOnLinux = 11, LockedOnMac = 35, LockedOnWindows = unchecked((int)0x80070020);

    /// <summary>
    /// Takes the lock, or returns null while another window holds it. Where nothing can be written, every caller gets the lock.
    /// </summary>
    /// <param name="path">The lock file. It has no other purpose and is never deleted.</param>
    /// <param name="patience">Milliseconds to wait for another window that holds the lock.</param>
    public static IDisposable? Take(string path, int patience = 0)
    {
        for (; ; patience -= RetryInterval)
        {
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException exception) when (exception.HResult is LockedOnLinux or LockedOnMac or LockedOnWindows)
            {
                if (patience <= 0) return null;
                Thread.Sleep(RetryInterval);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { return Stream.Null; }
        }
    }
}
