namespace Trelm.Engine;

/// <summary>
/// Replaces files as a whole. Other processes read either the old or the new content, never a half-written file, even after a crash.
/// </summary>
public static class WholeFile
{
    /// <param name="flush">True to wait until the disk has stored the file, so that it survives a power failure.</param>
    public static void Replace(string path, Action<FileStream> write, bool flush = false)
    {
        var newPath = path + ".new";
        // This throws while another process writes the same file. It stands outside of the try block, which would delete the other's file.
        using var file = new FileStream(newPath, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        try
        {
            write(file);
            if (flush) file.Flush(flushToDisk: true);
            File.Move(newPath, path, overwrite: true);
        }
        catch
        {
            // Delete the incomplete file. Its space is needed most of all when the disk is full.
            File.Delete(newPath);
            throw;
        }
    }
}
