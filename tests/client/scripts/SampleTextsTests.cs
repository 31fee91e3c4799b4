namespace Trelm.Tests;

/// <summary>The translated texts of the sample's scripts.</summary>
public sealed class SampleTextsTests : ScriptedTest
{
    [Theory]
    [InlineData("FR", "FR")]
    [InlineData("CHT", "CHS")]  // Simplified instead of traditional Chinese.
    [InlineData("RU", "ENG")]   // There is no similar language, so English is used.
    public void Missing_language_is_replaced_by_the_closest_one(string chosen, string spoken)
    {
        KeyValueStore.Set("lang", chosen);
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{SampleContentTests.Sample}/scripts/?");
        Assert.Equal(spoken, Run<string>("local Texts = require 'Utils.Texts' Texts.ReadLanguage() return Texts.Language()"));
    }
}
