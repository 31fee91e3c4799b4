namespace Trelm.Engine;

/// <summary>
/// Replaces files in one step. Other processes read either the old or the new content, but never a half-written file, even after a crash.
/// </summary>
public static class AtomicFile
{
    /// <summary>Writes the new content to another file, and then renames this file to replace the old one.</summary>
    /// <param name="path">The file to replace.</param>
    /// <param name="write">Writes the new content.</param>
    /// <param name="flush">True to wait until the disk has stored the file, so that it survives a power failure.</param>
    public static void Replace(string path, Action<FileStream> write, bool flush = false)
    {
        var newPath = path + ".new";
        // This line throws if another process is writing the same file. It is not in the try block, whose handler would delete the file of
        // the other process.
        using var file = new FileStream(newPath, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        try
        {
            write(file);
            if (flush) file.Flush(flushToDisk: true);
            File.Move(newPath, path, overwrite: true);
        }
        catch
        {
            // Delete the incomplete file, because the disk may be full.
            File.Delete(newPath);
            throw;
        }
    }
}
