using Trelm.Shell;

namespace Trelm.Tests;

public sealed class PasscodeStoreTests : RunTest
{
    string Asked => Path.Combine(Folder, "asked");
    string Kept => Path.Combine(Folder, "kept");

    public PasscodeStoreTests() =>
        StandIn("secret-tool", $"echo \"$@\" >>'{Asked}'\ncase $1 in store) cat >'{Kept}';; lookup) cat '{Kept}';; clear) rm '{Kept}';; esac\n");

    public override void Dispose()
    {
        PasscodeStore.Write("");
        base.Dispose();
    }

    [Fact]
    public void A_passcode_is_kept_by_the_system_until_it_is_left_out_and_no_other_program_sees_it()
    {
        PasscodeStore.Write("open sesame");
        Assert.Equal("open sesame", File.ReadAllText(Kept));
        Assert.Equal("open sesame", PasscodeStore.Read());
        PasscodeStore.Write("");
        Assert.False(File.Exists(Kept));
        Assert.DoesNotContain("sesame", File.ReadAllText(Asked));
    }
}
