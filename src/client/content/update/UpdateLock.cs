namespace Trelm.Content;

/// <summary>Lets one window at a time change the patched content; a window that ends in any way gives it back.</summary>
static class UpdateLock
{
    /// <summary>Null while another window holds it.</summary>
    public static IDisposable? TryTake()
    {
        // beside the folder, which may be deleted under it
        var path = VersionConst.PatchCacheRoot + ".lock";
        try
        {
            Directory.CreateDirectory(App.PersistentDataPath);
            return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException) when (File.Exists(path)) { return null; }
        // whatever keeps us from writing here is told when the update is to be saved
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { return Stream.Null; }
    }
}
