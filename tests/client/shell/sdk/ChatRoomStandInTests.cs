using Trelm.Content;
using Trelm.Shell;

namespace Trelm.Tests;

public sealed class ChatRoomStandInTests : ContentFixture
{
    [Fact]
    public void The_login_page_of_a_public_network_is_no_news()
    {
        Directory.CreateDirectory(In("served/network/chat"));
        File.WriteAllText(In("served/network/chat/next"), "<html>\n<body>Welcome!</body>\n</html>");
        VersionConst.BackdoorRootUrl = Server.Url + "/network";
        List<string> heard = [];
        using var stop = new CancellationTokenSource();
        _ = ChatRoomStandIn.Listen(heard.Add, stop.Token);
        Assert.True(SpinWait.SpinUntil(() => Server.Requests.Count > 0, 10_000));
        Thread.Sleep(200);
        stop.Cancel();
        Assert.Empty(heard);
        Assert.Single(Server.Requests);
    }
}
