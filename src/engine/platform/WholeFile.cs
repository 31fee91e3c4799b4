namespace Trelm.Engine;

/// <summary>
/// Replaces files as a whole. Other processes read either the old or the new content, never a half-written file, even after a crash.
/// </summary>
public static class WholeFile
{
    /// <param name="flush">True to wait until the disk has stored the file, so that it survives a power failure.</param>
    public static void Replace(string path, Action<FileStream> write, bool flush = false)
    {
        var beside = path + ".new";
        // This throws while another process writes the same file. It stands outside of the try block, which would delete the other's file.
        using var file = new FileStream(beside, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        try
        {
            write(file);
            if (flush) file.Flush(flushToDisk: true);
            File.Move(beside, path, overwrite: true);
        }
        catch
        {
            // Delete the incomplete file. Its space is needed most of all when the disk is full.
            File.Delete(beside);
            throw;
        }
    }
}
