using System.Globalization;

namespace Trelm.Engine;

/// <summary>Finds out the language of the operating system.</summary>
static class SystemLanguages
{
    /// <summary>Returns the language that the user has chosen.</summary>
    public static SystemLanguage Detect()
    {
        // Read the environment variables first. The process runs with the invariant culture, so .NET doesn't know the language.
        string[] variables = ["LC_ALL", "LC_MESSAGES", "LANG"];
        var locale = variables.Select(Environment.GetEnvironmentVariable).FirstOrDefault(text => !string.IsNullOrEmpty(text));
        return Parse(locale ?? CultureInfo.InstalledUICulture.Name);
    }

    /// <summary>Returns the language of a locale name such as "zh_TW.UTF-8".</summary>
    public static SystemLanguage Parse(string locale)
    {
        var name = locale.Split('.', '@')[0].Replace('_', '-').ToLowerInvariant();
        return name.Split('-')[0] switch
        {
            "zh" when name is "zh-tw" or "zh-hk" or "zh-mo" || name.StartsWith("zh-hant") => SystemLanguage.ChineseTraditional,
            "zh" when name != "zh" => SystemLanguage.ChineseSimplified,
            "zh" => SystemLanguage.Chinese,
            "ar" => SystemLanguage.Arabic,
            "en" => SystemLanguage.English,
            "fr" => SystemLanguage.French,
            "de" => SystemLanguage.German,
            "id" or "in" => SystemLanguage.Indonesian,
            "it" => SystemLanguage.Italian,
            "ko" => SystemLanguage.Korean,
            "pt" => SystemLanguage.Portuguese,
            "ru" => SystemLanguage.Russian,
            "es" => SystemLanguage.Spanish,
            "th" => SystemLanguage.Thai,
            "tr" => SystemLanguage.Turkish,
            "vi" => SystemLanguage.Vietnamese,
            _ => SystemLanguage.Unknown,
        };
    }
}
