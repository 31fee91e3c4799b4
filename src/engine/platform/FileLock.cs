namespace Trelm.Engine;

/// <summary>Lets one window at a time do something with files; a window that ends in any way gives it back.</summary>
public static class FileLock
{
    const int Interval = 10;

    /// <summary>How systems call a file that is taken. Any other error means that nobody can write here, as on a disk that has failed.</summary>
    const int Held = 11, HeldOnMac = 35, HeldOnWindows = unchecked((int)0x80070020);

    /// <summary>Null while another window holds it. Where nothing can be written, nobody does.</summary>
    /// <param name="path">A file that serves for nothing else, and stays.</param>
    /// <param name="patience">Milliseconds to wait for the other window.</param>
    public static IDisposable? Take(string path, int patience = 0)
    {
        for (; ; patience -= Interval)
        {
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException exception) when (exception.HResult is Held or HeldOnMac or HeldOnWindows)
            {
                if (patience <= 0) return null;
                Thread.Sleep(Interval);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { return Stream.Null; }
        }
    }
}
