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
        var begin = Environment.TickCount64;
        _ = ChatRoomStandIn.Listen(heard.Add, stop.Token);
        WaitFor(() => Server.Requests.Count > 0);
        Thread.Sleep(200);
        stop.Cancel();
        Assert.Empty(heard);
        // and it isn't asked again at once
        Assert.InRange(Server.Requests.Count, 1, 1 + (Environment.TickCount64 - begin) / 1000);
    }
}
