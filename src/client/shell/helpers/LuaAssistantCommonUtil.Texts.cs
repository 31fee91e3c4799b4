using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>This part of the class checks names and chat messages.</summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>Returns true when a text contains a forbidden word.</summary>
    public static bool IsSensitiveWords(string? inWords) =>
        !string.IsNullOrEmpty(inWords) && Main?.sensitiveHashWordNode?.IsIn(inWords) == true;

    /// <summary>Returns true when a name has only allowed characters. If the scripts define none, all characters are allowed.</summary>
    public static bool CheckNameString(string? name)
    {
        if (DataCacheUtil.TryGetNameUniCodeRegex() is not { } allowed) return true;
        for (var i = 0; i < name?.Length; i++)
            if (!allowed.IsMatch(name.AsSpan(i, 1))) return false;
        return true;
    }

    /// <summary>Replaces all emoji in a message. Returns an empty string when an argument is null.</summary>
    public static string IMEmojiReplaceStr(string? msg, string? replaceStr) =>
        msg is null || replaceStr is null ? "" : Emoji.Replace(msg, replaceStr);

    /// <summary>Returns the MD5 hash of an encoded message, in lower-case hexadecimal digits.</summary>
    public static string CalcPBSerializedMD5(byte[] inSerializedData) => GameUtil.md5(inSerializedData);
}
