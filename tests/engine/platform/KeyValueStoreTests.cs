namespace Trelm.Engine.Tests;

public sealed class KeyValueStoreTests : RunTest
{
    public KeyValueStoreTests() => App.PersistentDataPath = Folder;

    string FilePath => Path.Combine(Folder, "settings.json");

    [Fact]
    public void Saved_values_are_there_in_the_next_run()
    {
        KeyValueStore.Set("lang", "FR");
        KeyValueStore.Set("PlayerTerms", 1);
        KeyValueStore.Save();
        KeyValueStore.Set("unsaved", "x");

        App.PersistentDataPath = Folder + "/other"; // another folder makes the store read again
        _ = KeyValueStore.Has("lang");
        App.PersistentDataPath = Folder;

        Assert.Equal(("FR", 1, "", false), (KeyValueStore.GetText("lang"), KeyValueStore.GetInt("PlayerTerms"), KeyValueStore.GetText("none"), KeyValueStore.Has("unsaved")));
    }

    [Fact]
    public void What_another_window_has_saved_stays()
    {
        InFile("""{ "lang": "ENG", "sound": "1", "account": "a" }""");
        Assert.Equal("ENG", KeyValueStore.GetText("lang"));
        InFile("""{ "lang": "FR", "sound": "1", "account": "a", "new": "1" }""");
        KeyValueStore.Set("sound", 0);
        KeyValueStore.Remove("account");
        KeyValueStore.Save();
        Assert.Equal("lang FR, new 1, sound 0", InFile());

        // the later choice counts, even over what this one saved before
        InFile("""{ "lang": "FR", "sound": "3" }""");
        KeyValueStore.Set("lang", "GE");
        KeyValueStore.Save();
        Assert.Equal("lang GE, sound 3", InFile());

        InFile("{");
        KeyValueStore.Set("more", 1);
        KeyValueStore.Save();
        Assert.Equal("lang GE, more 1, sound 0", InFile());
    }

    [Fact]
    public void A_window_waits_while_another_one_writes()
    {
        KeyValueStore.Set("sound", 1);
        var other = FileLock.Take(FilePath + ".lock")!;
        Assert.Null(FileLock.Take(FilePath + ".lock"));
        Task.Delay(50).ContinueWith(_ =>
        {
            InFile("""{ "lang": "FR" }""");
            other.Dispose();
        });
        KeyValueStore.Save();
        Assert.Equal("lang FR, sound 1", InFile());
    }

    [Fact]
    public void Nobody_waits_for_a_file_that_cannot_be_written()
    {
        // as a program that runs, or a disk that has failed
        using var own = FileLock.Take(Environment.ProcessPath!);
        Assert.NotNull(own);
    }

    void InFile(string text) => File.WriteAllText(FilePath, text);

    string InFile() => string.Join(", ", Json.Read<SortedDictionary<string, string>>(File.ReadAllText(FilePath)).Select(static pair => $"{pair.Key} {pair.Value}"));

    [Fact]
    public void A_damaged_file_starts_anew()
    {
        InFile("{\"lang\":");
        Assert.Equal("", KeyValueStore.GetText("lang"));
    }
}
