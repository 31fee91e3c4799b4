namespace Trelm.Engine.Tests;

public sealed class KeyValueStoreTests : RunTest
{
    readonly string before = App.PersistentDataPath;

    public KeyValueStoreTests() => App.PersistentDataPath = Folder;

    [Fact]
    public void Saved_values_are_there_in_the_next_run()
    {
        KeyValueStore.Set("lang", "FR");
        KeyValueStore.Set("PlayerTerms", 1);
        KeyValueStore.Save();
        KeyValueStore.Set("unsaved", "x");

        App.PersistentDataPath = before; // another Folder makes the store read again
        _ = KeyValueStore.Has("lang");
        App.PersistentDataPath = Folder;

        Assert.Equal(("FR", 1, "", false), (KeyValueStore.GetText("lang"), KeyValueStore.GetInt("PlayerTerms"), KeyValueStore.GetText("none"), KeyValueStore.Has("unsaved")));
    }

    [Fact]
    public void A_damaged_file_starts_anew()
    {
        File.WriteAllText(Path.Combine(Folder, "settings.json"), "{\"lang\":");
        Assert.Equal("", KeyValueStore.GetText("lang"));
    }
}
