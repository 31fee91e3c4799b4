using System.Text;
using Trelm.Content;

namespace Trelm.Tests;

public sealed class VersionUpdateLanguageTests : LoadingFixture
{
    const string Path = "assets/trelm/hotfixresources/hotfixconfig/language.json";

    [Theory]
    [InlineData("", "yes")] // Without a setting, the language stays English.
    [InlineData("CHS", "是")]
    [InlineData("CHT", "對")]
    [InlineData("FR", "oui")]
    [InlineData("GE", "ja")]
    [InlineData("RU", "yes")] // The Russian column is not used.
    [InlineData("ES", "yes")] // There is no Spanish column.
    public void Texts_are_in_the_language_of_the_settings_or_else_in_English(string language, string expected)
    {
        VersionUpdateLanguage.currLang = "ENG";
        KeyValueStore.Set("lang", language);
        Manager.AddAsset(Path, new TextAsset(Encoding.UTF8.GetBytes(
            """{"Items":[{"id":"ok","CHS":"是","ENG":"yes","CHT":"對","FR":"oui","GE":"ja","RU":"да"},{"id":"ok","ENG":"second"}]}""")));
        // The first text with the key counts. Unknown keys, and those with another case, have no text.
        var table = VersionUpdateLanguage.LoadConfig()!;
        Assert.Equal((expected, "", ""), (table.GetString("ok"), table.GetString("OK"), table.GetString("none")));

        // The update shows these texts, so the reset after a patch must not unload them.
        Manager.SoftReset();
        Assert.NotNull(Manager.GetAsset<TextAsset>(Path));

        // The restart discards the asset that this test has added, so loading fails. The earlier texts are kept then.
        Restart();
        Assert.Null(VersionUpdateLanguage.LoadConfig());
        Assert.Equal(expected, table.GetString("ok"));
        Assert.Contains(Errors, error => error.Contains("is EMPTY."));

        // All tables return the texts of the table that is stored in Current, so without it there are no texts.
        VersionUpdateLanguage.Current = null;
        Assert.Equal("", table.GetString("ok"));
    }
}
