using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Tests the saved passcode, with a shell script in place of the key store's command-line tool.</summary>
public sealed class PasscodeStoreTests : RunTest
{
    /// <summary>File with the arguments of each call. The shell script that replaces the key store's tool writes them there.</summary>
    string ArgumentsFile => Path.Combine(Folder, "arguments");

    /// <summary>File with the saved passcode. The shell script that replaces the key store's tool stores it there.</summary>
    string SecretFile => Path.Combine(Folder, "secret");

    public PasscodeStoreTests() => StandIn("secret-tool", $"""
        echo "$@" >>'{ArgumentsFile}'
        case $1 in store) cat >'{SecretFile}';; lookup) cat '{SecretFile}';; clear) rm '{SecretFile}';; esac

        """);

    public override void Dispose()
    {
        PasscodeStore.Write("");
        base.Dispose();
    }

    [Fact]
    public void Passcode_is_saved_in_the_key_store_and_never_passed_as_an_argument()
    {
        PasscodeStore.Write("open sesame");
        Assert.Equal("open sesame", File.ReadAllText(SecretFile));
        Assert.Equal("open sesame", PasscodeStore.Read());
        // An empty passcode deletes the saved one.
        PasscodeStore.Write("");
        Assert.False(File.Exists(SecretFile));
        Assert.DoesNotContain("sesame", File.ReadAllText(ArgumentsFile));
    }
}
