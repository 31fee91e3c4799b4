using System.Security.Cryptography;
using System.Text;

namespace Trelm.Foundation;

/// <summary>Digests, the end of the program, and short texts for large numbers.</summary>
public static class GameUtil
{
    /// <summary>The language that the last number was written in.</summary>
    public static string curLanguage { get; private set; } = "";

    public static string md5(string text) => md5(Encoding.UTF8.GetBytes(text));

    /// <summary>32 lower-case digits.</summary>
    public static string md5(byte[] bytes) => MiscUtil.GetMD5(bytes);

    /// <exception cref="InvalidOperationException">The file can't be read; its message is shown to the player.</exception>
    public static string md5file(string path)
    {
        try
        {
            using var file = File.OpenRead(path);
            return Convert.ToHexStringLower(MD5.HashData(file));
        }
        catch (IOException exception) { throw new InvalidOperationException("您当前打开了表格，请关闭文件后重启游戏:" + exception.Message, exception); }
        catch (Exception exception) { throw new InvalidOperationException("md5file() fail, error:" + exception.Message, exception); }
    }

    /// <summary>The folder, or address, of the content inside the package.</summary>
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

    /// <summary>Ends the program after this frame, so that everything hears of it.</summary>
    public static void Quit() => App.Quit();

    /// <inheritdoc cref="Quit"/>
    public static void KillApplication() => App.Quit();

    /// <summary>A short text in the player's language.</summary>
    [Exposed]
    public static string ConvertNumFormat(double inNum)
    {
        curLanguage = KeyValueStore.GetText("lang");
        return NumberText.Short(inNum, curLanguage);
    }
}
