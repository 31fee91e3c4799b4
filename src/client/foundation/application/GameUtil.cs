using System.Security.Cryptography;
using System.Text;

namespace Trelm.Foundation;

/// <summary>
/// Helpers that scripts and screens use: MD5 hashes, short texts for large numbers, log entries, and quitting the program.
/// </summary>
public static class GameUtil
{
    /// <summary>Language code with which <see cref="ConvertNumFormat"/> has written the last number.</summary>
    public static string curLanguage { get; private set; } = "";

    public static string md5(string text) => md5(Encoding.UTF8.GetBytes(text));

    /// <summary>Returns the MD5 hash as 32 lower-case hexadecimal digits.</summary>
    public static string md5(byte[] bytes) => MiscUtil.GetMD5(bytes);

    /// <summary>Returns the MD5 hash of a file as 32 lower-case hexadecimal digits.</summary>
    /// <exception cref="InvalidOperationException">The file cannot be read. The player sees the message of this exception.</exception>
    public static string md5file(string path)
    {
        try
        {
            using var file = File.OpenRead(path);
            return Convert.ToHexStringLower(MD5.HashData(file));
        }
        catch (IOException exception)
        {
            // The usual reason is that another program has the file open. The text means: "You have opened the table. Please close the
            // file and restart the game."
            throw new InvalidOperationException("您当前打开了表格，请关闭文件后重启游戏:" + exception.Message, exception);
        }
        catch (Exception exception)
        {
            throw new InvalidOperationException("md5file() fail, error:" + exception.Message, exception);
        }
    }

    /// <summary>
    /// Returns the folder with the content that was installed together with the program. On Android, this is an address inside the
    /// installed package.
    /// </summary>
    public static string AppContentPath() => App.Platform switch
    {
        RuntimePlatform.Android => $"jar:file://{App.DataPath}!/assets/",
        RuntimePlatform.IPhone => $"{App.DataPath}/Raw/",
        _ => $"{App.DataPath}/StreamingAssets/",
    };

    /// <summary>Destroys all objects below a transform. Does nothing if the transform is null.</summary>
    public static void ClearChild(Transform? transform)
    {
        if (transform != null) TransformUtil.RemoveAllChildren(transform);
    }

    public static void LogWarning(string text) => DebugUtil.LogW(text);
    public static void LogError(string text) => DebugUtil.LogE(text);

    /// <summary>Ends the program after the current frame. Before that, all components receive OnAppQuit.</summary>
    public static void Quit() => App.Quit();

    /// <inheritdoc cref="Quit"/>
    public static void KillApplication() => App.Quit();

    /// <summary>Returns a short text for a large number, such as "10k", in the language that the player has chosen.</summary>
    [Exposed]
    public static string ConvertNumFormat(double inNum)
    {
        curLanguage = KeyValueStore.GetText("lang");
        return NumberText.Short(inNum, curLanguage);
    }
}
