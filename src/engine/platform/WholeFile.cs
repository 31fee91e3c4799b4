namespace Trelm.Engine;

/// <summary>Writes files of which others find the old state or the new one, never a half: not after a crash, and not while they read.</summary>
public static class WholeFile
{
    /// <param name="flush">Waits for the disk, so that the file is whole even when the device loses its power.</param>
    public static void Replace(string path, Action<FileStream> write, bool flush = false)
    {
        var beside = path + ".new";
        // fails while another process is at it, whose file must stay
        using var file = new FileStream(beside, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        try
        {
            write(file);
            if (flush) file.Flush(flushToDisk: true);
            File.Move(beside, path, overwrite: true);
        }
        catch
        {
            // most of all on a full disk
            File.Delete(beside);
            throw;
        }
    }
}
