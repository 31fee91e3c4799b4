using System.Security.Cryptography;
using System.Text;

namespace Trelm.Foundation;

/// <summary>Helpers for hashes, for quitting the program, and for short texts of large numbers.</summary>
public static class GameUtil
{
    /// <summary>Language that <see cref="ConvertNumFormat"/> has used last.</summary>
    public static string curLanguage { get; private set; } = "";

    public static string md5(string text) => md5(Encoding.UTF8.GetBytes(text));

    /// <summary>Returns the MD5 hash as 32 lower-case hexadecimal digits.</summary>
    public static string md5(byte[] bytes) => MiscUtil.GetMD5(bytes);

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
            // The text means: "You have opened the table. Please close the file and restart the game."
            throw new InvalidOperationException("您当前打开了表格，请关闭文件后重启游戏:" + exception.Message, exception);
        }
        catch (Exception exception)
        {
            throw new InvalidOperationException("md5file() fail, error:" + exception.Message, exception);
        }
    }

    /// <summary>Returns the folder of the content that was installed with the program. On Android, this is an address.</summary>
    public static string AppContentPath() => App.Platform switch
    {
        RuntimePlatform.Android => $"jar:file://{App.DataPath}!/assets/",
        RuntimePlatform.IPhone => $"{App.DataPath}/Raw/",
        _ => $"{App.DataPath}/StreamingAssets/",
    };

    public static void ClearChild(Transform? transform)
    {
        if (transform != null) TransformUtil.RemoveAllChildren(transform);
    }

    public static void LogWarning(string text) => DebugUtil.LogW(text);
    public static void LogError(string text) => DebugUtil.LogE(text);

    /// <summary>Ends the program after the current frame, so that all objects are informed before.</summary>
    public static void Quit() => App.Quit();

    /// <inheritdoc cref="Quit"/>
    public static void KillApplication() => App.Quit();

    /// <summary>Returns a short text for a number, such as "10k", in the language of the player.</summary>
    [Exposed]
    public static string ConvertNumFormat(double inNum)
    {
        curLanguage = KeyValueStore.GetText("lang");
        return NumberText.Short(inNum, curLanguage);
    }
}
