namespace Trelm.Engine.Tests;

public sealed class KeyValueStoreTests : RunTest
{
    public KeyValueStoreTests() => App.PersistentDataPath = Folder;

    string FilePath => Path.Combine(Folder, "settings.json");

    [Fact]
    public void Saved_values_are_available_in_the_next_run()
    {
        KeyValueStore.Set("lang", "FR");
        KeyValueStore.Set("PlayerTerms", 1);
        KeyValueStore.Save();
        KeyValueStore.Set("unsaved", "x");

        // Switch to another folder and back, which makes the store read the file again.
        App.PersistentDataPath = Folder + "/other";
        _ = KeyValueStore.Has("lang");
        App.PersistentDataPath = Folder;

        Assert.Equal(("FR", 1), (KeyValueStore.GetText("lang"), KeyValueStore.GetInt("PlayerTerms")));
        Assert.Equal(("", false), (KeyValueStore.GetText("none"), KeyValueStore.Has("unsaved")));
    }

    [Fact]
    public void Saving_keeps_the_changes_of_other_processes()
    {
        WriteFile("""{ "lang": "ENG", "sound": "1", "account": "a" }""");
        Assert.Equal("ENG", KeyValueStore.GetText("lang"));

        // Another process changes the language and adds a setting. Then this process changes one setting and removes another.
        WriteFile("""{ "lang": "FR", "sound": "1", "account": "a", "new": "1" }""");
        KeyValueStore.Set("sound", 0);
        KeyValueStore.Remove("account");
        KeyValueStore.Save();
        Assert.Equal("lang FR, new 1, sound 0", ReadFile());

        // Another process has changed settings that this one saved before. Only the setting that is changed now is written.
        WriteFile("""{ "lang": "FR", "sound": "3" }""");
        KeyValueStore.Set("lang", "GE");
        KeyValueStore.Save();
        Assert.Equal("lang GE, sound 3", ReadFile());

        // A damaged file is replaced by all settings that this process knows.
        WriteFile("{");
        KeyValueStore.Set("more", 1);
        KeyValueStore.Save();
        // The sound is 0 again, because this process has not taken over the 3 of the other one.
        Assert.Equal("lang GE, more 1, sound 0", ReadFile());
    }

    [Fact]
    public void Saving_waits_while_another_process_writes()
    {
        KeyValueStore.Set("sound", 1);
        var other = FileLock.Take(FilePath + ".lock")!;
        Assert.Null(FileLock.Take(FilePath + ".lock"));

        // The other process writes its settings and releases the lock while this one waits for it.
        Task.Delay(50).ContinueWith(_ =>
        {
            WriteFile("""{ "lang": "FR" }""");
            other.Dispose();
        });
        KeyValueStore.Save();
        Assert.Equal("lang FR, sound 1", ReadFile());
    }

    [Fact]
    public void Lock_file_that_cannot_be_written_gives_a_lock_at_once()
    {
        // The file of a running program cannot be written.
        using var own = FileLock.Take(Environment.ProcessPath!);
        Assert.NotNull(own);
    }

    void WriteFile(string text) => File.WriteAllText(FilePath, text);

    /// <summary>Returns the settings in the file, as in "lang FR, sound 1".</summary>
    string ReadFile()
    {
        var settings = Json.Read<SortedDictionary<string, string>>(File.ReadAllText(FilePath));
        return string.Join(", ", settings.Select(static pair => $"{pair.Key} {pair.Value}"));
    }

    [Fact]
    public void Damaged_file_counts_as_empty()
    {
        WriteFile("{\"lang\":");
        Assert.Equal("", KeyValueStore.GetText("lang"));
    }
}
