using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>The translated texts of the panels that are visible while the game starts. Scripts do not run yet at that time.</summary>
[Exposed]
public sealed class VersionUpdateLanguage
{
    const string AssetPath = "assets/trelm/hotfixresources/hotfixconfig/language.json";

    static VersionUpdateLanguage() => App.RunEnded += static () => (Current, currLang) = (null, LangDefine.ENG);

    /// <summary>Language of the texts: a code from <see cref="LangDefine"/>.</summary>
    public static string currLang = LangDefine.ENG;

    public List<VersionUpdateLanguageItem> Items = [];

    /// <summary>The table that all panels use. Scripts may replace it.</summary>
    public static VersionUpdateLanguage? Current { get; set; }

    /// <summary>Reads the texts and the player's language. If that fails, returns null and keeps the previous texts.</summary>
    public static VersionUpdateLanguage? LoadConfig()
    {
        try
        {
            var asset = ResourcesMgr.Instance.Load<TextAsset>(AssetPath, autoRef: false);
            // Keep the asset loaded when the content is reset after a patch.
            ResourcesMgr.Instance.AddSoftResetExclude(AssetPath);
            if (asset == null)
            {
                Log.Exception(new InvalidDataException("\"HotFixConfig/Language.json\" is EMPTY."));
                return null;
            }
            var table = Json.Read<VersionUpdateLanguage>(asset.Text);
            var chosenLanguage = KeyValueStore.GetText("lang");
            if (chosenLanguage != "") currLang = chosenLanguage;
            Log.Info($"VersionUpdateLanguage: {currLang}");
            return Current = table;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return null;
        }
    }

    /// <summary>
    /// Returns the text in the player's language, or in English if the table does not support that language. Returns an empty string for an
    /// unknown key.
    /// </summary>
    public string GetString(string key) => GetString(key, currLang);

    /// <inheritdoc cref="GetString(string)"/>
    /// <param name="language">Language to use instead of the player's language.</param>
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
