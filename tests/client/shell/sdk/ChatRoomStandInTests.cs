using Trelm.Content;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Tests the replacement for the chat library, which gets its messages from a chat room on the content server.</summary>
public sealed class ChatRoomStandInTests : ContentFixture
{
    [Fact]
    public void Login_page_of_a_public_network_is_not_taken_for_messages()
    {
        // Instead of the chat room, a login page responds to the requests.
        Directory.CreateDirectory(In("served/network/chat"));
        File.WriteAllText(In("served/network/chat/next"), "<html>\n<body>Welcome!</body>\n</html>");
        VersionConst.BackdoorRootUrl = Server.Url + "/network";
        List<string> messages = [];
        using var stop = new CancellationTokenSource();
        var startTime = Environment.TickCount64;
        _ = ChatRoomStandIn.Listen(messages.Add, stop.Token);
        WaitFor(() => Server.Requests.Count > 0);
        Thread.Sleep(200);
        stop.Cancel();
        Assert.Empty(messages);
        // The client waits two seconds after such a response. Without this pause, there would be many requests by now. Allow the first one,
        // and one more for each second, which is twice as many as expected.
        Assert.InRange(Server.Requests.Count, 1, 1 + (Environment.TickCount64 - startTime) / 1000);
    }
}
