using Trelm.Shell;

namespace Trelm.Tests;

public sealed class PasscodeStoreTests : RunTest
{
    readonly string path = Environment.GetEnvironmentVariable("PATH")!;

    string Asked => Path.Combine(Folder, "asked");
    string Kept => Path.Combine(Folder, "kept");

    public PasscodeStoreTests()
    {
        var tool = Path.Combine(Folder, "secret-tool");
        File.WriteAllText(tool, $"#!/bin/sh\necho \"$@\" >>'{Asked}'\ncase $1 in store) cat >'{Kept}';; lookup) cat '{Kept}';; clear) rm '{Kept}';; esac\n");
        if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(tool, (UnixFileMode)0b111_101_101);
        Environment.SetEnvironmentVariable("PATH", $"{Folder}:{path}");
    }

    public override void Dispose()
    {
        PasscodeStore.Write("");
        Environment.SetEnvironmentVariable("PATH", path);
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
