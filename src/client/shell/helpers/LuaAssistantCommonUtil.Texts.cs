using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>Checks of names and chat.</summary>
public static partial class LuaAssistantCommonUtil
{
    public static bool IsSensitiveWords(string? inWords) => !string.IsNullOrEmpty(inWords) && Main?.sensitiveHashWordNode?.IsIn(inWords) == true;

    /// <summary>Whether a name has only characters that the scripts allow; any where they name none.</summary>
    public static bool CheckNameString(string? name)
    {
        if (DataCacheUtil.TryGetNameUniCodeRegex() is not { } allowed) return true;
        for (var i = 0; i < name?.Length; i++)
            if (!allowed.IsMatch(name.AsSpan(i, 1))) return false;
        return true;
    }

    /// <summary>Empty where either text is missing.</summary>
    public static string IMEmojiReplaceStr(string? msg, string? replaceStr) => msg is null || replaceStr is null ? "" : Emoji.Replace(msg, replaceStr);

    /// <summary>The digest of an encoded message, in small hexadecimal digits.</summary>
    public static string CalcPBSerializedMD5(byte[] inSerializedData) => GameUtil.md5(inSerializedData);
}
