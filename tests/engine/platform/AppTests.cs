namespace Trelm.Engine.Tests;

public sealed class AppTests : RunTest
{
    /// <summary>The file to which the replacement of the browser writes its arguments.</summary>
    string Opened => Path.Combine(Folder, "opened");

    public AppTests() => StandIn("xdg-open", $"printf '%s|' \"$#\" \"$@\" >'{Opened}.part'; mv '{Opened}.part' '{Opened}'\n");

    [Fact]
    public void Address_is_passed_to_the_browser_as_one_argument()
    {
        Assert.True(App.OpenUrl("https://example.org/a?b=$(touch x);c&d='e f'"));
        WaitFor(() => File.Exists(Opened));
        // The file begins with the number of arguments.
        Assert.Equal("1|https://example.org/a?b=$(touch%20x);c&d='e%20f'|", File.ReadAllText(Opened));
    }

    [Theory]
    [InlineData("file:///usr/bin/xeyes")]
    [InlineData("/usr/bin/xeyes")]
    [InlineData("--help")]
    [InlineData("")]
    [InlineData("mailto:a@example.org?attach=/etc/passwd")]
    [InlineData("ssh://example.org")]
    [InlineData("market://details?id=game")]    // A desktop has no such store.
    public void Only_addresses_of_pages_are_opened(string text)
    {
        Assert.False(App.OpenUrl(text));
        Assert.False(File.Exists(Opened));
    }
}
