using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Tests the saved passcode, with a shell script in place of the key store's command-line tool.</summary>
public sealed class PasscodeStoreTests : RunTest
{
    /// <summary>A shell script replaces the key store's tool. It notes the arguments of each call in this file.</summary>
    string ArgumentsFile => Path.Combine(Folder, "arguments");

    /// <summary>A shell script replaces the key store's tool. It stores the passcode in this file.</summary>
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
