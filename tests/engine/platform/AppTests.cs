namespace Trelm.Engine.Tests;

public sealed class AppTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory().FullName, path = Environment.GetEnvironmentVariable("PATH")!;

    string Opened => Path.Combine(folder, "opened");

    public AppTests()
    {
        var opener = Path.Combine(folder, "xdg-open");
        File.WriteAllText(opener, $"#!/bin/sh\nprintf '%s|' \"$#\" \"$@\" >'{Opened}.part'; mv '{Opened}.part' '{Opened}'\n");
        if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(opener, (UnixFileMode)0b111_101_101);
        Environment.SetEnvironmentVariable("PATH", $"{folder}:{path}");
    }

    public void Dispose()
    {
        Environment.SetEnvironmentVariable("PATH", path);
        Directory.Delete(folder, true);
    }

    [Fact]
    public void An_address_reaches_the_browser_as_one_argument()
    {
        Assert.True(App.OpenUrl("https://example.org/a?b=$(touch x);c&d='e f'"));
        Assert.True(SpinWait.SpinUntil(() => File.Exists(Opened), 10_000));
        Assert.Equal("1|https://example.org/a?b=$(touch%20x);c&d='e%20f'|", File.ReadAllText(Opened));
    }

    [Theory]
    [InlineData("file:///usr/bin/xeyes")]
    [InlineData("/usr/bin/xeyes")]
    [InlineData("--help")]
    [InlineData("")]
    public void Files_and_options_are_no_addresses(string text)
    {
        Assert.False(App.OpenUrl(text));
        Assert.False(File.Exists(Opened));
    }
}
