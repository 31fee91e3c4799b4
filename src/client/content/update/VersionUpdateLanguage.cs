using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>The texts of the launch panels, which show before the scripts run.</summary>
[Exposed]
public sealed class VersionUpdateLanguage
{
    const string AssetPath = "assets/trelm/hotfixresources/hotfixconfig/language.json";

    static VersionUpdateLanguage() => App.RunEnded += static () => (Current, currLang) = (null, LangDefine.ENG);

    /// <summary>The language of the texts, as a code of <see cref="LangDefine"/>.</summary>
    public static string currLang = LangDefine.ENG;

    public List<VersionUpdateLanguageItem> Items = [];

    /// <summary>The table that all look-ups use; the scripts may replace it.</summary>
    public static VersionUpdateLanguage? Current { get; set; }

    /// <summary>Reads the table and the player's language; null, and the earlier table stays, when that fails.</summary>
    public static VersionUpdateLanguage? LoadConfig()
    {
        try
        {
            var asset = ResourcesMgr.Instance.Load<TextAsset>(AssetPath, autoRef: false);
            ResourcesMgr.Instance.AddSoftResetExclude(AssetPath);
            if (asset == null)
            {
                Log.Exception(new InvalidDataException("\"HotFixConfig/Language.json\" is EMPTY."));
                return null;
            }
            var table = Json.Read<VersionUpdateLanguage>(asset.Text);
            if (KeyValueStore.GetText("lang") is not "" and var chosen) currLang = chosen;
            Log.Info($"VersionUpdateLanguage: {currLang}");
            return Current = table;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return null;
        }
    }

    /// <summary>The text in the player's language, in English where the table has no column for it, else empty.</summary>
    public string GetString(string key) => GetString(key, currLang);

    /// <inheritdoc cref="GetString(string)"/>
    /// <param name="language">Another than the one in which the game was started.</param>
    public string GetString(string key, string language)
    {
        if (Current?.Items.Find(item => item.id == key) is not { } found) return "";
        return language switch
        {
            "CHS" => found.CHS,
            "CHT" => found.CHT,
            "FR" => found.FR,
            "GE" => found.GE,
            _ => found.ENG,
        };
    }
}
